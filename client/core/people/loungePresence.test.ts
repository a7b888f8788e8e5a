/*
 * Runs the store's setters in sequence against one shared state, so the expected rooms depend on
 * the order of the calls.
 */
import { expect, test } from 'vitest';
import { useLoungePresence } from './loungePresence.ts';

test('lists only rooms with people in them, and a new state replaces all rooms', () => {
  const { setAllPresence, setPresence, clearPresence } = useLoungePresence.getState();
  const rooms = () => useLoungePresence.getState().byChannel;
  // This room is missing from the full state that follows, so it must disappear.
  setPresence('cinema', new Set(['sam']));
  setAllPresence([
    { channelId: 'fire', userIds: ['maya', 'jo'] },
    { channelId: 'empty', userIds: [] },
  ]);
  expect(rooms()).toEqual({ fire: new Set(['maya', 'jo']) });
  setPresence('cinema', new Set(['sam']));
  clearPresence('fire');
  expect(rooms()).toEqual({ cinema: new Set(['sam']) });
  setPresence('cinema', new Set());
  expect(rooms()).toEqual({});
});
