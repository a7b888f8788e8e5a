import type { Vector3 } from 'three';
import { eachSide, type Figure, figure, hemmed, type Joints, jointAt, shoes } from './body.ts';
import { bareHead, combed, ears, face, hairCap, lock, mane, skull, tone } from './head.ts';
import {
  both,
  clay,
  cord,
  loft,
  type Paint,
  type Piece,
  paint,
  reflected,
  scored,
  tag,
  trimmed,
} from './pieces.ts';
import { between, mixed, type Shares, softly } from './shares.ts';
import {
  above,
  ball,
  band,
  barrel,
  behind,
  below,
  carve,
  common,
  grow,
  melt,
  type Row,
  rope,
  solid,
} from './solids.ts';

/*
 * Two people whose clothes are cut up and worn by one another, at fixed heights: tops end at y 0.99, shorts at 0.62,
 * boot shafts at 0.37, skirts at 0.97, short sleeves at x 0.35. So clothes have an edge just inside each of these,
 * every garment is one mesh of one material, and shades take the place of second colours.
 */
const HIPS = { male: 1.008, female: 0.95 };
const ARM = 1.335;

/** Arms straight out; the two differ in their legs only. */
function studioJoints(hips: number): Joints {
  const up = hips - HIPS.male;
  const leg = hips - 0.04;
  const joints: Joints = {
    hips: [0, hips, 0],
    spine: [0, 1.07 + up, 0],
    chest: [0, 1.2 + up, 0],
    neck: [0, 1.425 + up, 0],
    head: [0, 1.462 + up, 0],
    hoodString: [0, 1.39 + up, 0.08],
  };
  eachSide((side, s) => {
    joints[`${side}UpperArm`] = [s * 0.135, ARM + up, 0];
    joints[`${side}LowerArm`] = [s * 0.345, ARM + up, 0];
    joints[`${side}Hand`] = [s * 0.545, ARM + up, 0];
    joints[`${side}UpperLeg`] = [s * 0.074, leg, 0];
    joints[`${side}LowerLeg`] = [s * 0.077, (leg + 0.08) / 2, 0];
    joints[`${side}Foot`] = [s * 0.08, 0.08, 0];
  });
  return joints;
}

/** What is tagged `body` bends everywhere like the body under it, wherever a garment was cut. */
export function sharesOfStudio(joints: Joints, { x, y }: Vector3): Shares {
  const side = x > 0 ? 'left' : 'right';
  const height = (bone: string) => jointAt(joints, bone)[1];
  const out = (bone: string) => Math.abs(jointAt(joints, bone)[0]);
  const aside = Math.abs(x);

  if (y < height('hips')) {
    const [thigh, knee, ankle] = [`${side}UpperLeg`, `${side}LowerLeg`, `${side}Foot`] as const;
    const upper = mixed([['rightUpperLeg', 1]], [['leftUpperLeg', 1]], softly(-0.006, 0.006, x));
    const lower = mixed([[ankle, 1]], [[knee, 1]], softly(height(ankle) - 0.04, height(ankle), y));
    const leg = mixed(lower, upper, softly(height(knee) - 0.05, height(knee) + 0.05, y));
    // Between the legs the cloth stays with the hips farther down.
    const top = height(thigh) - 0.06 * (1 - between(0, out(thigh), aside));
    return mixed(leg, [['hips', 1]], softly(top - 0.07, top + 0.03, y));
  }
  const waist = mixed([['hips', 1]], [['spine', 1]], between(height('hips'), height('spine'), y));
  const breast = mixed(waist, [['chest', 1]], between(height('spine'), height('chest'), y));
  const trunk = mixed(breast, [['neck', 1]], softly(height('neck') - 0.03, height('neck') + 0.02, y));
  const [shoulder, elbow, wrist] = [`${side}UpperArm`, `${side}LowerArm`, `${side}Hand`] as const;
  const lower = mixed([[elbow, 1]], [[wrist, 1]], softly(out(wrist) - 0.015, out(wrist) + 0.015, aside));
  const arm = mixed([[shoulder, 1]], lower, softly(out(elbow) - 0.04, out(elbow) + 0.04, aside));
  const onArm = softly(out(shoulder) - 0.05, out(shoulder) + 0.035, aside);
  return mixed(trunk, arm, onArm * softly(height('chest') - 0.02, height('chest') + 0.07, y));
}

