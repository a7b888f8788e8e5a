import { expect, test } from 'vitest';
import type { LinkStats } from '../mesh/linkStats.ts';
import type { TalkPeer } from '../talk/talkState.ts';
import { linkDetails, talkText, worstPeer } from './linkText.ts';

const peer = (change: Partial<TalkPeer>): TalkPeer => ({
  userId: 'maya',
  speaking: false,
  muted: false,
  deafened: false,
  ...change,
});

test('finds the worst link, or the first of several equally bad ones', () => {
  const worst = (...bars: (number | undefined)[]) =>
    worstPeer(Object.fromEntries(bars.map((bar, index) => [`c${index}`, peer({ bars: bar })])))?.[0];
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
  expect(talkText('poor', sends)).toBe('Weak connection');
  expect(talkText('connected', sends)).toBe('Screen Sharing');
  expect(talkText('connected', { ...sends, cameraOn: true })).toBe('Video Connected');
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
    linkDetails(change ? { ...stats, ...change } : null).map(([, value]) => value);
  expect(values({})).toEqual(['42 ms', '1.2 %', 'n/a', 'Relay (TURN)', '40 / 900 kbps']);
  expect(values({ protocol: 'udp' })[3]).toBe('Relay (TURN, udp)');
  expect(values({ route: 'unknown' })[3]).toBe('n/a');
  expect(new Set(values())).toEqual(new Set(['n/a']));
});
