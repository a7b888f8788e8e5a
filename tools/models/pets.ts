import { type Figure, figure, type Joints, sized } from './body.ts';
import { face, INK, pointed, skull } from './head.ts';
import { both, clay, coat, cord, egg, hoop, type Paint, type Pieces, paint, tag } from './pieces.ts';
import type { Family } from './shares.ts';
import {
  above,
  ball,
  band,
  common,
  flat,
  grow,
  melt,
  type Row,
  rope,
  type Solid,
  slab,
  twin,
} from './solids.ts';

/** A leg of round pieces from joint to joint, ending in a paw. */
type Leg = {
  /** The bones of the left leg and of the right one, from the body down. */
  readonly bones: readonly [left: readonly string[], right: readonly string[]];
  /** Where the left one's bones begin, and where the last one ends. */
  readonly points: readonly Row[];
  readonly radii: Row;
};
/** How a pet stands on its legs: what its clips move. */
export type Pet = {
  readonly figure: Figure;
  readonly family: Family;
  readonly legs: { readonly front: Leg; readonly back: Leg };
};

const right = (bones: readonly string[]) => bones.map(bone => bone.replace(/L(?=\d|$)/, 'R'));
const mirrored = (bones: readonly string[]): Leg['bones'] => [bones, right(bones)];
const sidesOf = <T>({ bones }: Leg, make: (bones: readonly string[], side: 1 | -1) => T): T[] => [
  make(bones[0], 1),
  make(bones[1], -1),
];
const legJoints = (...legs: readonly Leg[]): Joints =>
  Object.fromEntries(
    legs.flatMap(leg =>
      sidesOf(leg, (bones, s) =>
        bones.map((bone, i) => {
          const [x = 0, y = 0, z = 0] = leg.points[i] ?? [];
          return [bone, [s * x, y, z]] as const;
        }),
      ).flat(),
    ),
  );
/** Both legs of a pair; the last colour goes on down to the paw. */
const legPieces = (leg: Leg, ...colors: readonly [Paint, ...Paint[]]): Pieces => {
  const colorOf = (i: number) => colors[i] ?? colors.at(-1) ?? colors[0];
  return sidesOf(leg, (bones, s) =>
    bones.map((bone, i) => {
      const end = (k: number, size = 1) => {
        const [x = 0, y = 0, z = 0] = leg.points[k] ?? [];
        return [s * x, y, z, (leg.radii[k] ?? 0) * size];
      };
      // Where two colours share a joint, the lower one hides in the upper one when the leg folds.
      const isNew = i > 0 && colorOf(i) !== colorOf(i - 1);
      return tag(bone, cord(colorOf(i), [end(i, isNew ? 0.92 : 1), end(i + 1)], { sides: 24, tuck: true }));
    }),
  );
};
type Paw = {
  readonly x: number;
  readonly z: number;
  readonly wide: number;
  readonly long?: number;
};
const paws = (leg: Leg, color: Paint, { x, z, wide, long = 1.35 }: Paw): Pieces =>
  sidesOf(leg, (bones, s) =>
    tag(
      bones.at(-1) ?? '',
      clay(
        color,
        common(wide * 0.1, ball(s * x, wide * 0.62, z, wide, wide * 0.8, wide * long), above(0)),
        wide / 4,
      ),
    ),
  );
/** Each leg's bones hang one from the other, the first from the body. */
const legFamily = (body: string, ...legs: readonly Leg[]): Family =>
  Object.fromEntries(
    legs.flatMap(({ bones }) =>
      bones.flatMap(chain => chain.map((bone, i) => [bone, chain[i - 1] ?? body] as const)),
    ),
  );

