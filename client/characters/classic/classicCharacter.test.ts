/*
 * Builds classic characters from the real models and checks them by measuring bones, bounding
 * boxes and colours in the scene graph. One kit is loaded before the tests and shared by them,
 * while each test creates its own bodies from it. Tests about motion advance a body by hand with
 * small fixed steps, then read where its joints are in the body's own space, so nothing has to be
 * rendered.
 */
import { Box3, Color, type Object3D, Vector3 } from 'three';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { EMOTES } from '#rules/appearance/emotes.ts';
import type { CharacterBody, CharacterKit, CharacterPose } from '../body/characterBody.ts';
import { createCharacterKit } from '../characterKit.ts';
import { coloredBox } from '../testing/colored.ts';
import { serveShippedModels } from '../testing/shippedModels.ts';

let kit: CharacterKit;
beforeAll(async () => {
  // Has to come first, because creating the kit starts loading the models at once.
  serveShippedModels();
  kit = await createCharacterKit();
});
afterAll(() => kit.dispose());

/**
 * Advances a body by frames of 0.02 seconds, so 0.3 seconds are 15 frames. Clips fade into each
 * other over 0.2 seconds, which takes ten of them.
 */
function play(body: CharacterBody, pose: CharacterPose, seconds: number): void {
  for (let frame = 0; frame < Math.round(seconds * 50); frame += 1) body.animate(pose, 0.02);
}

function findNode(body: CharacterBody, name: string): Object3D {
  const found = body.object.getObjectByName(name);
  if (!found) throw new Error(`No ${name}.`);
  return found;
}
/**
 * Gives a bone's position relative to the body, so the result doesn't depend on where the body
 * stands or faces. `getWorldPosition` first updates the matrices of the bone and its parents.
 */
const getPosition = (body: CharacterBody, name: string) =>
  body.object.worldToLocal(findNode(body, name).getWorldPosition(new Vector3()));

const near = ({ x, y, z }: Vector3, digits = 3) => ({
  x: expect.closeTo(x, digits),
  y: expect.closeTo(y, digits),
  z: expect.closeTo(z, digits),
});

test('a body built from invalid settings stands on the floor and faces forwards', () => {
  const body = kit.create('nonsense');
  // With `true`, the box is measured from each vertex as its bones place it, not from the box of
  // the unposed geometry.
  const { min, max } = new Box3().setFromObject(body.object, true);
  expect(min.y).toBeCloseTo(0, 1);
  expect(max.y).toBeGreaterThan(1.7);
  expect(max.y).toBeLessThan(2);
  // The left hand is at positive x only if the body faces +z.
  expect(getPosition(body, 'WristL').x).toBeGreaterThan(0.1);
  expect(body).not.toHaveProperty('petTag');
  body.dispose();
  expect(body.object.children).toEqual([]);
});

test('takes each part from the outfit chosen for it, in the chosen colours', () => {
  const look = { head: 2, top: 0, bottom: 1, shoes: 2, skinColor: '#8d5a3d', hairColor: '#5b6c8f' };
  const body = kit.create(look);
  const highest = (color: string, from = body) => coloredBox(from, color).max.y;
  expect(highest('#5b6c8f')).toBeGreaterThan(1.8);
  expect(highest('#8d5a3d')).toBeGreaterThan(1.7);
  // The mohawk sits on darker hair, and none of the model's own red is left.
  const shade = new Color('#5b6c8f').multiplyScalar(0.82).getHexString();
  expect(highest(`#${shade}`)).toBeGreaterThan(1.7);
  // The largest y of an empty box is -Infinity, so this expects no geometry in that colour.
  expect(highest('#f0485c')).toBe(-Infinity);
  // The sweater's stripes and the boots' soles keep their colours.
  for (const color of ['#f6e7d2', '#f2c14e']) expect(highest(color)).toBeGreaterThan(0);
  expect(highest('#d6a17e', kit.create(null))).toBeGreaterThan(1.7);
});

