/*
 * Tests how a person's movement looks to someone else when positions arrive late, irregularly or
 * with impossible values. Each test describes the true position as a function of time and passes
 * it to `watch` together with the delays of the connection. `watch` plays this through
 * `playFarWalk`, updates one placement per frame and records what was drawn. The tests then
 * compare the recorded positions, paces and seats with the true movement, allowing for the delay.
 */
import { Group } from 'three';
import { expect, test } from 'vitest';
import type { AvatarPosition } from '../../session/loungeSession.ts';
import { type FarWalk, playFarWalk } from '../../testing/farWalk.ts';
import { createEmptyPlan } from '../surroundings/roomPlan.ts';
import { getSeating } from '../surroundings/seating.ts';
import { createPlacement } from './placement.ts';

const PACE = 3;
const FRAME_MS = 100 / 3;
const START = 1_000;
const STOP = 10_000;
const END = 12_000;
const standing: AvatarPosition = { x: 0, z: 0, heading: 0, seat: null };

/** Nine seconds of walking straight ahead, with a pause before and after. */
const walk = (at: number): AvatarPosition => {
  // Positions change 30 times per second, in whole frames. The small addition keeps rounding from
  // dropping a frame when `at` is a multiple of the frame time.
  const frames = Math.floor(at / FRAME_MS + 0.001);
  // The time is limited to the walk itself, so z stays 0 until 1,000 ms and stays at 3 * 9 = 27
  // from 10,000 ms on.
  const ms = Math.min(STOP, Math.max(START, frames * FRAME_MS)) - START;
  return { ...standing, z: (PACE * ms) / 1000 };
};

type Shown = {
  readonly at: number;
  readonly z: number;
  readonly pace: number;
  readonly seat: number | null;
  readonly turn: number;
};

/** Returns every frame of the walk as another person sees it. */
async function watch(options: Pick<FarWalk, 'delay'> & Partial<FarWalk>): Promise<readonly Shown[]> {
  const group = new Group();
  const frames: Shown[] = [];
  const plan = createEmptyPlan(getSeating(undefined));
  let placement: ReturnType<typeof createPlacement> | undefined;
  await playFarWalk({
    ms: END,
    place: walk,
    ...options,
    watch({ at, now, step, session }) {
      // The session is only available inside this callback, so the first frame creates the
      // placement. Later frames must reuse it, because it remembers the playback and smoothing
      // between frames.
      placement ??= createPlacement({ session, plan, connectionId: 'walker', group });
      // `false` marks the avatar as someone else's. With `true`, the placement would ignore the
      // received samples and their delays.
      placement.update(session.avatars.get('walker') ?? standing, false, { step, now });
      // The placement changes the same `state` object in every frame, so its values are copied
      // here.
      frames.push({ at, z: group.position.z, turn: group.rotation.y, ...placement.state });
    },
  });
  return frames;
}

/** Returns irregular delays, which are the same in every run. */
function jitter(middle: number, most: number): () => number {
  // Each call continues from the previous state, so the sequence is repeatable. The product stays
  // below 2 ** 53 and is therefore exact. `jitter(250, 30)` returns values between 220 and 280.
  let state = 1;
  return () => {
    state = (state * 48_271) % 2_147_483_647;
    return middle + most * ((2 * state) / 2_147_483_647 - 1);
  };
}

/**
 * Returns the delays of a connection that loses a message at regular intervals, so that the
 * following messages have to wait.
 */
const getLossDelay = (every: number, ms: number) => (at: number) => 60 + Math.max(0, ms - (at % every));

test.each<[string, (at: number) => number, number]>([
  ['with a long delay', () => 250, 0.01],
  ['with a slightly varying delay', jitter(250, 30), 0.05],
  ['with a strongly varying delay', jitter(250, 60), 0.1],
  ['with repeated losses', getLossDelay(1_500, 250), 0.12],
  ['with a delay that becomes shorter', at => (at < 2_000 ? 300 : 80), 0.12],
])('shows a person walking evenly, and stopping in the right place, %s', async (_, delay, most) => {
  const frames = await watch({ delay });
  // Leaves out the first two seconds of the walk, in which the pace may still settle. With a limit
  // of 0.1, the remaining paces must be between 2.7 and 3.3.
  const paces = frames.filter(({ at }) => at > START + 2_000 && at < STOP).map(({ pace }) => pace);
  expect(Math.min(...paces)).toBeGreaterThan(PACE * (1 - most));
  expect(Math.max(...paces)).toBeLessThan(PACE * (1 + most));
  const { z: end } = walk(STOP);
  // Checks all frames, because a body that overshoots and then returns would still pass the check
  // of the last frame.
  expect(Math.max(...frames.map(({ z }) => z))).toBeLessThanOrEqual(end);
  expect(frames.at(-1)?.z).toBeCloseTo(end);
});

