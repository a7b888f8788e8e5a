// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { getHub } from '../hub/chatHub.ts';
import { captureHandlers } from '../testing/hubEvents.ts';
import { musicPosition, useMusic } from './music.ts';

test('keeps the music state of a channel until the bot leaves, and its last error even after that', () => {
  const emit = captureHandlers(getHub());
  useMusic.getState().start();
  const entry = () => useMusic.getState().byChannel.lounge;
  // Active, but with no track and no queue. An entry goes only when all three are missing, so this
  // one stays, while its position is null for want of a track.
  const silent = { channelId: 'lounge', active: true, current: null, queue: [], paused: false };
  const song = { title: 'Song', webpageUrl: '', requestedBy: 'maya', requestedByName: 'Maya' };

  emit('MusicStateChanged', silent);
  expect([entry(), musicPosition('lounge')]).toEqual([silent, null]);
  // Only a lower bound, because real time passes between the event and the reading.
  emit('MusicStateChanged', { ...silent, current: song });
  expect(musicPosition('lounge')).toBeGreaterThanOrEqual(0);
  emit('MusicStateChanged', { ...silent, active: false });
  expect([entry(), musicPosition('lounge')]).toEqual([undefined, null]);
  // Errors have a map of their own, which state changes don't touch, so one can arrive for a
  // channel without an entry.
  emit('MusicError', { channelId: 'lounge', message: 'No such song.' });
  expect(useMusic.getState().errors.lounge?.message).toBe('No such song.');
});
