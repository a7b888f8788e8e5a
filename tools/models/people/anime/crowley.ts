/*
 * Makes a bird-like character by combining the usual clothes with a head, beak, tail and feet
 * modelled here. Solids are prepared first, because several are used twice: the head solid carries
 * the crest, the pale cheeks and the face, and the torso rings carry the coat, waistcoat, shirt,
 * buttons and pockets. Pieces are then attached to the bone they should follow, and the whole is
 * scaled last. The trinkets use plain coordinates, so they don't follow a change to the torso.
 */
import { type Character, character, eachSide, getJoint, scaleToHeight } from '../../body/character.ts';
import { arms, trousers } from '../../clothes/limbs.ts';
import { bowTie } from '../../clothes/neckwear.ts';
import { button, collar, jacketFront, shrinkRings } from '../../clothes/tops.ts';
import { face } from '../../head/face.ts';
import { skull } from '../../head/skull.ts';
import { blade } from '../../shapes/blade.ts';
import { clay } from '../../shapes/clay.ts';
import { cord } from '../../shapes/cord.ts';
import { overlay } from '../../shapes/cut.ts';
import { egg } from '../../shapes/eggs.ts';
import { barrel, loft } from '../../shapes/lathe.ts';
import { attachTo, both, paint } from '../../shapes/pieces.ts';
import { above, ball, blend, grow, intersect, rope, slab, twin } from '../../shapes/solids.ts';
import { tallBones, tallTorso } from './animeBody.ts';

const { sin, cos } = Math;