/** The whole body under the clothes, slimmer than all of them. */
function bareBody(joints: Joints, skin: Paint): Piece[] {
  const at = (bone: string) => jointAt(joints, bone);
  const [neck, hips, chest] = [at('neck')[1], at('hips')[1], at('chest')[1]];
  const trunk: readonly Row[] = [
    [hips - 0.08, 0.1, 0.07],
    [hips, 0.12, 0.085],
    [chest - 0.07, 0.098, 0.072],
    [chest + 0.07, 0.115, 0.078],
    // It fills every collar, and widens into the shoulders below it.
    [neck - 0.055, 0.078, 0.058],
    [neck - 0.038, 0.056, 0.05],
    [neck - 0.02, 0.048, 0.046],
    [neck + 0.01, 0.046, 0.045],
    [at('head')[1] + 0.03, 0.05, 0.048],
  ];
  const tube = (bones: readonly string[], radii: Row, blunt = false) =>
    cord(
      skin,
      bones.map((bone, i) => [...at(bone), radii[i] ?? 0]),
      { steps: 7, blunt },
    );
  return tag(
    'body',
    loft(skin, trunk),
    eachSide((side, s) => {
      const [x, y] = at(`${side}Hand`);
      const palm = melt(
        0.014,
        ball(x + s * 0.04, y, 0, 0.05, 0.026, 0.036),
        ball(x + s * 0.075, y - 0.003, 0.003, 0.035, 0.021, 0.03),
        rope([
          [x + s * 0.015, y, 0.015, 0.015],
          [x + s * 0.045, y - 0.004, 0.05, 0.0135],
        ]),
      );
      return [
        tube([`${side}UpperArm`, `${side}LowerArm`, `${side}Hand`], [0.034, 0.031, 0.027]),
        clay(skin, palm, 0.009),
        tube([`${side}UpperLeg`, `${side}LowerLeg`, `${side}Foot`], [0.062, 0.05, 0.04]),
      ];
    }),
  );
}

/** A head with the face of this family, and where its hair lies. */
const studioHead = (joints: Joints) =>
  skull(jointAt(joints, 'head')[1] + 0.082, 0.128, { z: -0.031, tall: 1, wide: 1.05, deep: 0.985 });
const look = { y: -0.17, x: 0.336, lift: 0.29 };

/** One open sheet from waist to collar and to both wrists, with a hood that lies on it. */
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
      [s * 0.345, ARM, 0, 0.05],
      [s * 0.6, ARM, 0, 0.045],
    ]),
  );
  const filled = clay(color, melt(0.05, barrel(trunk), ...sleeves), 0.0095);
  const open = common(
    0.0001,
    band(0.95, 1.387),
    solid([-9, -9, -9, 9, 9, 9], x => Math.abs(x) - 0.53),
  );
  const rolled = rope([
    [0.08, 1.41, 0.035, 0.03],
    [0.095, 1.425, -0.04, 0.038],
    [0, 1.42, -0.105, 0.048],
    [-0.095, 1.425, -0.04, 0.038],
    [-0.08, 1.41, 0.035, 0.03],
    [0, 1.392, 0.076, 0.026],
    [0.08, 1.41, 0.035, 0.03],
  ]);
  const strings = both(s =>
    cord(
      { ...color, shade: 0.55 },
      [
        [s * 0.028, 1.38, 0.093, 0.005],
        [s * 0.032, 1.31, 0.109, 0.005],
        [s * 0.03, 1.25, 0.118, 0.008],
      ],
      { sides: 12 },
    ),
  );
  return [
    ...tag('body', trimmed(filled, open)),
    ...tag('stiff chest', clay(color, rolled, 0.012)),
    ...tag('hoodString', strings),
  ];
}

