// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { leave, press, see, show } from '#core/testing/screen.ts';
import { ActButton } from './ActButton.tsx';

afterEach(leave);

test('a double click creates one invite, even if the answer arrives quickly', async () => {
  // Rejects with the number of the call, so a second run would show `Invite 2` instead.
  const make = vi.fn(async () => Promise.reject(new Error(`Invite ${make.mock.calls.length}`)));
  show(() => <ActButton label="New invite" deed="Creating an invite" act={make} />);
  await press('New invite');
  await see('Invite 1');
  await press('New invite');
  // Expects the first error again, because the second press has to be ignored although the first
  // run has already ended.
  await see('Invite 1');
  expect(make).toHaveBeenCalledOnce();
});
