/*
 * Plays poses on real character models and measures where heads, hands and feet end up, so that
 * bodies with different skeletons and proportions meet the same limits. All tests share one kit,
 * which is created after the models are being served and disposed at the end. A typical test loads
 * a body, places its object as a room would, plays a pose for a while and then compares world
 * positions in metres.
 */
import { Box3, type Object3D, Vector3 } from 'three';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { MOTION_STYLES } from '#rules/appearance/extras.ts';
import { getMeshes } from '#scene/models.ts';
import type { CharacterBody, CharacterKit, CharacterPose } from './body/characterBody.ts';
import { createCharacterKit } from './characterKit.ts';
import { serveShippedModels } from './testing/shippedModels.ts';

let kit: CharacterKit;
beforeAll(async () => {
  serveShippedModels();
  kit = await createCharacterKit();
});
afterAll(() => kit.dispose());

const SEAT = 0.55;
/** Speed at which rooms move everyone, in metres per second. */
const SPEED = 3;
const STEP = 0.02;

/**
 * `height` is the expected height in metres. `isSmall` marks bodies whose legs don't reach the
 * floor from a seat.
 */
const EVERYONE = [
  { who: 'a classic masculine body', look: {}, height: 1.8, isSmall: false },
  { who: 'a classic feminine body', look: { body: 'feminine', head: 1 }, height: 1.85, isSmall: false },
  { who: 'a studio body', look: { family: 'studio', height: 190 }, height: 1.9, isSmall: false },
  { who: 'a cute body', look: { family: 'cute', look: 0 }, height: 1.25, isSmall: true },
  { who: 'a stylish body', look: { family: 'anime', look: 0 }, height: 1.65, isSmall: false },
];

async function loadCharacter(look: object): Promise<CharacterBody> {
  // The body is returned before its meshes are there, so wait for them. Measuring earlier would
  // find nothing.
  const body = kit.create(look);
  await vi.waitFor(() => expect(getMeshes(body.object)).not.toEqual([]));
  return body;
}
function play(body: CharacterBody, pose: CharacterPose, seconds: number): void {
  // Advances in frames of 0.02 seconds. Passing `STEP` as the duration plays exactly one frame.
  for (let time = 0; time < seconds; time += STEP) body.animate(pose, STEP);
}
const getHeadTop = (body: CharacterBody) => body.getHeadTop(new Vector3());
function findFoot({ object }: CharacterBody, side: 'L' | 'R'): Object3D {
  // The bodies come with two naming schemes for bones, so try both.
  const foot = object.getObjectByName(`Foot${side}`) ?? object.getObjectByName(`J_Bip_${side}_Foot`);
  if (!foot) throw new Error('No foot.');
  return foot;
}
const getPosition = (node: Object3D) => node.getWorldPosition(new Vector3());

test.each(EVERYONE)(
  '$who reports the position of its head while it stands, sits and lies',
  async ({ look, height }) => {
    const body = await loadCharacter(look);
    body.object.position.set(3, 0, -2);
    play(body, 'idle', 0.1);
    expect(getHeadTop(body).y).toBeGreaterThan(height - 0.1);
    expect(getHeadTop(body).y).toBeLessThan(height + 0.15);
    expect(Math.hypot(getHeadTop(body).x - 3, getHeadTop(body).z + 2)).toBeLessThan(0.15);
    body.object.position.y = SEAT;
    play(body, 'sit', 0.4);
    // For a height of 1.8, the head must be between 1.27 and 2.3 m: lower than if the body stood
    // on the seat, but not sunk into it.
    expect(getHeadTop(body).y).toBeLessThan(SEAT + height - 0.05);
    expect(getHeadTop(body).y).toBeGreaterThan(SEAT + 0.4 * height);
    body.object.rotation.x = -Math.PI / 2;
    play(body, 'idle', 0.1);
    // The head is at -z now, away from the feet.
    expect(getHeadTop(body).z).toBeLessThan(-2 - 0.6 * height);
    expect(getHeadTop(body).y).toBeLessThan(SEAT + 0.45);
    const hatted = await loadCharacter({ ...look, headItem: 3 });
    play(hatted, 'idle', 0.1);
    // The bare head may reach up to 0.15 above the height, so only something worn on it can pass
    // this.
    expect(getHeadTop(hatted).y).toBeGreaterThan(height + 0.15);
  },
);

test.each(EVERYONE)('$who nods off when sleepy, even while looking at someone', async ({ look }) => {
  const headOf = async (idleStyle: number) => {
    const body = await loadCharacter({ ...look, idleStyle });
    body.turnHead(0.2, 0);
    play(body, 'idle', 0.1);
    return getHeadTop(body).z;
  };
  // Bodies face +z, so a larger z means that the head has sunk forward. Both heads are turned
  // alike, which leaves the idle style as the only difference.
  expect(await headOf(2)).toBeGreaterThan((await headOf(0)) + 0.015);
});

test.each(EVERYONE)(
  '$who sits with its soles on the floor, as far as its legs reach',
  async ({ look, isSmall }) => {
    const body = await loadCharacter(look);
    play(body, 'idle', 0.1);
    // The foot's node is above the sole, so its height while standing serves as the zero level.
    const ankle = getPosition(findFoot(body, 'L')).y;
    for (const seat of [0.38, SEAT]) {
      body.setSeat(seat);
      body.object.position.y = seat;
      play(body, 'sit', 0.4);
      // How far the foot is above where it would be when standing. For a small body on the 0.55
      // seat, this must be more than 0.4.
      const hangs = getPosition(findFoot(body, 'L')).y - ankle;
      if (isSmall) expect(hangs).toBeGreaterThan(seat - 0.15);
      // On the higher seat, the toes stretch towards the floor.
      else expect(Math.abs(hangs)).toBeLessThan(seat === SEAT ? 0.2 : 0.06);
    }
  },
);