/** A lilac-grey tabby, tail up: it is pleased to see you. The client paints its face, at places that fit this head. */
function cat(): Pet {
  const front: Leg = {
    bones: [
      ['Bone014', 'Bone015', 'Bone016'],
      ['Bone017', 'Bone018', 'Bone019'],
    ],
    points: [
      [0.03, 0.1, 0.055],
      [0.031, 0.06, 0.05],
      [0.031, 0.03, 0.054],
      [0.031, 0.02, 0.056],
    ],
    radii: [0.022, 0.018, 0.0165, 0.0165],
  };
  const back: Leg = {
    bones: [
      ['Bone008', 'Bone009', 'Bone010'],
      ['Bone011', 'Bone012', 'Bone013'],
    ],
    points: [
      [0.032, 0.1, -0.075],
      [0.035, 0.062, -0.06],
      [0.034, 0.032, -0.083],
      [0.034, 0.02, -0.078],
    ],
    radii: [0.03, 0.021, 0.0165, 0.0165],
  };
  const tailBones = ['Bone004', 'Bone005', 'Bone006', 'Bone007'];
  const joints: Joints = {
    Bone: [0, 0.12, -0.05],
    Bone003: [0, 0.165, 0.09],
    Bone004: [0, 0.135, -0.105],
    Bone005: [0, 0.16, -0.148],
    Bone006: [0, 0.205, -0.158],
    Bone007: [0, 0.25, -0.148],
    ...legJoints(front, back),
  };
  const grey = paint('Grey', '#9a95b8');
  const dark = { ...grey, shade: 0.5 };
  const white = paint('White', '#fff4ea');
  const head = melt(
    0.016,
    ball(0, 0.185, 0.124, 0.04),
    ball(0, 0.19, 0.1, 0.056, 0.047, 0.046),
    twin(ball(0.03, 0.172, 0.112, 0.027, 0.02, 0.026)),
    ball(0, 0.1695, 0.157, 0.0215, 0.0125, 0.0178),
    ball(0, 0.176, 0.163, 0.0075, 0.007, 0.0122),
  );
  const body = melt(
    0.03,
    ball(0, 0.115, 0.04, 0.05, 0.052, 0.055),
    ball(0, 0.112, -0.055, 0.054, 0.052, 0.062),
    rope([
      [0, 0.13, 0.05, 0.036],
      [0, 0.165, 0.085, 0.03],
    ]),
  );
  const tail = rope(
    [
      [0, 0.13, -0.095, 0.014],
      [0, 0.155, -0.145, 0.0145],
      [0, 0.205, -0.1645, 0.0142],
      [0, 0.25, -0.152, 0.014],
      [0, 0.2765, -0.128, 0.0135],
    ],
    6,
  );
  const snout = melt(0.01, ball(0, 0.165, 0.16, 0.026, 0.017, 0.03), ball(0, 0.15, 0.13, 0.03, 0.014, 0.04));
  return {
    legs: { front, back },
    family: {
      Bone: null,
      Bone003: 'Bone',
      ...Object.fromEntries(tailBones.map((bone, i) => [bone, tailBones[i - 1] ?? 'Bone'])),
      ...legFamily('Bone', front, back),
    },
    figure: figure(
      'cat',
      joints,
      tag(
        'Bone003',
        clay(grey, head, 0.0045),
        pointed(grey, paint('Ears', '#f0a3b0'), {
          at: [0.032, 0.224, 0.098],
          long: 0.045,
          wide: 0.022,
          lean: 0.22,
        }),
        coat(white, head, snout, 0.0006, 0.003),
        [-1, 0, 1].map(i =>
          coat(
            dark,
            head,
            slab(i * 0.013, 0.229, 0.115, 0.006, 0.03 - Math.abs(i) * 0.008, 0.05, 0.003),
            0.0006,
            0.002,
          ),
        ),
        hoop(paint('Collar', '#ff8552'), 0.155, 0.033, 0.033, 0.0055, { z: 0.08, tilt: 0.55 }),
        egg(paint('Bell', '#f5c24a', { roughness: 0.3 }), [0, 0.134, 0.112], [0.0085]),
      ),
      tag(
        'Bone',
        clay(grey, body, 0.006),
        coat(white, body, ball(0, 0.1, 0.09, 0.034, 0.045, 0.04), 0.0008, 0.004),
        [0, -0.035, -0.07].map(z =>
          coat(dark, body, slab(0, 0.16, z, 0.09, 0.05, 0.012, 0.006), 0.0008, 0.004),
        ),
      ),
      tag(
        tailBones.join('+'),
        clay(grey, tail, 0.005),
        coat(dark, tail, above(0.253), 0.0006, 0.004),
        coat(dark, tail, band(0.215, 0.228), 0.0006, 0.003),
        coat(dark, tail, band(0.18, 0.193), 0.0006, 0.003),
      ),
      legPieces(front, grey),
      legPieces(back, grey),
      paws(front, white, { x: 0.0325, z: 0.062, wide: 0.0185 }),
      paws(back, white, { x: 0.0325, z: -0.072, wide: 0.0185 }),
    ),
  };
}

