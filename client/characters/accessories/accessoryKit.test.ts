/*
 * Builds characters from the shipped models and measures with bounding boxes where their
 * accessories end up. One kit serves all the tests, so some of them also check that one character
 * leaves the others unchanged. Items are found through the bone they hang on, which ties the tests
 * to bone names such as Head, Chest and WristR.
 */
import { Box3, type Object3D, SkinnedMesh, Vector3 } from 'three';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { ACCESSORIES, HELD_ITEMS } from '#rules/appearance/extras.ts';
import { getMeshes } from '#scene/models.ts';
import type { CharacterBody, CharacterKit } from '../body/characterBody.ts';
import { createCharacterKit } from '../characterKit.ts';
import { serveShippedModels } from '../testing/shippedModels.ts';
import { BACK_ITEMS } from './backItems.ts';
import { FACE_ITEMS } from './faceItems.ts';
import { HEAD_ITEMS } from './headItems.ts';
import { HELD_ITEMS_MADE } from './heldItems.ts';

let kit: CharacterKit;
beforeAll(async () => {
  // Has to come before the kit is created, because that is when the models are needed.
  serveShippedModels();
  kit = await createCharacterKit();
});
afterAll(() => kit.dispose());

/** Returns the items attached to a bone: all its children that aren't bones. */
const findItems = (body: CharacterBody, bone: string): readonly Object3D[] =>
  body.object.getObjectByName(bone)?.children.filter(({ type }) => type === 'Group') ?? [];

/**
 * A missing item gives NaN coordinates. Every comparison with NaN is false, so the expectation
 * fails instead of the helper throwing.
 */
const getMiddle = (item: Object3D | undefined) =>
  item ? new Box3().setFromObject(item).getCenter(new Vector3()) : new Vector3(Number.NaN);

// Looks choose an item by its index, so each list needs as many models as names. Only the lengths
// are compared; a wrong order would not show here.
test('has a model for every accessory name', () => {
  expect([HEAD_ITEMS, FACE_ITEMS, BACK_ITEMS, HELD_ITEMS_MADE].map(list => list.length)).toEqual(
    [ACCESSORIES.head, ACCESSORIES.face, ACCESSORIES.back, HELD_ITEMS].map(names => names.length),
  );
});

test('puts a hat on the head, glasses in front, a backpack behind and an item in the hand', () => {
  const body = kit.create({ headItem: 3, faceItem: 1, backItem: 3, heldItem: 2 });
  // Relies on the hat being attached to the head bone before the glasses.
  const [hat, glasses] = findItems(body, 'Head').map(getMiddle);
  expect(hat?.y).toBeGreaterThan(1.6);
  expect(glasses?.z).toBeGreaterThan(0.15);
  // Characters face towards positive z, so the glasses have a positive value and the backpack a
  // negative one. The right hand is on the side of negative x.
  expect(getMiddle(findItems(body, 'Chest')[0]).z).toBeLessThan(-0.02);
  expect(getMiddle(findItems(body, 'WristR')[0]).x).toBeLessThan(-0.1);
});

/**
 * Looked up by name, so the test survives a new order of the list. The cast only satisfies the
 * type of indexOf.
 */
const hats = ['Beanie', 'Cap', 'Straw hat'].map(name => ACCESSORIES.head.indexOf(name as 'Cap'));
test.each(hats)('hat %i covers the top of the hair, and does not change other characters', headItem => {
  // Returns the highest point of the skinned meshes, which leaves out a hat as long as it isn't
  // skinned. The second argument of setFromObject makes it measure every vertex as the bones pose
  // it, not just a rough box.
  const hairTop = (body: CharacterBody) =>
    Math.max(
      ...getMeshes(body.object)
        .filter(mesh => mesh instanceof SkinnedMesh)
        .map(mesh => new Box3().setFromObject(mesh, true).max.y),
    );
  for (const look of [{ head: 2 }, { body: 'feminine', head: 1 }, { family: 'studio', head: 1 }]) {
    const bare = hairTop(kit.create(look));
    const body = kit.create({ ...look, headItem });
    // The studio family has its own bone names, so the hat hangs on a different bone there.
    const head = look.family ? 'J_Bip_C_Head' : 'Head';
    const hat = new Box3().setFromObject(findItems(body, head)[0] ?? body.object);
    // Being lower than the hat's top is not enough: the hair must also end lower than it does
    // without a hat, so it really has to be pressed down.
    expect(hairTop(body)).toBeLessThan(Math.min(bare, hat.max.y));
    // Builds the same look without a hat once more. If the hat had changed hair that characters
    // share, this height would differ.
    expect(hairTop(kit.create(look))).toBe(bare);
  }
});