test.each(['masculine', 'feminine'])(
  'a %s body sits with its thighs forwards and its soles flat, whichever way it faces',
  kind => {
    const body = kit.create({ body: kind });
    const standing = getPosition(body, 'UpperLegL');
    // Cloned, because the bone's matrix is overwritten when the body moves. The body is still
    // unturned at the origin here.
    const sole = findNode(body, 'FootL').matrixWorld.clone();
    // Moves and turns the body, so that a leg aimed in world directions instead of the body's own
    // would fail below.
    body.object.position.set(4, 0.5, -2);
    body.object.rotation.y = 2;
    body.setSeat(0.4);
    play(body, 'sit', 1);
    const [hip, knee, foot] = ['UpperLegL', 'LowerLegL', 'FootL'].map(name => getPosition(body, name));
    if (!hip || !knee || !foot) throw new Error('No leg.');
    // Sitting puts the hips at a fixed height over the seat. The two bodies have hips at different
    // heights, so they sink by different amounts.
    expect(standing.y - hip.y).toBeCloseTo(kind === 'masculine' ? 0.78 : 0.87, 1);
    expect(knee.z - hip.z).toBeGreaterThan(0.3);
    expect(hip.y - foot.y).toBeGreaterThan(0.3);
    // Brings the foot's matrix into the body's space. Element 5 is the vertical part of the bone's
    // y axis, so an equal value means the same tilt to the floor as when standing.
    const flat = findNode(body, 'FootL').matrixWorld.premultiply(body.object.matrixWorld.clone().invert());
    expect(flat.elements[5]).toBeCloseTo(sole.elements[5] ?? 0, 1);
  },
);

test.each(EMOTES)('returns to the usual pose after "$label"', ({ id }) => {
  const joints = ['Head', 'WristL', 'WristR', 'LowerLegL', 'FootR'];
  const body = kit.create(null);
  // A second body without the emote serves as the reference, because breathing moves the joints
  // too.
  const calm = kit.create(null);
  expect(body.emote(id)).toBe(true);
  play(body, 'idle', 0.3);
  play(calm, 'idle', 0.3);
  const moved = joints.map(name => getPosition(body, name).distanceTo(getPosition(calm, name)));
  // Nodding and shaking turn the head without shifting its joint, so the angle in radians counts
  // as well as the distances.
  const turned = findNode(body, 'Head').quaternion.angleTo(findNode(calm, 'Head').quaternion);
  expect(Math.max(turned, ...moved)).toBeGreaterThan(0.04);

  // The clips restart after a wave, so the two bodies aren't at exactly the same point of the breathing cycle.
  play(body, 'idle', 3);
  play(calm, 'idle', 3);
  for (const name of joints) expect(getPosition(body, name)).toMatchObject(near(getPosition(calm, name), 1));
  expect(findNode(body, 'CharacterArmature').parent?.rotation.y).toBe(0);
});

test('returns false for an unknown emote', () => {
  // Plain objects inherit a `toString`, so a careless lookup by name would find something here.
  expect(kit.create(null).emote('toString')).toBe(false);
});

test('holds a tablet in front of the chest, with the hands side by side', () => {
  // The tablet overrides the held item: the arms take the pose for item 1, whatever was chosen.
  const body = kit.create({ heldItem: 3 }, { tablet: true });
  play(body, 'idle', 0.5);
  const [left, right, chest] = ['WristL', 'WristR', 'Chest'].map(name => getPosition(body, name));
  if (!left || !right || !chest) throw new Error('No arms.');
  expect(left.z - chest.z).toBeGreaterThan(0.1);
  expect(left.x - right.x).toBeCloseTo(0.25, 1);
  expect(left.y).toBeCloseTo(right.y, 1);
});

test('turns the head up and to the side, and back', () => {
  const body = kit.create(null);
  const gaze = () => new Vector3(0, 0, 1).transformDirection(findNode(body, 'Head').matrixWorld);
  body.turnHead(0.6, 0.3);
  // `turnHead` only stores the angles. A step of 0 applies them without advancing time, and the
  // matrices are then updated because `gaze` reads them as they are.
  body.animate('idle', 0);
  body.object.updateMatrixWorld(true);
  expect(gaze().x).toBeGreaterThan(0.4);
  expect(gaze().y).toBeGreaterThan(0.2);
  body.turnHead(0, 0);
  body.animate('idle', 0);
  body.object.updateMatrixWorld(true);
  expect(gaze().z).toBeCloseTo(1, 2);
});