/** Dog and fox: their legs, and the places where each paw wants to be. */
function hound(joints: Joints, front: Leg['points'], back: Leg['points'], radii: readonly [Row, Row]) {
  const legs = {
    front: { bones: mirrored(['FrontUpperLegL', 'FrontLowerLegL']), points: front, radii: radii[0] },
    back: { bones: mirrored(['BackLegL', 'BackUpperLegL', 'BackLowerLegL']), points: back, radii: radii[1] },
  };
  const goal = (end: 'Front' | 'Back', points: Leg['points'], side: 1 | -1) => {
    const [x = 0, , z = 0] = points.at(-1) ?? [];
    return [`IK${end}Leg${side === 1 ? 'L' : 'R'}`, [side * x, 0.02, z]] as const;
  };
  const goals = both(side => [goal('Front', front, side), goal('Back', back, side)]).flat();
  const family: Family = {
    Back: null,
    Head: 'Back',
    Tail: 'Back',
    ...legFamily('Back', legs.front, legs.back),
    ...Object.fromEntries(goals.map(([bone]) => [bone, null])),
  };
  return {
    legs,
    family,
    joints: { ...joints, ...legJoints(legs.front, legs.back), ...Object.fromEntries(goals) },
  };
}

/** All ears, one eye patch, the tongue always out a little. */
function dog(): Pet {
  const main = paint('Main', '#e0a05a');
  const cream = paint('Cream', '#fff0dc');
  const brown = paint('Ears', '#9a5a34');
  const { legs, family, joints } = hound(
    { Back: [0, 0.17, -0.05], Head: [0, 0.215, 0.09], Tail: [0, 0.19, -0.13] },
    [
      [0.04, 0.14, 0.06],
      [0.042, 0.085, 0.056],
      [0.042, 0.035, 0.064],
    ],
    [
      [0.036, 0.155, -0.085],
      [0.041, 0.12, -0.085],
      [0.043, 0.075, -0.097],
      [0.043, 0.035, -0.095],
    ],
    [
      [0.029, 0.024, 0.0215],
      [0.03, 0.03, 0.0245, 0.0215],
    ],
  );
  const round = skull(0.262, 0.079, { z: 0.115, wide: 1.06 });
  const head = {
    ...round,
    solid: melt(
      0.03,
      round.solid,
      ball(0, 0.236, 0.185, 0.042, 0.033, 0.045),
      twin(ball(0.04, 0.232, 0.14, 0.036, 0.03, 0.04)),
    ),
  };
  const body = melt(
    0.04,
    ball(0, 0.16, 0.05, 0.062, 0.066, 0.066),
    ball(0, 0.155, -0.075, 0.062, 0.06, 0.075),
    rope([
      [0, 0.18, 0.06, 0.045],
      [0, 0.225, 0.09, 0.04],
    ]),
  );
  const tail = rope([
    [0, 0.19, -0.135, 0.019],
    [0, 0.235, -0.168, 0.021],
    [0.005, 0.275, -0.15, 0.018],
    [0.008, 0.285, -0.122, 0.01],
  ]);
  const ear = (s: number) =>
    rope([
      [s * 0.062, 0.32, 0.108, 0.02],
      [s * 0.094, 0.3, 0.112, 0.026],
      [s * 0.105, 0.255, 0.118, 0.03],
      [s * 0.1, 0.215, 0.124, 0.02],
    ]);
  const smile = [
    [-0.018, 0.223, 0.218, 0.0018],
    [0, 0.219, 0.2275, 0.002],
    [0.018, 0.223, 0.218, 0.0018],
  ];
  const pet = figure(
    'dog',
    joints,
    tag(
      'Head',
      clay(main, head.solid, 0.0075),
      coat(
        cream,
        head.solid,
        melt(0.02, ball(0, 0.232, 0.205, 0.046, 0.036, 0.05), ball(0, 0.29, 0.2, 0.014, 0.05, 0.06)),
        0.001,
        0.005,
      ),
      coat(brown, head.solid, ball(0.036, 0.268, 0.18, 0.027, 0.03, 0.03), 0.001, 0.005),
      both(s => clay(brown, ear(s), 0.0065)),
      egg(paint('Nose', INK, { roughness: 0.25 }), [0, 0.254, 0.228], [0.016, 0.0115, 0.011]),
      cord(paint('Mouth', '#7a3a30'), smile, { sides: 8 }),
      egg(paint('Tongue', '#f5848f'), [0.004, 0.213, 0.221], [0.0105, 0.012, 0.005], [0.3]),
      face(head, {
        nose: 0,
        mouth: 'none',
        blush: null,
        x: 0.43,
        y: 0.1,
        eye: 1.25,
        brow: brown,
        lift: 0.27,
        // One eye lies on the patch.
        on: grow(0.001, head.solid),
      }),
    ),
    tag(
      'Back',
      clay(main, body, 0.009),
      coat(cream, body, ball(0, 0.14, 0.11, 0.045, 0.07, 0.05), 0.001, 0.006),
      hoop(paint('Collar', '#3f9c90'), 0.2, 0.048, 0.046, 0.0085, { z: 0.078, tilt: 0.5 }),
      egg(paint('Tag', '#f5c24a', { roughness: 0.3 }), [0, 0.171, 0.13], [0.012, 0.013, 0.005]),
    ),
    tag('Tail', clay(main, tail, 0.0065), coat(cream, tail, ball(0.008, 0.287, -0.122, 0.03), 0.001, 0.005)),
    legPieces(legs.front, main),
    legPieces(legs.back, main),
    both(s =>
      tag(
        s === 1 ? 'BackUpperLegL' : 'BackUpperLegR',
        egg(main, [s * 0.037, 0.137, -0.083], [0.037, 0.05, 0.049], [-0.2]),
      ),
    ),
    paws(legs.front, cream, { x: 0.043, z: 0.07, wide: 0.0265 }),
    paws(legs.back, cream, { x: 0.043, z: -0.09, wide: 0.0265 }),
  );
  return { legs, family, figure: sized(0.35, pet) };
}