test('a connection that becomes slower interrupts a walk once, without skipping part of the way', async () => {
  const frames = await watch({ delay: at => (at < 5_000 ? 50 : 250) });
  const walking = frames.filter(({ at }) => at > START + 500 && at < STOP);
  const slow = walking.filter(({ pace }) => pace < 0.8 * PACE);
  // If no frame was slow, `first` is 0 and the next check fails, so the interruption has to
  // happen. It must begin after the delay changes and last less than 300 ms.
  const [first, last] = [slow[0]?.at ?? 0, slow.at(-1)?.at ?? END];
  expect(first).toBeGreaterThan(5_000);
  expect(last - first).toBeLessThan(300);
  expect(Math.max(...walking.map(({ pace }) => pace))).toBeLessThan(1.1 * PACE);
});

test('everyone is at their current position after the page was hidden', async () => {
  const seen: Shown[] = [];
  const frames = await watch({ delay: jitter(100, 30), isHidden: at => at > 2_000 && at < 8_000 });
  seen.push(...frames.filter(({ at }) => at >= 8_000));
  // The person is really at z = 21 by then. The first frame may be 1.2 m behind, which is 0.4
  // seconds of walking.
  expect(walk(8_000).z - (seen[0]?.z ?? 0)).toBeLessThan(1.2);
  // After that first frame, the body must not hurry to make up for the hidden time.
  expect(Math.max(...seen.slice(1).map(({ pace }) => pace))).toBeLessThan(1.1 * PACE);
});

test('a person sits down after arriving, and leaves the seat without a delay', async () => {
  const place = (at: number): AvatarPosition => {
    // The walk ends at z = -8 + 9 = 1, where the seat replaces the standing position.
    if (at < 3_000) return { ...standing, x: 1, z: -8 + (PACE * at) / 1_000 };
    if (at < 8_000) return { ...standing, seat: 3 };
    return { ...standing, x: 5, z: (PACE * (at - 8_000)) / 1_000 };
  };
  const frames = await watch({ delay: () => 150, place });
  const sits = frames.filter(({ seat }) => seat === 3).map(({ at }) => at);
  const before = frames.findLast(({ at }) => at < (sits[0] ?? 0));
  // The body must be within 0.6 m of the end of the walk before it sits, so a seat that takes
  // effect too early fails. If nobody sits, `before` is undefined and this fails as well.
  expect(before?.z).toBeGreaterThan(0.4);
  // Of the 350 ms, the connection's delay already takes 150.
  expect((sits.at(-1) ?? END) - 8_000).toBeLessThan(350);
});

test('people move onto a seat and off it at a normal speed', async () => {
  const place = (at: number): AvatarPosition => ({
    ...standing,
    z: -4,
    seat: at > 3_000 && at < 6_000 ? 3 : null,
  });
  const frames = await watch({ delay: () => 50, place });
  // Without this check, the limit on the pace would also hold for someone who never sits down.
  expect(frames.some(({ seat }) => seat === 3)).toBe(true);
  // A jump to the seat would show up as a very high pace: 1 m within 100 ms is already 10 metres
  // per second.
  expect(Math.max(...frames.map(({ pace }) => pace))).toBeLessThan(5);
  expect(frames.at(-1)?.z).toBeCloseTo(-4);
});

test.each<[string, Partial<AvatarPosition>]>([
  ['far outside the room', { x: 1e308, z: -1e308 }],
  ['turned by a huge angle', { heading: 1e308 }],
  ['on a seat that does not exist', { x: -1e308, seat: 1e9 }],
  ['between two seats', { z: 1e308, seat: 0.5 }],
])(
  'a person whose position is %s stays in the room, and returns to their real position afterwards',
  async (_, odd) => {
    const place = (at: number): AvatarPosition => {
      const isOdd = at > 3_000 && at < 6_000;
      // The sign alternates, so that the interpolated positions are invalid, too.
      const sign = Math.floor(at / 500) % 2 ? 1 : -1;
      // From 1e308 to -1e308 the difference is too large for a number and becomes infinite.
      // `change` is spread after `odd` below, because otherwise the values without the alternating
      // sign would win.
      const change = { x: sign * (odd.x ?? 0), z: sign * (odd.z ?? 0), heading: sign * (odd.heading ?? 0) };
      return isOdd ? { ...standing, ...odd, ...change } : { ...standing, z: 2 };
    };
    const frames = await watch({ delay: () => 50, place });
    const { bounds } = getSeating(undefined);
    // The comparison is negated because NaN fails every comparison: `Math.abs(z) > bounds.z` would
    // let it pass unnoticed.
    expect(
      frames.filter(({ z, turn }) => !(Math.abs(z) <= bounds.z + 0.01) || !Number.isFinite(turn)),
    ).toEqual([]);
    // An invalid number that got into the smoothed position would stay there, so the body must be
    // back at the real position at the end.
    expect(frames.at(-1)?.z).toBeCloseTo(2);
  },
);
