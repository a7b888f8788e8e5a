/*
 * Builds the complete model of a girl from joints, solids and painted pieces. The joints come
 * first, then a skull and a set of torso rings that act as measures: hair and face are placed on
 * the skull, while shirt, bib, straps and stripes are laid on the torso. Groups of pieces are
 * attached to joints by name, and character gathers them under one id. Scaling comes last, so the
 * coordinates before it share one unscaled space.
 */
import { type Character, character, getJoint, scaleToHeight } from '../../body/character.ts';
import { arms, legs } from '../../clothes/limbs.ts';
import { shoes } from '../../clothes/shoes.ts';
import { addHem, button } from '../../clothes/tops.ts';
import { face } from '../../head/face.ts';
import { addCombLines, hairCap, hairMesh, lock, puff } from '../../head/hair.ts';
import { headWithNeck, skinTone, skull } from '../../head/skull.ts';
import { blade } from '../../shapes/blade.ts';
import { overlay } from '../../shapes/cut.ts';
import { egg } from '../../shapes/eggs.ts';
import { barrel, hoop, loft, seam, stripe } from '../../shapes/lathe.ts';
import { attachTo, both, fiveAround, onBothSides, paint } from '../../shapes/pieces.ts';
import { blend, slab } from '../../shapes/solids.ts';
import { shortBones, shortTorso } from './cuteBody.ts';

const { sin, cos } = Math;

/** Always the first to laugh: two great puffs of curls, a marigold pinafore, teal ribbons and boots. */
export function juanita(): Character {
  const bones = shortBones();
  // The bunches get a joint of their own at the head's position, so they can move apart from the
  // skull. The key must match the name given to attachTo below.
  const joints = { ...bones, tiedHair: getJoint(bones, 'head') };
  const skin = skinTone('#a86c49');
  const hair = paint('Hair', '#43242e');
  const dress = paint('Dress', '#f2b63c');
  const tee = paint('Shirt', '#fff1e0');
  const coral = paint('Stripes', '#ef6f5c');
  const ribbon = paint('Ribbons', '#2f9c94');
  const sole = paint('Sole', '#fff1e0');
  const head = skull(1.0, 0.315);
  const torso = shortTorso(0.3, 0.16);

  const curtains = onBothSides(
    [
      [0.06, 1.2, 1, 0.14],
      [0.42, 0.86, 1.05, 0.2],
      [0.85, 0.52, 1.06, 0.17],
      [1.2, 0.2, 1.03, 0.05],
    ],
    points => lock(head, ...points),
  );
  const cap = addCombLines(head, hairCap(head, { front: 0.5, nape: -0.7 }), { n: 17 });
  // Here s is the side, 1 or -1, and the sign of x picks the direction. On side 1, x 0.06 runs
  // through 0.335, 0.395 and 0.449, away from the head, while x -0.05 runs back to 0.24.
  const loop = (s: number, x: number, y: number, end: number) =>
    blade(
      ribbon,
      [
        [s * 0.335, 1.115, 0.06],
        [s * (0.335 + x), y, 0.1],
        [s * (0.335 + x * 1.9), end, 0.09],
      ],
      0.05,
      { thick: 0.3, fat: 0.6 },
    );
  const bunches = both(s => [
    puff(hair, [s * 0.43, 0.99, -0.04], 0.165),
    loop(s, 0.06, 1.14, 1.1),
    loop(s, -0.05, 1.17, 1.16),
    egg(ribbon, [s * 0.335, 1.115, 0.075], [0.025]),
  ]);

  const bib = overlay(dress, barrel(torso), slab(0, 0.475, 0.15, 0.15, 0.14, 0.3, 0.03), 0.009);
  // Both seams of a strap end at x 0.075, y 0.655, where they meet on the shoulder. Move the two
  // ends together, or the strap splits there.
  const straps = both(s => [
    seam(dress, torso, [
      [s * 0.058, 0.53, 0.015],
      [s * 0.07, 0.6, 0.015],
      [s * 0.075, 0.655, 0.013],
    ]),
    seam(
      dress,
      torso,
      [
        [s * 0.06, 0.42, 0.015],
        [s * 0.07, 0.55, 0.015],
        [s * 0.075, 0.655, 0.013],
      ],
      -1,
    ),
    button(coral, torso, [s * 0.058, 0.52], [0.012, 0.007], 0.012),
  ]);
  // Rows are height, half width and half depth, from the hem up. The waist hoop at 0.418 sits just
  // outside the rings around it, so it has to change with them.
  const skirt = addHem([
    [0.17, 0.2, 0.18],
    [0.19, 0.21, 0.19],
    [0.33, 0.18, 0.16],
    [0.41, 0.166, 0.143],
    [0.43, 0.15, 0.13],
  ]);
  const flower = [
    fiveAround(angle => {
      // Sine goes to x and cosine to y, so angle 0 puts a petal straight above the centre, at y
      // 0.312. The depth 0.162 is a plain number, not measured from the skirt, and must follow any
      // change to its rings.
      const [x, y] = [0.07 + sin(angle) * 0.022, 0.29 + cos(angle) * 0.022];
      return egg(coral, [x, y, 0.162], [0.016, 0.016, 0.008], [], 12);
    }),
    egg(sole, [0.07, 0.29, 0.167], [0.012, 0.012, 0.008], [], 12),
  ];

  return scaleToHeight(
    1.35,
    character(
      'juanita',
      joints,
      attachTo(
        'head',
        headWithNeck(head, skin),
        hairMesh(hair, head, blend(0.012, cap, ...curtains)),
        face(head, { skin, brow: hair, lash: hair, mouth: 'open' }),
      ),
      attachTo('tiedHair', bunches),
      attachTo(
        'chest',
        loft(tee, torso),
        [0.46, 0.51, 0.56, 0.61].map(y => stripe(coral, torso, y, y + 0.022)),
        hoop(tee, 0.675, 0.088, 0.084, 0.024),
        [bib, straps],
      ),
      arms(joints, tee, [0.055, 0.053, 0.05], skin, { hand: 0.045, cuff: coral }),
      attachTo(
        'hips',
        loft(dress, skirt, { folds: [9, 0.03, 0.7], sides: 54, steps: 3 }),
        hoop(dress, 0.418, 0.162, 0.14, 0.011, { tall: 1.4, sides: 28 }),
        flower,
      ),
      legs(joints, skin, [0.064, 0.06, 0.056], { hem: 0.07 }),
      shoes(joints, ribbon, sole, { w: 0.075, l: 0.2, thick: 0.03, shaft: 0.1 }),
    ),
  );
}
