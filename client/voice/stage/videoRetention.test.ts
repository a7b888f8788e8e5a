// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { retainVideoTrack, setPinnedVideoTracks } from './videoRetention.ts';

test('decodes other people’s video only while it is visible or pinned', () => {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(false);
  const track = { enabled: true } as MediaStreamTrack;
  // The count goes 1, 2, 1, so one element still shows the track and it stays enabled.
  retainVideoTrack(track, 1);
  retainVideoTrack(track, 1);
  retainVideoTrack(track, -1);
  expect(track.enabled).toBe(true);

  hidden.mockReturnValue(true);
  retainVideoTrack(track, 0);
  expect(track.enabled).toBe(false);
  setPinnedVideoTracks([track]);
  expect(track.enabled).toBe(true);
  // The list is now empty, but the track was pinned before, so it is evaluated again and, with the
  // page still hidden, disabled.
  setPinnedVideoTracks([]);
  expect(track.enabled).toBe(false);

  hidden.mockReturnValue(false);
  retainVideoTrack(track, 0);
  expect(track.enabled).toBe(true);
  retainVideoTrack(track, -1);
  expect(track.enabled).toBe(false);
});
