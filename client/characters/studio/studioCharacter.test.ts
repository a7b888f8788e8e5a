/*
 * Tests whole characters made from the shipped models. One kit is loaded before the tests and
 * shared by them. Bodies get fixed hair, top and bottom colours, so a part can be found in the
 * finished body by the colour of its vertices and measured as a box. The checks compare such
 * boxes, or read the skin weights of the skirt.
 */
import { Box3, type Object3D, Vector3 } from 'three';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { STUDIO_STYLES } from '#rules/appearance/bodies.ts';
import type { CharacterBody, CharacterKit } from '../body/characterBody.ts';
import { createCharacterKit } from '../characterKit.ts';
import { coloredBox, findColoredVertices } from '../testing/colored.ts';
import { serveShippedModels } from '../testing/shippedModels.ts';

let kit: CharacterKit;
// The loader must be replaced before the kit is created, so that models are read from disk.
beforeAll(async () => {
  serveShippedModels();
  kit = await createCharacterKit();
});
afterAll(() => kit.dispose());

const COLORS = { hairColor: '#aa0000', topColor: '#00aa00', bottomColor: '#0000aa' };
const make = (look: object) => kit.create({ family: 'studio', ...COLORS, ...look });
const { head, top, bottom, shoes } = STUDIO_STYLES;
const BODIES = ['masculine', 'feminine'] as const;
const part = (body: CharacterBody, slot: 'hair' | 'top' | 'bottom') =>
  coloredBox(body, COLORS[`${slot}Color`]);
const getWidth = (box: Box3) => box.getSize(new Vector3()).x;

const outfits = BODIES.flatMap(body =>
  [...top.keys()].flatMap(over => [...bottom.keys()].map(under => ({ body, over, under }))),
);
test.each(outfits)(
  'top $over and bottom $under fit a $body body, with all hair and shoes',
  ({ body, over, under }) => {
    // Collected rather than asserted one by one, so that a failure lists every look that doesn't
    // fit.
    const faults: string[] = [];
    for (const hair of head.keys())
      for (const feet of shoes.keys()) {
        const look = { body, head: hair, top: over, bottom: under, shoes: feet, height: 180 };
        const person = make(look);
        const { min, max } = new Box3().setFromObject(person.object, true);
        const [waist, hem] = [part(person, 'bottom').max.y, part(person, 'top').min.y];
        // In metres: the soles lie within 2 cm of the ground, and the highest point between 1.76
        // and 1.84. The top must reach below the waist. A part without vertices has an empty box,
        // whose minimum is Infinity and maximum -Infinity, so it also counts as a fault.
        if (!(Math.abs(min.y) < 0.02 && Math.abs(max.y - 1.8) < 0.04 && hem < waist))
          faults.push(`${JSON.stringify(look)}: ${min.y} to ${max.y}, hem ${hem}, waist ${waist}`);
        person.dispose();
      }
    expect(faults).toEqual([]);
  },
);

test('proportions change the body but not the head', () => {
  const usual = make({});
  const broad = make({ build: 30 });
  expect(getWidth(part(broad, 'bottom')) / getWidth(part(usual, 'bottom'))).toBeCloseTo(1.105, 2);
  expect(getWidth(part(broad, 'hair'))).toBeCloseTo(getWidth(part(usual, 'hair')), 3);
});

test('building a body does not change the models that others are made from', () => {
  // Both boxes come from the same look, so they differ only if the body made in between changed
  // shared data.
  const before = part(make({ bottom: 2 }), 'bottom');
  make({ bottom: 2, build: -30, hips: 30, glutes: 30, chest: 40, height: 195 }).dispose();
  expect(part(make({ bottom: 2 }), 'bottom')).toEqual(before);
});

test.each(BODIES)('each half of a skirt on a %s body swings with the leg under it', body => {
  const person = make({ body, bottom: 2 });
  const bone = (name: string): Object3D => {
    const found = person.object.getObjectByName(name);
    if (!found) throw new Error(`No ${name}.`);
    return found;
  };
  const [skirt] = findColoredVertices(person, COLORS.bottomColor);
  if (!skirt) throw new Error('No skirt.');
  const { skeleton, geometry } = skirt.mesh;
  const { position, skinIndex, skinWeight } = geometry.attributes;
  // Holds, for each hinge, on which sides of x = 0 its vertices lie. An empty set fails too, such
  // as when the bone isn't found.
  const sides = { left: new Set<boolean>(), right: new Set<boolean>() };
  for (const side of ['left', 'right'] as const) {
    const joint = skeleton.bones.findIndex(
      ({ name }) => name === `J_Bip_${side === 'left' ? 'L' : 'R'}_FrontHem`,
    );
    // Skin indices are positions in `skeleton.bones`. With weights that add up to 1, one above 0.6
    // outweighs the vertex's other bones together.
    for (const i of skirt.vertices)
      for (let slot = 0; slot < 4; slot += 1)
        if (skinIndex?.getComponent(i, slot) === joint && (skinWeight?.getComponent(i, slot) ?? 0) > 0.6)
          sides[side].add((position?.getX(i) ?? 0) < 0);
  }
  // The models face -z, so their left side is at negative x.
  expect(sides).toEqual({ left: new Set([true]), right: new Set([false]) });
  person.animate('sit', 0);
  // The skirt rests on the lap.
  expect(Math.abs(bone('J_Bip_L_FrontHem').rotation.x)).toBeGreaterThan(1.2);
});
