/*
 * Feeds timed samples into the link health state machine and compares the repairs and state
 * changes that come out. Time is just a number in each sample, so minutes of trouble run
 * instantly. Each step needs the health that the previous one returned, and a test can continue
 * from the final health of an earlier run.
 */
import { expect, test } from 'vitest';
import {
  createLinkHealth,
  getHealthAfterRebuild,
  type HealthSample,
  type LinkHealth,
  stepLinkHealth,
} from './linkHealth.ts';

const SECOND = 1_000;

type Moment = Partial<HealthSample>;

/** Runs samples, keyed by second, through a link's health. Returns the repairs and state changes, and the final health. */
function follow(moments: Readonly<Record<number, Moment>>, every: Moment = {}, from = createLinkHealth(0)) {
  let health: LinkHealth = from;
  const events: string[] = [];
  // Integer keys are listed in ascending order, so samples run by time however the records were
  // spread together.
  for (const [second, moment] of Object.entries(moments)) {
    // Later spreads win: a moment overrides `every`, which overrides these defaults. `packets` is
    // left out on purpose, as that means no statistics were taken and silence isn't judged.
    const sample = {
      conn: 'connected',
      rttMs: 20,
      polite: false,
      passive: false,
      ...every,
      ...moment,
    } as const;
    const next = stepLinkHealth(health, { ...sample, now: Number(second) * SECOND });
    // The repair is noted before the state, which gives `46 giveUp` before `46 failed`.
    if (next.action) events.push(`${second} ${next.action}`);
    if (next.health.state !== health.state) events.push(`${second} ${next.health.state}`);
    health = next.health;
  }
  return { events, health };
}

/** Repeats a sample every two seconds. */
const each = (from: number, to: number, moment: Moment): Record<number, Moment> =>
  Object.fromEntries(
    Array.from({ length: Math.floor((to - from) / 2) + 1 }, (_, index) => [from + 2 * index, moment]),
  );

/**
 * The first such sample still counts as progress, because the count changes from null to 50.
 * Silence is measured from there.
 */
const silent = { packets: 50, loss: 0 };

test('takes three steps to repair a link that never connects, and gives up after 45 seconds', () => {
  const samples = each(2, 60, { conn: 'connecting', packets: null, loss: 0 });
  // The last step is due at 45 seconds, but the samples come at even seconds, so it shows at 46.
  expect(follow(samples).events).toEqual([
    '6 restartIce',
    '12 rebuild',
    '20 rebuildRelay',
    '46 giveUp',
    '46 failed',
  ]);
  // Being polite adds 4 seconds to both rebuilds (12 to 16, 20 to 24), but not to the ICE restart.
  expect(follow(samples, { polite: true }).events.slice(0, 3)).toEqual([
    '6 restartIce',
    '16 rebuild',
    '24 rebuildRelay',
  ]);
  expect(follow(samples, { passive: true }).events).toEqual([]);
});

test('ignores a short disconnect, and repairs a failed connection immediately', () => {
  const lost = { conn: 'disconnected' } as const;
  expect(follow({ 1: {}, 10: lost, 12: {} }).events).toEqual(['1 connected']);
  expect(follow({ 1: {}, 10: lost, 13: lost, 14: {} }).events).toEqual([
    '1 connected',
    '13 restartIce',
    '13 reconnecting',
    '14 connected',
  ]);
  // A failed connection skips the wait of 2.5 seconds for the restart. The state doesn't change
  // yet, because `reconnecting` has its own delay.
  expect(follow({ 1: {}, 10: { conn: 'failed' } }).events).toEqual(['1 connected', '10 restartIce']);
});

test('repairs a connected link that receives no audio, and keeps the link if the repairs do not help', () => {
  const { events, health } = follow({ 1: {}, 2: silent, ...each(4, 34, silent) });
  // The last packet came at second 2. At 8 the silence exceeds 5 seconds, and as the trouble is
  // dated back to 2, the restart is due in the same sample. At 32, after 30 seconds, repairs stop
  // and the link counts as poor.
  expect(events).toEqual([
    '1 connected',
    '8 restartIce',
    '8 reconnecting',
    '14 rebuild',
    '22 rebuildRelay',
    '32 poor',
  ]);
  // A changed packet count clears `stallDone`, and with it the poor state.
  expect(follow({ 36: { packets: 60, loss: 0 } }, {}, health).events).toEqual(['36 connected']);
  expect(follow({ 1: {}, ...each(2, 34, silent) }, { passive: true }).events).toEqual(['1 connected']);
});

test('keeps the link if the network comes back after half a minute of silence', () => {
  const cut = { conn: 'disconnected', packets: 50, loss: 0 } as const;
  const lost = { 1: {}, 2: silent, ...each(4, 8, silent), ...each(10, 40, cut) };
  // The trouble remains a stall after the disconnect, so its clock still runs from second 2. At 32
  // the link is not connected, so it gets the full 45 seconds, which end at 47.
  expect(follow({ ...lost, 42: { packets: 60, loss: 0 } }).events.slice(-2)).toEqual([
    '22 rebuildRelay',
    '42 connected',
  ]);
  expect(follow({ ...lost, ...each(42, 50, cut) }).events.slice(-2)).toEqual(['48 giveUp', '48 failed']);
});

test('still detects audio when the packet count restarts from zero', () => {
  const counts = [700, 40, 140, 240, 340, 440];
  // If only higher counts were progress, the drop from 700 to 40 would look like silence from
  // second 2 on, and a repair would start at 8.
  const samples = Object.fromEntries(counts.map((packets, index) => [2 + 2 * index, { packets, loss: 0 }]));
  expect(follow({ 1: {}, ...samples }).events).toEqual(['1 connected']);
});

test('time when the page was asleep does not count as silence', () => {
  const stalled = follow({ 1: {}, 2: silent, ...each(4, 8, silent) }).health;
  // The gap from 8 to 68 is 60 seconds, so the start of the trouble moves from 2 to 62. At 70 only
  // 8 seconds count, and the rebuild needs 11.
  expect(follow({ 68: silent, 70: silent }, {}, stalled).events).toEqual([]);
});

test('a link becomes poor, and good again, only after three measurements in a row', () => {
  // The packet count grows with each sample so that no stall interferes with the measured quality.
  const samples = (losses: readonly number[]) =>
    Object.fromEntries(losses.map((loss, index) => [2 + index, { loss, packets: 10 * (index + 1) }]));
  const state = (...losses: number[]) => follow({ 1: {}, ...samples(losses) }).health.state;
  expect(state(0.2, 0.2, 0)).toBe('connected');
  expect(state(0.2, 0.2, 0.2)).toBe('poor');
  expect(state(0.2, 0.2, 0.2, 0, 0)).toBe('poor');
  expect(state(0.2, 0.2, 0.2, 0, 0, 0)).toBe('connected');
});

test('skips its own rebuild when the peer has just asked for one', () => {
  const at = (step: number) => getHealthAfterRebuild({ ...createLinkHealth(0), step, packets: 7 }, true);
  // Steps 0 and 1 both go to 2, because the peer's rebuild stands in for this side's. The cap of 3
  // keeps the link from reaching 4, which means failed.
  expect([0, 1, 2, 3].map(step => at(step).step)).toEqual([2, 2, 3, 3]);
  expect(at(0).packets).toBeNull();
  // A rebuild of our own was already counted when it became due, so the step stays.
  expect(getHealthAfterRebuild({ ...createLinkHealth(0), step: 2 }, false).step).toBe(2);
});
