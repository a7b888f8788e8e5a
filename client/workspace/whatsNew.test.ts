// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { closeDialog, useOpenDialogs } from '#core/navigation/screens.ts';
import { startWhatsNew } from './whatsNew.ts';

test('release notes open on each start after an update until the user closes them, but not for new users', () => {
  localStorage.clear();
  const isOpenAfterStart = () => {
    const end = startWhatsNew();
    const isOpen = useOpenDialogs.getState().whatsNew !== undefined;
    end();
    return isOpen;
  };
  // The first start finds nothing stored and writes the current version, so the second one sees no
  // change.
  expect([isOpenAfterStart(), isOpenAfterStart()]).toEqual([false, false]);

  localStorage.setItem('quorvel:whatsnew:seen', '0.1.154');
  expect([isOpenAfterStart(), isOpenAfterStart()]).toEqual([true, true]);
  const end = startWhatsNew();
  // Has to happen before `end`, because the subscription is what stores the current version as
  // seen.
  closeDialog('whatsNew');
  end();
  expect(isOpenAfterStart()).toBe(false);
});
