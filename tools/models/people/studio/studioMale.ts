import { type Character, character } from '../../body/character.ts';
import { wrap } from '../../clothes/neckwear.ts';
import { shoes } from '../../clothes/shoes.ts';
import { face } from '../../head/face.ts';
import { hairCap, hairMesh, lock } from '../../head/hair.ts';
import { ears, skinTone } from '../../head/skull.ts';
import { clay } from '../../shapes/clay.ts';
import { cord } from '../../shapes/cord.ts';
import { addEdges, mirrorPiece, trimTo } from '../../shapes/cut.ts';
import { barrel } from '../../shapes/lathe.ts';
import { attachTo, both, type Paint, type Piece, paint } from '../../shapes/pieces.ts';
import { above, ball, band, behind, blend, intersect, type Row, rope, solid } from '../../shapes/solids.ts';
import {
  ARM_HEIGHT,
  bareBody,
  FACE_LAYOUT,
  HIP_HEIGHTS,
  studioFace,
  studioHead,
  studioJoints,
} from './studioBody.ts';

/** One open sheet from the waist to the collar and to both wrists, with a hood on top. */
function hoodie(color: Paint): Piece[] {
  const trunk: readonly Row[] = [
    [0.9, 0.15, 0.125],
    [1.0, 0.152, 0.126],
    [1.12, 0.14, 0.115],
    [1.24, 0.135, 0.108],
    [1.325, 0.112, 0.09],
    [1.365, 0.084, 0.076],
    [1.39, 0.066, 0.063],
    [1.43, 0.056, 0.056],
  ];
  const sleeves = both(s =>
    rope([
      [s * 0.09, 1.325, 0, 0.058],
      [s * 0.345, ARM_HEIGHT, 0, 0.05],
      [s * 0.6, ARM_HEIGHT, 0, 0.045],
    ]),
  );
  const filled = clay(color, blend(0.05, barrel(trunk), ...sleeves), 0.0098);
  const open = intersect(
    0.0001,
    band(0.95, 1.387),
    solid([-9, -9, -9, 9, 9, 9], x => Math.abs(x) - 0.53),
  );
  const rolled = wrap(
    [
      [0.08, 1.41, 0.035, 0.03],
      [0.095, 1.425, -0.04, 0.038],
    ],
    { nape: [0, 1.42, -0.105, 0.048], chin: [0, 1.392, 0.076, 0.026] },
  );
  const strings = both(s =>
    cord(
      { ...color, shade: 0.55 },
      [
        [s * 0.028, 1.38, 0.093, 0.005],
        [s * 0.032, 1.31, 0.109, 0.005],
        [s * 0.03, 1.25, 0.118, 0.008],
      ],
      { sides: 8 },
    ),
  );
  return [
    ...attachTo('body', trimTo(filled, open)),
    ...attachTo('stiff chest', clay(color, rolled, 0.012)),
    ...attachTo('hoodString', strings),
  ];
}

/** Trousers in one piece, with edges where the client cuts them to make shorts or to fit boots. */
function trousers(color: Paint): Piece[] {
  const hips = barrel([
    [0.93, 0.12, 0.09],
    [0.98, 0.138, 0.108],
    [1.02, 0.136, 0.106],
    [1.06, 0.13, 0.1],
  ]);
  // Builds one half and mirrors it, because legs this close together would merge.
  const leg = rope([
    [0.074, 0.96, 0, 0.07],
    [0.077, 0.525, 0, 0.067],
    [0.08, 0.05, 0, 0.068],
  ]);
  // The thighs are as deep as the hips, and only slowly get slimmer below. A sharp edge would cast a black shadow.
  const thigh = ball(0.07, 0.86, 0, 0.074, 0.17, 0.098);
  const seat = ball(0, 0.93, 0, 0.09, 0.105, 0.1);
  const whole = clay(color, blend(0.03, hips, seat, leg, thigh), 0.0112);
  const half = trimTo(trimTo(whole, band(0.115, 1.04)), behind([-1, 0, 0], [0, 0, 0]));
  const halfWithEdges = addEdges(addEdges(half, above(0.625)), above(0.365));
  return attachTo('body', halfWithEdges, mirrorPiece(halfWithEdges));
}

/** A fringe and a hoodie. */
export function studioMale(): Character {
  const joints = studioJoints(HIP_HEIGHTS.male);
  const head = studioHead(joints);
  const skin = skinTone('#e9b48f', 'Body_SKIN');
  const shoe = paint('Shoes', '#fff4e2');
  const fringe = [
    [-0.95, 0.3],
    [-0.58, 0.1],
    [-0.2, 0.2],
    [0.2, 0.06],
    [0.6, 0.18],
    [0.98, 0.3],
  ].map(([a = 0, end = 0]) =>
    lock(
      head,
      [a * 0.3 + 0.3, 1.35, 1.06, 0.24],
      [a * 0.85, 0.86, 1.12, 0.27],
      [a, 0.5, 1.12, 0.2],
      [a + 0.14, end, 1.07, 0.03],
    ),
  );
  const crown = Array.from({ length: 9 }, (_, i) => {
    // These locks start behind the ears. The client sweeps hair in front of the ears aside with the fringe, and it
    // would stick out from the head.
    const a = Math.PI * (0.53 + (i * 0.94) / 8);
    const end = -0.42 - (i % 2) * 0.1;
    return lock(
      head,
      [a, 1.5, 1.07, 0.24],
      [a, 1.05, 1.09, 0.26],
      [a, 0.55, 1.1, 0.28],
      [a + 0.05, 0.02, 1.09, 0.22],
      [a + 0.1, end, 1.03, 0.03],
    );
  });
  return character(
    'studio-male',
    joints,
    bareBody(joints, skin),
    attachTo(
      'head',
      studioFace(head, skin),
      ears(head, skin),
      hairMesh(
        paint('HAIR', '#5a3a34'),
        head,
        blend(0.006, hairCap(head, { front: 0.78, nape: -0.7, thick: 0.1 }), ...fringe, ...crown),
        0.0085,
      ),
      face(head, {
        ...FACE_LAYOUT,
        skin,
        brow: paint('Brows', '#4a2f2a'),
        iris: paint('EyeIris', '#568ab8', { roughness: 0.25 }),
        eye: 1.3,
      }),
    ),
    hoodie(paint('Tops', '#7fb2d8')),
    trousers(paint('Bottoms', '#4a4f86')),
    shoes(joints, shoe, { ...shoe, shade: 0.6 }, { w: 0.074, l: 0.25, thick: 0.042, shaft: 0.135, r: 0.055 }),
  );
}