/** A small loaf with a scarf. */
function rabbit(): Pet {
  const front: Leg = {
    bones: mirrored(['FrontUpLeg_L', 'FrontLeg_L', 'FrontPaw_L']),
    points: [
      [0.021, 0.06, 0.035],
      [0.021, 0.038, 0.036],
      [0.021, 0.018, 0.042],
      [0.021, 0.012, 0.05],
    ],
    radii: [0.015, 0.0125, 0.0115, 0.0105],
  };
  const back: Leg = {
    bones: mirrored(['BackUpLeg_L', 'BackLeg_L', 'BackLeg_L001', 'BackPaw_L']),
    points: [
      [0.036, 0.058, -0.045],
      [0.042, 0.042, -0.018],
      [0.042, 0.026, -0.05],
      [0.042, 0.013, -0.04],
      [0.042, 0.011, -0.018],
    ],
    radii: [0.029, 0.021, 0.0145, 0.0125, 0.011],
  };
  const fur = paint('Fur', '#d9c0a8');
  const light = paint('White', '#fff6ea');
  const pink = paint('Pink', '#f5a3a8');
  const scarf = paint('Scarf', '#d85f78');
  const round = skull(0.117, 0.046, { z: 0.052, wide: 1.08 });
  const head = {
    ...round,
    solid: melt(0.018, round.solid, twin(ball(0.019, 0.103, 0.075, 0.023, 0.017, 0.02))),
  };
  const body = melt(
    0.03,
    ball(0, 0.062, -0.032, 0.052, 0.052, 0.056),
    ball(0, 0.062, 0.025, 0.038, 0.038, 0.035),
  );
  const ear = (s: number): Solid =>
    flat(
      0.55,
      0.04,
      rope([
        [s * 0.018, 0.148, 0.04, 0.014],
        [s * 0.026, 0.185, 0.034, 0.0175],
        [s * 0.033, 0.222, 0.03, 0.0125],
        [s * 0.035, 0.234, 0.029, 0.006],
      ]),
    );
  const inEar = (s: number) =>
    rope([
      [s * 0.019, 0.16, 0.06, 0.006],
      [s * 0.027, 0.19, 0.056, 0.0095],
      [s * 0.032, 0.218, 0.05, 0.006],
    ]);
  const tufts = [0, 1, 2, 3, 4].map(i =>
    ball(Math.sin(i * 1.257) * 0.011, 0.07 + Math.cos(i * 1.257) * 0.011, -0.1, 0.011),
  );
  const smile = [
    [-0.006, 0.104, 0.0985, 0.0009],
    [-0.003, 0.1015, 0.0995, 0.0009],
    [0, 0.105, 0.1, 0.0009],
    [0.003, 0.1015, 0.0995, 0.0009],
    [0.006, 0.104, 0.0985, 0.0009],
  ];
  const pet = figure(
    'rabbit',
    { Hips: [0, 0.07, -0.03], Head: [0, 0.09, 0.035], ...legJoints(front, back) },
    tag(
      'Head',
      clay(fur, head.solid, 0.0045),
      both(s => [clay(fur, ear(s), 0.0038), coat(pink, ear(s), inEar(s), 0.0006, 0.0025)]),
      coat(
        light,
        head.solid,
        melt(0.01, ball(0, 0.1, 0.1, 0.028, 0.016, 0.03), ball(0, 0.125, 0.1, 0.0065, 0.02, 0.03)),
        0.0006,
        0.003,
      ),
      egg(pink, [0, 0.1115, 0.1005], [0.0048, 0.0036, 0.003]),
      face(head, { nose: 0, x: 0.5, y: 0.04, eye: 1.25, mouth: 'none' }),
      cord(paint('Mouth', '#8a4a44'), smile, { sides: 6 }),
    ),
    tag(
      'Hips',
      clay(fur, body, 0.0055),
      coat(light, body, ball(0, 0.05, 0.05, 0.026, 0.03, 0.03), 0.0006, 0.004),
      clay(light, melt(0.004, ball(0, 0.07, -0.094, 0.02), ...tufts), 0.004),
      hoop(scarf, 0.085, 0.031, 0.03, 0.0085, { z: 0.038, tilt: 0.35 }),
      cord(
        scarf,
        [
          [0.018, 0.076, 0.068, 0.0075],
          [0.026, 0.058, 0.074, 0.0085],
        ],
        { flat: 0.6, blunt: true },
      ),
    ),
    legPieces(front, fur),
    legPieces(back, fur),
    paws(front, light, { x: 0.0215, z: 0.049, wide: 0.0125, long: 1.4 }),
    paws(back, light, { x: 0.042, z: -0.014, wide: 0.0145, long: 2 }),
  );
  return {
    legs: { front, back },
    family: { Hips: null, Head: 'Hips', ...legFamily('Hips', front, back) },
    figure: sized(0.24, pet),
  };
}