/** Trousers of one piece, with edges where shorts and boot shafts are cut from them. */
function trousers(color: Paint): Piece[] {
  const hips = barrel([
    [0.93, 0.12, 0.09],
    [0.98, 0.138, 0.108],
    [1.02, 0.136, 0.106],
    [1.06, 0.13, 0.1],
  ]);
  const waist = melt(0.04, hips, ball(0, 0.95, 0, 0.1, 0.052, 0.085));
  // One half, and its mirror image: legs this close would grow together.
  const leg = rope([
    [0.074, 0.96, 0, 0.07],
    [0.077, 0.525, 0, 0.067],
    [0.08, 0.05, 0, 0.068],
  ]);
  const whole = clay(color, melt(0.03, waist, leg), 0.0105);
  const half = trimmed(trimmed(whole, band(0.115, 1.04)), behind([-1, 0, 0], [0, 0, 0]));
  const scoredHalf = scored(scored(half, above(0.625)), above(0.365));
  return tag('body', scoredHalf, reflected(scoredHalf));
}

/** A fringe and a hoodie. */
export function studioMale(): Figure {
  const joints = studioJoints(HIPS.male);
  const head = studioHead(joints);
  const skin = tone('#e9b48f', 'Body_SKIN');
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
    // Behind the ears: what hangs before them is swept aside with the fringe, and would stand off the head.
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
  return figure(
    'studio-male',
    joints,
    bareBody(joints, skin),
    tag(
      'head',
      bareHead(head, skin),
      ears(head, skin),
      mane(
        paint('HAIR', '#5a3a34'),
        head,
        melt(0.006, hairCap(head, { front: 0.78, nape: -0.7, thick: 0.1 }), ...fringe, ...crown),
        0.0085,
      ),
      face(head, {
        ...look,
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

/** A bob that flicks out, a long top whose lower half becomes the skirt, ankle boots. */
export function studioFemale(): Figure {
  const joints = studioJoints(HIPS.female);
  const head = studioHead(joints);
  const skin = tone('#f0c3a2', 'Body_SKIN');
  const dress = paint('Tops', '#e8798a');
  const boot = paint('Shoes', '#8a4a3a');
  const { y } = head;
  const shell = melt(
    0.03,
    grow(0.02, head.solid),
    ball(0, y + 0.056, -0.03, 0.153, 0.112, 0.146),
    ball(0, y - 0.074, -0.035, 0.182, 0.066, 0.132),
  );
  const window = melt(
    0.03,
    ball(0, y - 0.024, 0.15, 0.124, 0.09, 0.155),
    ball(0, y - 0.139, 0.075, 0.118, 0.1, 0.15),
  );
  const bob = carve(
    0.03,
    combed({ R: 0.14, y: y + 0.036, z: -0.03 }, shell, { n: 22, deep: 0.05, pitch: Math.PI / 2 }),
    window,
  );
  const bangs = [-0.62, -0.3, 0.02, 0.34, 0.64].map((a, i) =>
    lock(
      head,
      [a * 0.4, 1.2, 1.06, 0.2],
      [a * 0.9, 0.75, 1.13, 0.23],
      // Long hair is made by drawing out what hangs lower: from a fringe it would draw threads.
      [a, 0.38 - (i % 2) * 0.05, 1.08, 0.12],
    ),
  );
  // Long hair is drawn out from the lower half: an edge where the head hides the rest would become a row of threads.
  const isUnderCrown = (x: number, height: number, z: number) =>
    height > y + 0.03 && head.solid(x, height, z) < -0.03 * head.R;
  const skirt = hemmed([
    [0.65, 0.186, 0.166],
    [0.675, 0.198, 0.177],
    [0.8, 0.18, 0.152],
    [0.9, 0.155, 0.127],
    [0.969, 0.138, 0.109],
    [1.08, 0.125, 0.1],
    [1.2, 0.13, 0.105],
    [1.3, 0.07, 0.065],
  ]);
  return figure(
    'studio-female',
    joints,
    bareBody(joints, skin),
    tag(
      'head',
      bareHead(head, skin),
      clay(paint('HAIR', '#7a3f4a'), melt(0.006, bob, ...bangs), 0.0085, isUnderCrown),
      face(head, {
        ...look,
        skin,
        brow: paint('Brows', '#6a3540'),
        iris: paint('EyeIris', '#4f9a84', { roughness: 0.25 }),
        lash: skin,
        eye: 1.35,
        mouth: 'small',
      }),
    ),
    tag('body', scored(loft(dress, skirt, { folds: [12, 0.035, 0.42] }), below(0.969))),
    shoes(joints, boot, { ...boot, shade: 0.6 }, { w: 0.072, l: 0.24, thick: 0.045, shaft: 0.21, r: 0.058 }),
  );
}
