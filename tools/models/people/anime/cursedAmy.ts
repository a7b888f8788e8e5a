/*
 * Creates a character with hair that rises in twisted strands through a ribbon and ends in a
 * second colour. The strands, the cap and the side locks are blended into one solid, which serves
 * both as the hair mesh and as the base for the coloured tips, so the two surfaces match. The bow
 * is placed by hand around the narrowest part of the strands. The dress, its buttons and its
 * stripe share the torso rings, and the stockings get separate hoops on the leg bones.
 */
import { type Character, character, eachSide, scaleToHeight } from '../../body/character.ts';
import { arms, legs } from '../../clothes/limbs.ts';
import { leafCollar } from '../../clothes/neckwear.ts';
import { shoes } from '../../clothes/shoes.ts';
import { addHem, button } from '../../clothes/tops.ts';
import { face } from '../../head/face.ts';
import { addCombLines, hairCap, hairMesh, lock } from '../../head/hair.ts';
import { ears, headWithNeck, skinTone, skull } from '../../head/skull.ts';
import { blade } from '../../shapes/blade.ts';
import { overlay } from '../../shapes/cut.ts';
import { egg } from '../../shapes/eggs.ts';
import { hoop, loft, stripe } from '../../shapes/lathe.ts';
import { attachTo, onBothSides, paint } from '../../shapes/pieces.ts';
import { blend, rope, solid } from '../../shapes/solids.ts';
import { tallBones } from './animeBody.ts';

const { max, sin, cos, PI } = Math;