test.each([
  { hair: 'ponytail', head: 0 },
  { hair: 'bun', head: 2 },
])('a $hair hangs out below a hat, and stays as it is with a headband', ({ head }) => {
  // Returns a box around the vertices whose first bone is TiedHair, in their posed positions. In a
  // mesh without that bone the index is -1, which no vertex has, so the mesh adds nothing.
  const tiedHair = (headItem: number) => {
    const { object } = kit.create({ body: 'feminine', head, headItem });
    const box = new Box3();
    for (const mesh of getMeshes(object)) {
      if (!(mesh instanceof SkinnedMesh)) continue;
      const bone = mesh.skeleton.bones.findIndex(({ name }) => name === 'TiedHair');
      const { position, skinIndex } = mesh.geometry.attributes;
      for (let vertex = 0; vertex < (position?.count ?? 0); vertex += 1)
        if (skinIndex?.getX(vertex) === bone)
          box.expandByPoint(mesh.getVertexPosition(vertex, new Vector3()));
    }
    return box;
  };
  const bare = tiedHair(0);
  const hatted = tiedHair(ACCESSORIES.head.indexOf('Beanie'));
  // Tied hair stays below the beanie's rim, which is only slightly higher than the ears.
  expect(hatted.max.y).toBeLessThan(1.55);
  // At least 60% of the height has to remain, so hair 0.5 high may shrink to just above 0.3 but
  // not vanish into the hat.
  expect(hatted.max.y - hatted.min.y).toBeGreaterThan(0.6 * (bare.max.y - bare.min.y));
  // One digit of precision allows a difference of less than 0.05, so the hair must reach about as
  // far back as before.
  expect(hatted.min.z).toBeCloseTo(bare.min.z, 1);
  expect(tiedHair(ACCESSORIES.head.indexOf('Headband'))).toEqual(bare);
});

test('holds an umbrella above any hat', () => {
  const body = kit.create({ headItem: 3, heldItem: HELD_ITEMS.indexOf('Umbrella') });
  const [hat, umbrella] = ['Head', 'WristR'].map(bone =>
    new Box3().setFromObject(findItems(body, bone)[0] ?? body.object),
  );
  // Both boxes exist at this point, so the 9 is there for the type. If it were ever used, the test
  // would fail, since it is far above a character.
  expect(umbrella?.max.y).toBeGreaterThan(hat?.max.y ?? 9);
});

// The tablet and the held item use the same hand, so exactly one group may hang on the wrist.
test('shows the tablet instead of the held item', () => {
  const held = findItems(kit.create({ heldItem: 8 }, { tablet: true }), 'WristR');
  expect(held.map(({ name }) => name)).toEqual(['personal-tablet']);
});

test('shares geometries between equal items and materials between equal colours, even after a body is disposed', () => {
  // Returns the first mesh of the head item after its body is disposed, so the comparisons below
  // cover what outlives a body. The mesh has to be fetched before that, because disposal takes the
  // items off the bone.
  const shown = (look: object) => {
    const body = kit.create(look);
    const [mesh] = findItems(body, 'Head').flatMap(getMeshes);
    body.dispose();
    expect(findItems(body, 'Head')).toEqual([]);
    return mesh;
  };
  const red = shown({ headItem: 2, headColor: '#ff0000' });
  const blue = shown({ headItem: 2, headColor: '#0000ff' });
  const horns = shown({ headItem: 14, headColor: '#ff0000' });
  // toBe compares identity, not content. The same item in red and blue shares its geometry but not
  // its material, while a different item in the same red shares the material.
  expect(blue?.geometry).toBe(red?.geometry);
  expect(blue?.material).not.toBe(red?.material);
  expect(horns?.material).toBe(red?.material);
});
