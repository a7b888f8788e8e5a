import { expect, test } from 'vitest';
import {
  type HealthSample,
  healthAfterRebuild,
  type LinkHealth,
  newLinkHealth,
  stepLinkHealth,
} from './linkHealth.ts';

const SECOND = 1_000;

type Moment = Partial<HealthSample>;

/** Follows a link through the moments of its life, told by second; gives what it did and how it stood at the end. */
function follow(moments: Readonly<Record<number, Moment>>, every: Moment = {}, from = newLinkHealth(0)) {
  let health: LinkHealth = from;
  const told: string[] = [];
  for (const [second, moment] of Object.entries(moments)) {
    const sample = {
      conn: 'connected',
      rttMs: 20,
      polite: false,
      passive: false,
      ...every,
      ...moment,
    } as const;
    const next = stepLinkHealth(health, { ...sample, now: Number(second) * SECOND });
    if (next.action) told.push(`${second} ${next.action}`);
    if (next.health.state !== health.state) told.push(`${second} ${next.health.state}`);
    health = next.health;
  }
  return { told, health };
}

/** The same moment at every look, two seconds apart. */
const each = (from: number, to: number, moment: Moment): Record<number, Moment> =>
  Object.fromEntries(
    Array.from({ length: Math.floor((to - from) / 2) + 1 }, (_, index) => [from + 2 * index, moment]),
  );

const silent = { packets: 50, loss: 0 };

test('a link that never connects is repaired step by step, and given up after 45 seconds', () => {
  const looks = each(2, 60, { conn: 'connecting', packets: null, loss: 0 });
  expect(follow(looks).told).toEqual([
    '6 restartIce',
    '12 rebuild',
    '20 rebuildRelay',
    '46 giveUp',
    '46 failed',
  ]);
  expect(follow(looks, { polite: true }).told.slice(0, 3)).toEqual([
    '6 restartIce',
    '16 rebuild',
    '24 rebuildRelay',
  ]);
  expect(follow(looks, { passive: true }).told).toEqual([]);
});

test('a short loss of the connection shows nothing, a failed one is repaired at once', () => {
  const lost = { conn: 'disconnected' } as const;
  expect(follow({ 1: {}, 10: lost, 12: {} }).told).toEqual(['1 connected']);
  expect(follow({ 1: {}, 10: lost, 13: lost, 14: {} }).told).toEqual([
    '1 connected',
    '13 restartIce',
    '13 reconnecting',
    '14 connected',
  ]);
  expect(follow({ 1: {}, 10: { conn: 'failed' } }).told).toEqual(['1 connected', '10 restartIce']);
});

test('a connected link without audio is repaired, and left alone when that does not help', () => {
  const { told, health } = follow({ 1: {}, 2: silent, ...each(4, 34, silent) });
  expect(told).toEqual([
    '1 connected',
    '8 restartIce',
    '8 reconnecting',
    '14 rebuild',
    '22 rebuildRelay',
    '32 poor',
  ]);
  expect(follow({ 36: { packets: 60, loss: 0 } }, {}, health).told).toEqual(['36 connected']);
  expect(follow({ 1: {}, ...each(2, 34, silent) }, { passive: true }).told).toEqual(['1 connected']);
});

test('a network that comes back after half a minute of silence finds the link still there', () => {
  const cut = { conn: 'disconnected', packets: 50, loss: 0 } as const;
  const lost = { 1: {}, 2: silent, ...each(4, 8, silent), ...each(10, 40, cut) };
  expect(follow({ ...lost, 42: { packets: 60, loss: 0 } }).told.slice(-2)).toEqual([
    '22 rebuildRelay',
    '42 connected',
  ]);
  expect(follow({ ...lost, ...each(42, 50, cut) }).told.slice(-2)).toEqual(['48 giveUp', '48 failed']);
});

test('a counter of audio that begins anew still shows audio', () => {
  const counts = [700, 40, 140, 240, 340, 440];
  const looks = Object.fromEntries(counts.map((packets, index) => [2 + 2 * index, { packets, loss: 0 }]));
  expect(follow({ 1: {}, ...looks }).told).toEqual(['1 connected']);
});

test('time that the page slept through does not count as silence', () => {
  const stalled = follow({ 1: {}, 2: silent, ...each(4, 8, silent) }).health;
  expect(follow({ 68: silent, 70: silent }, {}, stalled).told).toEqual([]);
});

test('three measurements in a row change the quality shown for a link', () => {
  const looks = (losses: readonly number[]) =>
    Object.fromEntries(losses.map((loss, index) => [2 + index, { loss, packets: 10 * (index + 1) }]));
  const state = (...losses: number[]) => follow({ 1: {}, ...looks(losses) }).health.state;
  expect(state(0.2, 0.2, 0)).toBe('connected');
  expect(state(0.2, 0.2, 0.2)).toBe('poor');
  expect(state(0.2, 0.2, 0.2, 0, 0)).toBe('poor');
  expect(state(0.2, 0.2, 0.2, 0, 0, 0)).toBe('connected');
});

test('a side that was asked to rebuild does not begin with a rebuild again', () => {
  const at = (step: number) => healthAfterRebuild({ ...newLinkHealth(0), step, packets: 7 }, true);
  expect([0, 1, 2, 3].map(step => at(step).step)).toEqual([2, 2, 3, 3]);
  expect(at(0).packets).toBeNull();
  expect(healthAfterRebuild({ ...newLinkHealth(0), step: 2 }, false).step).toBe(2);
});