const tall = EVERYONE.filter(({ isSmall }) => !isSmall);
test.each([
  ...tall,
  { who: 'Kate in her coat', look: { family: 'anime', look: 3 } },
  { who: 'Crowley in his coat', look: { family: 'anime', look: 9 } },
])('$who sits with the hands on the lap', async ({ look }) => {
  const body = await loadCharacter(look);
  body.object.position.y = SEAT;
  play(body, 'sit', 0.4);
  const place = (...names: readonly string[]) => {
    // Takes the first name that exists in this skeleton.
    const node = names.flatMap(name => body.object.getObjectByName(name) ?? [])[0];
    if (!node) throw new Error(`No ${names}.`);
    return getPosition(node);
  };
  for (const side of ['L', 'R']) {
    const hand = place(`Wrist${side}`, `J_Bip_${side}_Hand`);
    const hip = place(`UpperLeg${side}`, `J_Bip_${side}_UpperLeg`);
    // The hands belong 5 to 20 cm above the hip joints, more than 10 cm in front of them and
    // roughly in line with them.
    expect(hand.y - hip.y).toBeGreaterThan(0.05);
    expect(hand.y - hip.y).toBeLessThan(0.2);
    expect(hand.z - hip.z).toBeGreaterThan(0.1);
    expect(Math.abs(hand.x - hip.x)).toBeLessThan(0.12);
  }
});

test.each(EVERYONE)('$who sits down and gets up without a jump', async ({ look }) => {
  const body = await loadCharacter(look);
  body.setSeat(SEAT);
  play(body, 'idle', 0.1);
  let { y } = getHeadTop(body);
  for (const pose of ['sit', 'idle'] as const) {
    // The object jumps by the full 0.55 m in one frame, as it does when someone takes a seat. The
    // pose has to make up for that, so that the head moves less than 9 cm per frame.
    body.object.position.y = pose === 'sit' ? SEAT : 0;
    for (let frame = 0; frame < 20; frame += 1) {
      play(body, pose, STEP);
      expect(Math.abs(getHeadTop(body).y - y)).toBeLessThan(0.09);
      ({ y } = getHeadTop(body));
    }
  }
});

/**
 * Each body walks in each style at full speed, and once more in the default style at a third of
 * it.
 */
const walkers = EVERYONE.flatMap(({ who, look }) => [
  ...MOTION_STYLES.walk.map((style, walkStyle) => ({
    who,
    style,
    pace: SPEED,
    look: { ...look, walkStyle },
  })),
  { who, style: 'Default', pace: SPEED / 3, look },
]);
test.each(walkers)(
  '$who walks on the floor and not through it ("$style", $pace m/s)',
  async ({ look, style, pace }) => {
    const body = await loadCharacter(look);
    play(body, 'idle', 0.1);
    const feet = [findFoot(body, 'L'), findFoot(body, 'R')] as const;
    const ankle = getPosition(feet[0]).y;
    play(body, 'walk', 0.4);
    const slides: number[] = [];
    // Quarter steps of 5 milliseconds catch short contacts with the floor. 400 of them make 2
    // seconds, and at 3 m/s each moves the body by 1.5 cm.
    for (let frame = 0; frame < 400; frame += 1) {
      const [left, right] = [getPosition(feet[0]), getPosition(feet[1])];
      body.object.position.z += (pace * STEP) / 4;
      body.animate('walk', STEP / 4, pace);
      const after = getPosition(feet[0]);
      // Checks the lower foot: it may dip 3.5 cm at most, and both feet may not float far above
      // the floor.
      expect(Math.min(left.y, right.y)).toBeGreaterThan(ankle - 0.035);
      expect(Math.min(left.y, right.y)).toBeLessThan(ankle + 0.2);
      // Records the foot's speed only while it is down before and after the step. A shift of 3 mm
      // in 5 milliseconds is 0.6 m/s, the limit at full speed.
      if (Math.max(left.y, after.y) < ankle + 0.01) slides.push((4 * Math.abs(after.z - left.z)) / STEP);
    }
    // Sorted for the median, so that brief slips while landing or pushing off don't decide the
    // result.
    slides.sort((a, b) => a - b);
    // A foot that carries weight stands still. At this speed, the slower styles slide.
    if (style === 'Default') expect(slides[Math.floor(slides.length / 2)]).toBeLessThan(pace / 5);
  },
);

const TAILED = { 'Lucky cat': 3, Fox: 4, Hamster: 6, 'Dino kid': 7 };
test.each(Object.entries(TAILED))('%s lies on its back, with the tail beside it', async (_, look) => {
  const body = await loadCharacter({ family: 'cute', look });
  body.object.rotation.x = -Math.PI / 2;
  // Raised by the depth of its back, so that the back and not the body's axis lies at the height
  // of the seat.
  body.object.position.y = SEAT + body.backDepth;
  play(body, 'idle', 1);
  // Without this limit, a body could pass the next check just by being lifted high.
  expect(body.backDepth).toBeLessThan(0.25);
  // Large heads sink into the pillow.
  expect(new Box3().setFromObject(body.object, true).min.y).toBeGreaterThan(SEAT - 0.2);
});