/** A wealthy crow: a tailcoat with a real tail, and pockets full of shiny finds. */
export function crowley(): Character {
  // The hip height 0.6 is repeated in the trouser seat and at the lower end of the jacket front.
  // Change these together.
  const joints = tallBones({
    hip: 0.6,
    hipX: 0.08,
    ankle: 0.06,
    neck: 1.1,
    head: 1.14,
    shoulder: 1.0,
    shoulderX: 0.13,
    arm: [0.17, 0.16],
  });
  const plume = paint('Plumage', '#5360b4');
  const sheen = paint('Sheen', '#3f9c9c');
  const pale = paint('Cheeks', '#bcc5f6');
  const horn = paint('Beak', '#3d4064', { roughness: 0.4 });
  const tails = paint('Tailcoat', '#8a4f8f');
  const vest = paint('Waistcoat', '#f2b84a');
  const shirt = paint('Shirt', '#fff4e4');
  const gold = paint('Treasures', '#ffd35c', { roughness: 0.25 });
  const silver = paint('Silver', '#e4e0f2', { roughness: 0.25 });
  const pants = paint('Trousers', '#4b4a8a');
  const claw = paint('Feet', '#ffb347');
  // This gives rings at 0.56, 0.59, 0.7, 0.93, 1.04 and 1.11, the widest being 0.185 at 0.59. The
  // heights keep rising as long as the top is more than 0.32 above the hem.
  const torso = tallTorso(0.56, 1.11, 0.185);

  const head = {
    ...skull(1.33, 0.215),
    solid: blend(
      0.08,
      ball(0, 1.355, -0.005, 0.222, 0.215, 0.215),
      ball(0, 1.25, 0.035, 0.185, 0.145, 0.175),
    ),
  };
  // Each row is a root position, a length and a lift. The feather starts a little below and in
  // front of the root, inside the head, then sweeps back and thins out. The first row goes from
  // (0.02, 1.52, 0.08) to a tip near (0.032, 1.618, -0.08).
  const crest = [
    [0.02, 1.55, 0.05, 0.13, 0.03],
    [-0.07, 1.54, 0.0, 0.14, 0.035],
    [0.08, 1.53, -0.03, 0.15, 0.03],
    [0, 1.5, -0.13, 0.16, 0.03],
    [-0.05, 1.42, -0.19, 0.13, 0.0],
    [0.05, 1.36, -0.2, 0.12, -0.02],
  ].map(([x = 0, y = 0, z = 0, l = 0, up = 0]) =>
    rope([
      [x, y - 0.03, z + 0.03, 0.05],
      [x * 1.3, y + up + l * 0.12, z - l * 0.5, 0.04],
      [x * 1.6, y + up * 1.6 + l * 0.15, z - l, 0.007],
    ]),
  );
  const cheeks = blend(
    0.03,
    twin(ball(0.078, 1.262, 0.2, 0.082, 0.098, 0.14)),
    ball(0, 1.21, 0.2, 0.07, 0.05, 0.14),
  );
  // Both halves start at z = 0.17, inside the head, whose lower ball reaches 0.035 + 0.175 = 0.21.
  // The upper half ends at 0.355 and the lower at 0.3, so the beak overhangs.
  const beak = blend(
    0.006,
    rope([
      [0, 1.225, 0.17, 0.056],
      [0, 1.215, 0.27, 0.036],
      [0, 1.185, 0.355, 0.008],
    ]),
    rope([
      [0, 1.195, 0.17, 0.04],
      [0, 1.185, 0.25, 0.022],
      [0, 1.175, 0.3, 0.006],
    ]),
  );
  // The features sit on a head grown by 0.003, the same amount as the cheek overlay, so that the
  // pale layer doesn't swallow them.
  const features = face(head, {
    nose: 0,
    mouth: 'none',
    x: 0.31,
    y: -0.33,
    eye: 1.1,
    blush: '#ff8fb0',
    brow: plume,
    lift: 0.24,
    on: grow(0.003, head.solid),
  });

  const tie = [
    [0, 1.075, 0.105],
    [0.045, 1.08, 0.12],
    [0.08, 1.07, 0.1],
  ];
  // The chain starts at 0.82, the height of the middle button, sags to 0.775 and rises towards the
  // watch above the pocket at x = 0.125. The spoon belongs to the opposite pocket.
  const watch = [
    cord(
      gold,
      [
        [0.03, 0.82, 0.157, 0.005],
        [0.07, 0.775, 0.157, 0.005],
        [0.11, 0.8, 0.14, 0.005],
      ],
      { sides: 8 },
    ),
    egg(silver, [0.125, 0.83, 0.128], [0.02, 0.02, 0.014]),
  ];
  const spoon = [
    cord(silver, [
      [-0.12, 0.8, 0.125, 0.007],
      [-0.125, 0.9, 0.125, 0.007],
    ]),
    egg(silver, [-0.126, 0.92, 0.125], [0.017, 0.024, 0.009]),
  ];
  const pockets = twin(slab(0.125, 0.78, 0.12, 0.085, 0.07, 0.14, 0.015));
  // Three feathers on each side. The innermost, where `i` is 0, has the sheen colour and hangs
  // lowest: the tips are at 0.3, 0.34 and 0.38. They are attached to the hips, while the coat
  // follows the chest.
  const tailFeathers = both(s =>
    [0, 1, 2].map(i =>
      blade(
        i ? tails : sheen,
        [
          [s * (0.03 + i * 0.035), 0.72, -0.13],
          [s * (0.05 + i * 0.05), 0.5, -0.2 + i * 0.02],
          [s * (0.06 + i * 0.055), 0.3 + i * 0.04, -0.25 + i * 0.03],
        ],
        0.055,
        { face: [0, 0, -1], thick: 0.18, fat: 0.6 },
      ),
    ),
  );

  // Only x comes from the foot joint. Heights and depths are fixed from the ground up, so a
  // different ankle height needs new numbers here.
  const feet = eachSide((n, s) => {
    const [x] = getJoint(joints, `${n}Foot`);
    // The shin starts at 0.22, above the trouser hem at 0.19, so no gap shows.
    const shin = cord(claw, [
      [x, 0.22, 0, 0.026],
      [x, 0.04, 0, 0.026],
    ]);
    // The angles are in radians, and `s * 0.1` turns the toes outwards. For `s` = 1 the tips are
    // about -0.051, 0.013 and 0.073 from the joint in x.
    const toes = [-0.5, 0, 0.5].map(a =>
      rope([
        [x, 0.03, -0.01, 0.034],
        [x + sin(a + s * 0.1) * 0.13, 0.022, cos(a) * 0.14, 0.026],
      ]),
    );
    const spur = rope([
      [x, 0.03, 0, 0.03],
      [x, 0.022, -0.075, 0.02],
    ]);
    // The toes dip to 0.03 - 0.034 = -0.004, so cutting at 0 gives a flat sole on the ground.
    return attachTo(
      `${n}Foot`,
      shin,
      clay(claw, intersect(0.008, blend(0.02, ...toes, spur), above(0)), 0.011),
    );
  });

  return scaleToHeight(
    1.6,
    character(
      'crowley',
      joints,
      attachTo(
        'head',
        clay(plume, blend(0.012, head.solid, ...crest), 0.016),
        overlay(pale, head.solid, cheeks, 0.003),
        clay(horn, beak, 0.008),
        features,
      ),
      attachTo(
        'chest',
        loft(tails, torso),
        jacketFront(vest, tails, torso, { from: 0.6, to: 1.1, wide: 0.05, neck: 0.085, edge: 0.012 }),
        overlay(shirt, barrel(shrinkRings(torso, -0.004)), ball(0, 1.06, 0.12, 0.05, 0.07, 0.09), 0.003),
        bowTie(vest, tie, 0.03),
        collar(tails, 1.1, 0.12, 0.034, 0.1),
        [0.9, 0.82, 0.74].map(y => button(gold, torso, [0, y], [0.012], 0.003)),
        [watch, spoon],
        overlay(tails, barrel(shrinkRings(torso, -0.01)), pockets, 0.01, 0.01),
      ),
      attachTo('hips', tailFeathers),
      arms(joints, tails, [0.06, 0.06, 0.064], plume, { cuff: sheen }),
      trousers(joints, pants, {
        seat: [0.6, 0.15, 0.1, 0.12],
        legs: [0.08, 0.07, 0.05],
        hem: 0.19,
        cuff: sheen,
      }),
      feet,
    ),
  );
}