/** Neat socks, a ruff, and a tail as long as itself. */
function fox(): Pet {
  const main = paint('Main', '#f08a3e');
  const cream = paint('Cream', '#fff0dc');
  const dark = paint('Socks', '#5a3040');
  const { legs, family, joints } = hound(
    { Back: [0, 0.165, -0.05], Head: [0, 0.19, 0.09], Tail: [0, 0.165, -0.12] },
    [
      [0.032, 0.13, 0.05],
      [0.033, 0.075, 0.046],
      [0.033, 0.03, 0.052],
    ],
    [
      [0.03, 0.155, -0.085],
      [0.034, 0.118, -0.08],
      [0.035, 0.07, -0.097],
      [0.035, 0.03, -0.094],
    ],
    [
      [0.023, 0.0185, 0.0165],
      [0.03, 0.027, 0.0185, 0.0165],
    ],
  );
  const round = skull(0.225, 0.064, { z: 0.115, wide: 1.12, tall: 0.92 });
  const cheek = rope([
    [0.045, 0.207, 0.12, 0.027],
    [0.087, 0.2, 0.105, 0.006],
  ]);
  const muzzle = rope([
    [0, 0.21, 0.16, 0.026],
    [0, 0.204, 0.206, 0.011],
  ]);
  const head = { ...round, solid: melt(0.028, round.solid, twin(cheek), muzzle) };
  const body = melt(
    0.035,
    ball(0, 0.15, 0.045, 0.05, 0.054, 0.055),
    ball(0, 0.148, -0.07, 0.05, 0.05, 0.065),
    rope([
      [0, 0.165, 0.06, 0.037],
      [0, 0.195, 0.09, 0.032],
    ]),
  );
  const ruff = melt(
    0.01,
    ball(0, 0.14, 0.085, 0.036, 0.04, 0.026),
    rope([
      [0, 0.12, 0.1, 0.02],
      [0, 0.098, 0.098, 0.004],
    ]),
    twin(
      rope([
        [0.012, 0.13, 0.1, 0.02],
        [0.024, 0.104, 0.094, 0.004],
      ]),
    ),
  );
  const tail = rope(
    [
      [0, 0.165, -0.125, 0.016],
      [0.02, 0.15, -0.175, 0.03],
      [0.05, 0.155, -0.23, 0.043],
      [0.07, 0.19, -0.27, 0.037],
      [0.075, 0.225, -0.285, 0.006],
    ],
    10,
  );
  const pet = figure(
    'fox',
    joints,
    tag(
      'Head',
      clay(main, head.solid, 0.006),
      pointed(main, dark, { at: [0.038, 0.272, 0.1], long: 0.062, wide: 0.029, lean: 0.25 }),
      coat(
        cream,
        head.solid,
        melt(
          0.014,
          twin(ball(0.048, 0.196, 0.15, 0.044, 0.0235, 0.06)),
          ball(0, 0.19, 0.19, 0.03, 0.016, 0.04),
        ),
        0.0008,
        0.0035,
      ),
      egg(paint('Nose', INK, { roughness: 0.25 }), [0, 0.2085, 0.2155], [0.0095, 0.0075, 0.007]),
      face(head, { nose: 0, mouth: 'none', blush: null, x: 0.47, y: 0.08, eye: 1.3, brow: dark, lift: 0.27 }),
    ),
    tag('Back', clay(main, body, 0.0075), clay(cream, ruff, 0.0055)),
    tag(
      'Tail',
      clay(main, tail, 0.0075),
      coat(cream, tail, ball(0.076, 0.222, -0.285, 0.045, 0.045, 0.04), 0.001, 0.0045),
    ),
    legPieces(legs.front, main, dark),
    legPieces(legs.back, main, main, dark),
    paws(legs.front, dark, { x: 0.0345, z: 0.058, wide: 0.0195 }),
    paws(legs.back, dark, { x: 0.0345, z: -0.087, wide: 0.0195 }),
  );
  return { legs, family, figure: sized(0.34, pet) };
}

export const PETS = [cat, dog, rabbit, fox];
