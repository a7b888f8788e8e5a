// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { renderHook } from '#core/testing/renderHook.ts';
import { useDelayedFlag } from './delayedFlag.ts';
import { toggleFullscreen } from './fullscreen.ts';
import { retainVideoTrack, setPinnedVideoTracks } from './videoRetention.ts';

// The spy on `document.hidden` and the fake timers are global, so they would otherwise leak into
// the next test.
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('a remote video is decoded only while somebody can see it', () => {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(false);
  const track = { enabled: true } as MediaStreamTrack;
  retainVideoTrack(track, 1);
  retainVideoTrack(track, 1);
  // Two viewers came and one left, so 1 + 1 - 1 leaves one and the track must stay enabled.
  retainVideoTrack(track, -1);
  expect(track.enabled).toBe(true);

  hidden.mockReturnValue(true);
  // A change of 0 keeps the count at one, but makes the track's state be worked out again. It is
  // needed here because mocking `hidden` fires no event.
  retainVideoTrack(track, 0);
  expect(track.enabled).toBe(false);
  // A pinned track stays enabled even while the page is hidden.
  setPinnedVideoTracks([track]);
  expect(track.enabled).toBe(true);
  setPinnedVideoTracks([]);
  expect(track.enabled).toBe(false);

  hidden.mockReturnValue(false);
  retainVideoTrack(track, 0);
  expect(track.enabled).toBe(true);
  retainVideoTrack(track, -1);
  expect(track.enabled).toBe(false);
});

test('a hiccup shorter than the delay is never reported', () => {
  vi.useFakeTimers();
  let reconnecting = true;
  const notice = renderHook(() => useDelayedFlag(reconnecting, 2500));
  const pass = (ms: number) => act(() => vi.advanceTimersByTime(ms));
  pass(2000);
  reconnecting = false;
  notice.rerender();
  // This brings the total to 3000 ms. A timer that had survived the change at 2000 ms would have
  // fired at 2500.
  pass(1000);
  expect(notice.current()).toBe(false);

  reconnecting = true;
  notice.rerender();
  // The delay starts from zero again: the flag is still false after 2499 ms, and true one
  // millisecond later.
  pass(2499);
  expect(notice.current()).toBe(false);
  pass(1);
  expect(notice.current()).toBe(true);
  reconnecting = false;
  notice.rerender();
  // Only turning on is delayed. The flag turns off with the next render, without any time passing.
  expect(notice.current()).toBe(false);
});

test('without a fullscreen interface nothing is promised', () => {
  expect(toggleFullscreen(document.body)).toBe(false);
});
