import { Box3, type Object3D, Vector3 } from 'three';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { ACCESSORIES, HELD_ITEMS } from '#rules/appearance/extras.ts';
import type { CharacterBody, CharacterKit } from '../kit/characterBody.ts';
import { createCharacterKit } from '../kit/characterKit.ts';
import { meshesIn } from '../kit/models.ts';
import { serveShippedModels } from '../testing/shippedModels.ts';
import { HELD_ITEM_PIECES } from './held.ts';
import { BACK_ITEM_PIECES, FACE_ITEM_PIECES, HEAD_ITEM_PIECES } from './worn.ts';

let kit: CharacterKit;
beforeAll(async () => {
  serveShippedModels();
  kit = await createCharacterKit();
});
afterAll(() => kit.dispose());

/** The items on a bone, which are its only children that are no bones. */
const itemsOn = (body: CharacterBody, bone: string): readonly Object3D[] =>
  body.object.getObjectByName(bone)?.children.filter(({ type }) => type === 'Group') ?? [];

const middleOf = (item: Object3D | undefined) =>
  item ? new Box3().setFromObject(item).getCenter(new Vector3()) : new Vector3(Number.NaN);

test('there is something to put on for every name on offer', () => {
  expect(
    [HEAD_ITEM_PIECES, FACE_ITEM_PIECES, BACK_ITEM_PIECES, HELD_ITEM_PIECES].map(list => list.length),
  ).toEqual([ACCESSORIES.head, ACCESSORIES.face, ACCESSORIES.back, HELD_ITEMS].map(names => names.length));
});

test('a hat sits on the head, glasses before it and a backpack behind, wherever the body looks', () => {
  const body = kit.create({ headItem: 3, faceItem: 1, backItem: 3, heldItem: 2 });
  const [hat, glasses] = itemsOn(body, 'Head').map(middleOf);
  expect(hat?.y).toBeGreaterThan(1.6);
  expect(glasses?.z).toBeGreaterThan(0.15);
  expect(middleOf(itemsOn(body, 'Chest')[0]).z).toBeLessThan(-0.02);
  expect(middleOf(itemsOn(body, 'WristR')[0]).x).toBeLessThan(-0.1);
});

test('the tablet takes the place of what is held', () => {
  const held = itemsOn(kit.create({ heldItem: 8 }, { tablet: true }), 'WristR');
  expect(held.map(({ name }) => name)).toEqual(['personal-tablet']);
});

test('equal things share their shape and equal colours their material, and outlive the body that had them', () => {
  const shown = (look: object) => {
    const body = kit.create(look);
    const [mesh] = itemsOn(body, 'Head').flatMap(meshesIn);
    body.dispose();
    expect(itemsOn(body, 'Head')).toEqual([]);
    return mesh;
  };
  const red = shown({ headItem: 2, headColor: '#ff0000' });
  const blue = shown({ headItem: 2, headColor: '#0000ff' });
  const horns = shown({ headItem: 14, headColor: '#ff0000' });
  expect(blue?.geometry).toBe(red?.geometry);
  expect(blue?.material).not.toBe(red?.material);
  expect(horns?.material).toBe(red?.material);
});
