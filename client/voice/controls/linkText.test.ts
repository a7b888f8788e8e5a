/*
 * Checks the pure functions that turn link measurements into dock text and a table of details.
 * Small builders fill in complete peers and stats, so each case names just the fields it changes,
 * and no store or connection is involved.
 */
import { expect, test } from 'vitest';
import type { LinkStats } from '../mesh/linkStats.ts';
import type { TalkPeer } from '../talk/talkState.ts';
import { findWorstPeer, getLinkDetails, getTalkText } from './linkText.ts';

const peer = (change: Partial<TalkPeer>): TalkPeer => ({
  userId: 'maya',
  speaking: false,
  muted: false,
  deafened: false,
  ...change,
});

test('finds the worst link, or the first of several equally bad ones', () => {
  const worst = (...bars: (number | undefined)[]) =>
    findWorstPeer(Object.fromEntries(bars.map((bar, index) => [`c${index}`, peer({ bars: bar })])))?.[0];
  // A peer without bars counts as 1, so it beats 2 bars in the third case but ties with 1 in the
  // fourth, where the earlier entry stays. No peers at all give undefined.
  expect([worst(2, 1), worst(1, 1), worst(2, undefined), worst(1, undefined), worst()]).toEqual([
    'c1',
    'c0',
    'c1',
    'c0',
    undefined,
  ]);
});

test('a dock shows a connection problem, or else what the user is sending', () => {
  const sends = { cameraOn: false, screenOn: true };
  expect(getTalkText('poor', sends)).toBe('Weak connection');
  expect(getTalkText('connected', sends)).toBe('Screen Sharing');
  expect(getTalkText('connected', { ...sends, cameraOn: true })).toBe('Video Connected');
});

test('link details show “n/a” for anything that was not measured', () => {
  const stats: LinkStats = {
    state: 'connected',
    rttMs: 41.6,
    jitterMs: null,
    jitterBufferMs: null,
    route: 'relay',
    protocol: null,
    loss: 0.0123,
    concealment: 0,
    kbpsIn: 40,
    kbpsOut: 900,
  };
  const values = (change?: Partial<LinkStats>) =>
    getLinkDetails(change ? { ...stats, ...change } : null).map(([, value]) => value);
  // An empty change keeps the stats as they are: 41.6 rounds to 42, and 0.0123 × 100 is shown with
  // one decimal as 1.2.
  expect(values({})).toEqual(['42 ms', '1.2 %', 'n/a', 'Relay (TURN)', '40 / 900 kbps']);
  expect(values({ protocol: 'udp' })[3]).toBe('Relay (TURN, udp)');
  expect(values({ route: 'unknown' })[3]).toBe('n/a');
  expect(new Set(values())).toEqual(new Set(['n/a']));
});
