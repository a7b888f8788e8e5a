/*
 * Loads real avatar models through one shared character kit, plays poses frame by frame and
 * measures where the bones end up. A test gets its body from `loadCharacter`, which waits for the
 * model, or from the kit directly if it cares about the time before that. `play` must run before
 * anything is measured, because it both advances the animation and refreshes the world matrices
 * that `getGaze` reads. The limits are in metres, or in components of a unit vector for the gaze.
 */
import { Box3, type Object3D, SkinnedMesh, Vector3 } from 'three';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { STYLIZED_LOOKS } from '#rules/appearance/bodies.ts';
import { HELD_ITEMS, MOTION_STYLES } from '#rules/appearance/extras.ts';
import { getMeshes } from '#scene/models.ts';
import type {
  CharacterBody,
  CharacterKit,
  CharacterKitOptions,
  CharacterPose,
} from '../body/characterBody.ts';
import { createCharacterKit } from '../characterKit.ts';
import { serveShippedModels } from '../testing/shippedModels.ts';

let kit: CharacterKit;
beforeAll(async () => {
  serveShippedModels('blob');
  kit = await createCharacterKit();
});
afterAll(() => kit.dispose());

/**
 * Defaults to anime look 3, and fields in `appearance` override that. The body's root starts out
 * empty, so its first child means that the avatar or its replacement has arrived.
 */
async function loadCharacter(appearance: object, options?: CharacterKitOptions): Promise<CharacterBody> {
  const body = kit.create({ family: 'anime', look: 3, ...appearance }, options);
  await vi.waitFor(() => expect(body.object.children).toHaveLength(1));
  return body;
}

/**
 * Advances in steps of 0.02 seconds, so 0.08 seconds are 4 frames. Rounding keeps floating-point
 * errors from adding or dropping a frame.
 */
function play(body: CharacterBody, pose: CharacterPose, seconds: number): void {
  for (let frame = 0; frame < Math.round(seconds * 50); frame += 1) body.animate(pose, 0.02);
  body.object.updateMatrixWorld(true);
}

function findBone(body: CharacterBody, name: string): Object3D {
  const found = body.object.getObjectByName(`J_Bip_${name}`);
  if (!found) throw new Error(`No ${name}.`);
  return found;
}
/**
 * Converts to the character's own coordinates, so the result doesn't depend on where the body
 * stands or which way it is turned. `getGaze` differs: its direction is in world coordinates.
 */
const getPosition = (body: CharacterBody, name: string) =>
  body.object.worldToLocal(findBone(body, name).getWorldPosition(new Vector3()));
/** Direction that the face points in. The models themselves face -z. */
const getGaze = (body: CharacterBody) =>
  new Vector3(0, 0, -1).transformDirection(findBone(body, 'C_Head').matrixWorld);

/**
 * `look` is the index within its own family, so it has to be taken before the list is flattened or
 * filtered.
 */
const looks = (['cute', 'anime'] as const).flatMap(family =>
  STYLIZED_LOOKS[family].map((entry, look) => ({ ...entry, family, look })),
);
test.each(looks.filter(({ file }) => file !== 'blob'))(
  '$label stands, walks and sits',
  async ({ family, look, height }) => {
    const body = await loadCharacter({ family, look });
    expect(body.labelOffset).toBeCloseTo(height - 1.8);
    play(body, 'idle', 0.1);
    // The `true` makes three.js go through the posed vertices one by one, so the box fits the idle
    // pose. With one digit of precision, the feet and the top may be off by less than 5 cm.
    const { min, max } = new Box3().setFromObject(body.object, true);
    expect(min.y).toBeCloseTo(0, 1);
    expect(max.y).toBeCloseTo(height, 1);
    expect(getGaze(body).z).toBeGreaterThan(0.95);
    expect(getPosition(body, 'L_Hand').x).toBeGreaterThan(0.05);
    expect(getPosition(body, 'L_Hand').y).toBeLessThan(getPosition(body, 'L_LowerArm').y);

    // Collects whether the left foot is ahead at ten moments, 0.08 seconds apart. The set reaches
    // size 2 only if both feet have led at least once.
    const ahead = new Set<boolean>();
    for (let step = 0; step < 10; step += 1) {
      play(body, 'walk', 0.08);
      ahead.add(getPosition(body, 'L_Foot').z > getPosition(body, 'R_Foot').z);
    }
    expect(ahead.size).toBe(2);

    body.object.rotation.y = 2;
    play(body, 'sit', 0.4);
    expect(getPosition(body, 'L_LowerLeg').z - getPosition(body, 'L_UpperLeg').z).toBeGreaterThan(0.08);
    expect(getPosition(body, 'L_UpperLeg').y).toBeCloseTo(0.09, 1);
    body.dispose();
    expect(body.object.children).toEqual([]);
  },
);

