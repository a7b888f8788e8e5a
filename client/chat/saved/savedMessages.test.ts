// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { api } from '#core/requests/api.ts';
import { Failure } from '#core/requests/failure.ts';
import { useSavedMessages } from './savedMessages.ts';

/**
 * Can be taken once, because the reset below merges its values into the state and leaves the
 * functions alone.
 */
const { load, setSaved } = useSavedMessages.getState();
const saved = () => [...useSavedMessages.getState().ids];

beforeEach(() => {
  vi.restoreAllMocks();
  useSavedMessages.setState({ ids: new Set(), loaded: false });
});

test('loads the saved messages once, and tries again after a failure', async () => {
  const request = vi
    .spyOn(api, 'savedMessages')
    .mockRejectedValueOnce(new Error('No.'))
    .mockResolvedValue([{ id: 3 }] as ChannelMessage[]);
  await load();
  // The second call finds `loaded` already set while the first still waits, so both cost one
  // request. With the failed one, that makes two.
  await Promise.all([load(), load()]);
  expect([saved(), request.mock.calls.length]).toEqual([[3], 2]);
});

test('undoes only the changes that the server refuses', async () => {
  vi.spyOn(api, 'saveMessage').mockImplementation(async id => {
    if (id === 1) throw new Failure('refused', 'No.', 404);
  });
  // Both changes are shown before either answer arrives. Undoing the first must remove only 1, not
  // bring back the earlier empty set.
  const results = [setSaved(1, true), setSaved(2, true)];
  await expect(results[0]).rejects.toThrow('No.');
  await results[1];
  expect(saved()).toEqual([2]);
});
