// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { click, render, unmount, waitForText } from '#core/testing/screen.ts';
import { ActionButton } from './ActionButton.tsx';

afterEach(unmount);

test('a double click creates one invite, even if the response arrives quickly', async () => {
  // The call is already recorded when the message is built, so the first run says `Invite 1` and a
  // second one would say `Invite 2`.
  const make = vi.fn(async () => Promise.reject(new Error(`Invite ${make.mock.calls.length}`)));
  render(() => <ActionButton label="New invite" actionName="Creating an invite" act={make} />);
  await click('New invite');
  await waitForText('Invite 1');
  await click('New invite');
  // The first error has to remain, since a second click this soon must not start another run.
  await waitForText('Invite 1');
  expect(make).toHaveBeenCalledOnce();
});