/** The curse is that her hair falls upwards. She is used to it. */
export function cursedAmy(): Character {
  const joints = tallBones({
    hip: 0.46,
    hipX: 0.07,
    ankle: 0.06,
    neck: 0.99,
    head: 1.01,
    shoulder: 0.93,
    shoulderX: 0.105,
    arm: [0.14, 0.13],
  });
  const skin = skinTone('#ead8ea');
  const hair = paint('Hair', '#6a45a0');
  const tip = paint('HairTips', '#ff6fa8');
  const dress = paint('Dress', '#4a3f70');
  const bone = paint('Collar', '#fff4e4');
  const sock = paint('Stockings', '#fff4e4');
  const stripes = paint('StockingStripes', '#8a5fc0');
  const shoe = paint('Shoe', '#3a3058');
  const ribbon = paint('Ribbon', '#ff6fa8');
  const head = skull(1.215, 0.21);
  // The hem at 0.35 is below the hip joint at 0.46, so the skirt covers the tops of the legs.
  const torso = addHem([
    [0.35, 0.2, 0.18],
    [0.375, 0.215, 0.19],
    [0.5, 0.175, 0.15],
    [0.66, 0.125, 0.11],
    [0.84, 0.112, 0.098],
    [0.94, 0.09, 0.085],
    [1.0, 0.06, 0.06],
  ]);

  // Ten strands stand 36 degrees apart. The remainder of `i` by 3 picks the height and the spread,
  // so neighbours differ.
  const flames = Array.from({ length: 10 }, (_, i) => {
    const around = (i / 10) * 2 * PI;
    const high = (i % 3) * 0.05;
    const far = [0.07, 0.11, 0.085][i % 3] ?? 0;
    // Turns a distance from the middle, a height and an extra twist into a rope point. Above 1.5
    // the strand also leans towards positive x: at 1.62 by 0.12 * 0.22, about 0.026.
    const at = (out: number, y: number, turn: number, r: number) => [
      sin(around + turn) * out + max(0, y - 1.5) * 0.22,
      y,
      cos(around + turn) * out * 0.9 - 0.01,
      r,
    ];
    // The twist grows from 0 to 1.05 radians on the way up, which makes the spiral. The strands
    // draw in to 0.075 around the ribbon's height of 1.475, then spread again. Their outer edge
    // there is about 0.12, inside the ribbon's 0.112 + 0.017 = 0.129.
    return rope([
      at(0.17, 1.26, 0, 0.05),
      at(0.155, 1.36, 0.2, 0.058),
      at(0.075, 1.47, 0.45, 0.045),
      at(0.075, 1.54, 0.6, 0.044),
      at(far, 1.6 + high * 0.3, 0.8, 0.03),
      at(far + 0.03, 1.62 + high * 0.72, 1.05, 0.007),
    ]);
  });
  const curtains = onBothSides(
    [
      [0.1, 1.15, 1, 0.15],
      [0.36, 0.78, 1.08, 0.19],
      [0.62, 0.5, 1.1, 0.15],
      [0.95, 0.3, 1.14, 0.03],
    ],
    points => lock(head, ...points),
  );
  const cap = addCombLines(head, hairCap(head, { front: 0.48, nape: -0.55 }), { n: 13 });
  const locks = blend(0.012, ...flames, cap, ...curtains);
  // The value is negative above the wavy edge, which marks the part to colour. The edge has five
  // waves between 1.577 and 1.613. The box starts at 1.55, below the lowest wave, so it doesn't
  // cut the pattern off.
  const tips = solid([-9, 1.55, -9, 9, 9, 9], (x, y, z) => 1.595 + sin(Math.atan2(x, z) * 5) * 0.018 - y);

  const loops = [-1, 1].map(s =>
    blade(
      ribbon,
      [
        [0, 1.475, 0.115],
        [s * 0.07, 1.525, 0.15],
        [s * 0.133, 1.49, 0.13],
      ],
      0.036,
      { thick: 0.25, fat: 0.6 },
    ),
  );
  const ends = [
    [-0.03, 0.17],
    [0.045, 0.16],
  ].map(([x = 0, y = 0]) =>
    blade(
      ribbon,
      [
        [0, 1.48, 0.12],
        [x, 1.48 + y * 0.5, 0.14],
        [x * 2.2, 1.48 + y, 0.13],
      ],
      0.02,
      { thick: 0.25, fat: 0.6 },
    ),
  );
  // The hoop, loops, ends and knot all sit near 1.475. If the strands narrow at another height,
  // move all of them.
  const bow = [
    hoop(ribbon, 1.475, 0.112, 0.105, 0.017, { tall: 1.3 }),
    [loops, ends],
    egg(ribbon, [0, 1.478, 0.128], [0.018]),
  ];

  const leaves = [
    [0.008, 0.975, 0.085],
    [0.06, 0.955, 0.095],
    [0.115, 0.965, 0.04],
  ];
  // The stripes sit on the leg at fixed heights, and x shrinks slightly on the way up: 0.0765 at
  // 0.12, 0.0734 at 0.31. It isn't read from the joints, so a new `hipX` needs new numbers.
  const stockingStripes = eachSide((n, s) =>
    [0.12, 0.175, 0.23, 0.31].map(y => {
      // Of these heights, just 0.31 is above the limit and goes on the upper leg. Each stripe must
      // follow the bone it surrounds, or it would slide off when the knee bends.
      const [part, wide] = y > 0.28 ? ['UpperLeg', 0.055] : ['LowerLeg', 0.052];
      const options = { x: s * (0.0784 - y * 0.016), tall: 2.4, sides: 24 };
      return attachTo(n + part, hoop(stripes, y, wide, wide, 0.006, options));
    }),
  );

  // Before scaling, the highest strands end at 1.62 + 0.1 * 0.72 + 0.007, about 1.7.
  return scaleToHeight(
    1.7,
    character(
      'cursed-amy',
      joints,
      attachTo(
        'head',
        headWithNeck(head, skin),
        ears(head, skin),
        hairMesh(hair, head, locks, 0.012),
        overlay(tip, locks, tips, 0.002, 0.009),
        bow,
        face(head, { skin, brow: hair, eye: 1.12, mouth: 'flat', lids: skin, lift: 0.3, blush: '#b06fd0' }),
      ),
      attachTo(
        'chest',
        loft(dress, torso, { folds: [10, 0.04, 0.45] }),
        leafCollar(bone, leaves, 0.042),
        [0.88, 0.81].map(y => button(ribbon, torso, [0, y], [0.012, 0.007])),
        stripe(ribbon, torso, 0.405, 0.418),
      ),
      arms(joints, dress, [0.05, 0.052, 0.06], skin, { hand: 0.042, cuff: bone }),
      legs(joints, sock, [0.06, 0.056, 0.05], { hem: 0.07 }),
      stockingStripes,
      shoes(joints, shoe, shoe, { w: 0.068, l: 0.2, thick: 0.03, shaft: 0.09 }),
    ),
  );
}
