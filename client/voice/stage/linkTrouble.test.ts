// @vitest-environment happy-dom
import { act } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { renderHook } from '#core/testing/renderHook.ts';
import type { LinkState } from '../linkStates.ts';
import { useVoice } from '../stores/voice.ts';
import { useLinkTrouble } from './linkTrouble.ts';

// Lets the test skip the delay before “Connecting…” instead of waiting for it.
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

// Each row has the connection, its link state, the text at first and the text after three seconds.
test.each<[string | null, LinkState | undefined, string | null, string | null]>([
  ['c1', undefined, null, 'Connecting…'],
  ['c1', 'connecting', null, 'Connecting…'],
  ['c1', 'poor', null, null],
  ['c1', 'reconnecting', 'Reconnecting…', 'Reconnecting…'],
  ['bot:dj', undefined, null, null],
  [null, undefined, null, null],
])(
  'connection %s with the link state %s shows %s at first, and %s after a while',
  (id, link, first, later) => {
    const peer = { userId: 'maya', speaking: true, muted: false, deafened: false, link };
    // The bot gets the same peer as the person, so only its id can explain the different result.
    useVoice.setState({ peers: { c1: peer, 'bot:dj': peer } });
    const { current, unmount } = renderHook(() => useLinkTrouble('voice', id));
    const atFirst = current();
    // Exactly the usual connecting time; `act` applies the resulting update before the text is
    // read again.
    act(() => void vi.advanceTimersByTime(3_000));
    expect([atFirst, current()]).toEqual([first, later]);
    unmount();
  },
);