test('turns the head to the side and up', async () => {
  const body = await loadCharacter({});
  // A head turned by exactly these angles would look along x = sin 0.5 · cos 0.3 ≈ 0.46 and y =
  // sin 0.3 ≈ 0.30. The lower limits leave room for the head's own motion.
  body.turnHead(0.5, 0.3);
  play(body, 'idle', 0.02);
  expect(getGaze(body).x).toBeGreaterThan(0.3);
  expect(getGaze(body).y).toBeGreaterThan(0.2);
});

test.each(['Book', 'Controller', 'Phone'])('someone with a %s looks down at it', async item => {
  const body = await loadCharacter({ heldItem: HELD_ITEMS.indexOf(item) });
  play(body, 'idle', 0.02);
  expect(getGaze(body).y).toBeLessThan(-0.2);
});

test('holds the tablet in front of the chest with both hands, whatever else the character holds', async () => {
  // The guitar and the hugged knees would both claim the arms, so this checks that the tablet
  // takes precedence.
  const styles = { heldItem: HELD_ITEMS.indexOf('Guitar'), sitStyle: MOTION_STYLES.sit.indexOf('Hug knees') };
  const body = await loadCharacter(styles, { tablet: true });
  body.object.position.set(3, 1, -2);
  body.object.rotation.y = 1;
  play(body, 'sit', 0.5);
  const [left, right, chest] = [
    getPosition(body, 'L_Hand'),
    getPosition(body, 'R_Hand'),
    getPosition(body, 'C_Chest'),
  ];
  expect(left.z - chest.z).toBeGreaterThan(0.1);
  expect(left.x).toBeGreaterThan(0.05);
  // Hands at equal distances on both sides of the middle add up to about 0, such as 0.12 and
  // -0.12.
  expect(left.x + right.x).toBeCloseTo(0, 1);
  expect(left.y).toBeCloseTo(right.y, 1);
  expect(getGaze(body).applyAxisAngle(new Vector3(0, 1, 0), -1).y).toBeLessThan(-0.2);
});

test('plays an emote that was requested before the model had loaded', async () => {
  const body = kit.create({ family: 'anime', look: 2 });
  // Nothing has been awaited since `create`, so the model can't have arrived yet. An unknown name
  // is refused even now, while a known one is kept until the body exists.
  expect(body.emote('bow')).toBe(false);
  expect(body.emote('cheer')).toBe(true);
  await vi.waitFor(() => expect(body.object.children).toHaveLength(1));
  play(body, 'idle', 0.3);
  expect(getPosition(body, 'L_Hand').y).toBeGreaterThan(getPosition(body, 'L_UpperArm').y + 0.1);
  // By now 1.8 seconds have been played. The arm must be down again, so the emote has ended by
  // itself.
  play(body, 'idle', 1.5);
  expect(getPosition(body, 'L_Hand').y).toBeLessThan(getPosition(body, 'C_Chest').y);
});

test('shows another body if the avatar model cannot be loaded', async () => {
  const look = looks.find(({ file }) => file === 'blob')?.look;
  const body = await loadCharacter({ look });
  // While loading, an avatar reports an offset computed from its look's height. Undefined
  // therefore shows that the value now comes from the replacement body.
  expect(body.labelOffset).toBeUndefined();
  expect(body.object.getObjectByName('CharacterArmature')).toBeDefined();
});

test('characters with the same avatar share its geometries, and blink', async () => {
  const [one, other] = [await loadCharacter({}), await loadCharacter({})];
  const shapes = (body: CharacterBody) => getMeshes(body.object).map(({ geometry }) => geometry);
  expect(shapes(one)).toEqual(shapes(other));
  const closed = () =>
    getMeshes(one.object).some(
      mesh => mesh instanceof SkinnedMesh && mesh.morphTargetInfluences?.includes(1),
    );
  let shut = 0;
  // Plays 600 frames, or 12 seconds. The eyes must be fully shut in 7 to 49 of them, which is 0.14
  // to 0.98 seconds in total.
  for (let frame = 0; frame < 600; frame += 1) {
    one.animate('idle', 0.02);
    if (closed()) shut += 1;
  }
  expect(shut).toBeGreaterThan(6);
  expect(shut).toBeLessThan(50);
});
