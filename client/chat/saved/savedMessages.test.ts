// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { api } from '#core/requests/api.ts';
import { Failure } from '#core/requests/failure.ts';
import { useSavedMessages } from './savedMessages.ts';

const { load, setSaved } = useSavedMessages.getState();
const saved = () => [...useSavedMessages.getState().ids];

beforeEach(() => {
  vi.restoreAllMocks();
  useSavedMessages.setState({ ids: new Set(), loaded: false });
});

test('a delayed response does not undo later changes', async () => {
  let answer: (messages: readonly ChannelMessage[]) => void = () => undefined;
  const read = vi.spyOn(api, 'savedMessages').mockReturnValue(new Promise(resolve => (answer = resolve)));
  vi.spyOn(api, 'saveMessage').mockResolvedValue(undefined);
  const unsave = vi.spyOn(api, 'unsaveMessage').mockResolvedValue(undefined);
  const loading = [load(), load()];
  await Promise.all([setSaved(1, true), setSaved(2, false)]);
  answer([{ id: 2 }, { id: 3 }] as ChannelMessage[]);
  await Promise.all(loading);
  expect(saved()).toEqual([3, 1]);
  expect(unsave).toHaveBeenCalledWith(2);
  expect(read).toHaveBeenCalledTimes(1);
});

test('undoes only the changes that the server refuses', async () => {
  vi.spyOn(api, 'saveMessage').mockImplementation(async id => {
    if (id === 1) throw new Failure('refused', 'No.', 404);
  });
  const results = [setSaved(1, true), setSaved(2, true)];
  await expect(results[0]).rejects.toThrow('No.');
  await results[1];
  expect(saved()).toEqual([2]);

  vi.spyOn(api, 'savedMessages').mockRejectedValueOnce(new Error('No.')).mockResolvedValue([]);
  await load();
  expect(useSavedMessages.getState().loaded).toBe(false);
});
