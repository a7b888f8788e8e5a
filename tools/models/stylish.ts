/*
 * Builds a cast of stylised people from code alone. Each function sets up a skeleton, paints, a
 * head and a torso, shapes the hair and clothes round them, and hands the tagged pieces to
 * `figure` and `sized`. Solids are functions of a point, negative inside and positive outside;
 * `melt` joins them, `carve` and `common` cut them, `clay` makes a piece of one and `coat` lays a
 * piece on one. x grows to the left side of the body, y upwards and z to the front. The functions
 * share no state, but many positions are absolute, so a moved joint or head means moved numbers.
 */
import {
  arms,
  collar,
  eachSide,
  type Figure,
  figure,
  front,
  hemmed,
  jointAt,
  legs,
  shoes,
  sized,
  skeleton,
  under,
} from './body.ts';
import {
  combed,
  curls,
  ears,
  face,
  hairCap,
  headOf,
  hood,
  INK,
  lifted,
  line,
  lock,
  mane,
  onFace,
  over,
  skull,
  tone,
} from './head.ts';
import {
  blade,
  both,
  clay,
  coat,
  cord,
  dot,
  egg,
  hoop,
  loft,
  type Paint,
  paint,
  reach,
  seam,
  stripe,
  tag,
} from './pieces.ts';
import {
  above,
  ball,
  barrel,
  carve,
  common,
  grow,
  melt,
  pressed,
  type Row,
  ring,
  rope,
  type Solid,
  slab,
  solid,
  twin,
} from './solids.ts';

const { abs, min, max, sin, cos, PI } = Math;

/** Taller and slimmer people. */
const tallBones = (more: Partial<Parameters<typeof skeleton>[0]> = {}) =>
  skeleton({
    hip: 0.74,
    hipX: 0.08,
    ankle: 0.07,
    shoulder: 1.1,
    shoulderX: 0.125,
    arm: [0.175, 0.165],
    neck: 1.17,
    head: 1.2,
    ...more,
  });
/** Rings of a torso from hem to neck. */
const tallTorso = (hem: number, top: number, w = 0.175) =>
  hemmed([
    [hem, w - 0.025, w * 0.7],
    [hem + 0.03, w, w * 0.8],
    [hem + 0.14, w * 0.99, w * 0.8],
    [top - 0.18, w * 0.88, w * 0.74],
    [top - 0.07, w * 0.7, w * 0.6],
    [top, w * 0.46, w * 0.44],
  ]);

/** Your contact on the other end: mint hair, headset, an aerial that glows, piping that glows too. */
function cyberpal(): Figure {
  // The trunk is lowered, while the hip keeps the 0.74 of `tallBones`. The egg that fills the hips
  // repeats this 0.74 by hand, so the two numbers have to change together.
  const joints = tallBones({ neck: 1.14, head: 1.165, shoulder: 1.06 });
  const skin = tone('#8a563c');
  const hair = paint('Hair', '#5fe0c4');
  const brow = paint('Brows', '#2f8f80');
  const shell = paint('Shell', '#f3effa', { roughness: 0.45 });
  const joint = paint('Joints', '#8f88c4');
  // One paint for the aerial's tip, the edges of the front, the hem and the cuffs, so that they
  // glow in the same colour.
  const glow = paint('Glow', '#9ffbe8', { glows: true });
  const coral = paint('Coral', '#ff8552');
  const pants = paint('Trousers', '#3f6f9a');
  const boot = paint('Boots', '#f3effa');
  // Face and hair are placed relative to this skull, but the headset, microphone and aerial are in
  // absolute metres: if the skull moves or grows, they have to be moved by hand.
  const head = skull(1.4, 0.232);
  // Gives rings at y 0.66, 0.69, 0.8, 0.98, 1.09 and 1.16. They rise only while top and hem are
  // more than 0.32 apart, since the third ring is hem + 0.14 and the fourth top - 0.18.
  const torso = tallTorso(0.66, 1.16, 0.2);
  // Each pair is an angle round the head and a thickness. All four locks start at the same
  // parting, -0.9, and end 0.55 beyond their own angle, so the last one runs from -0.9 to 1.27.
  // The third point lies 0.01 nearer to the head with each lock, from 1.16 to 1.13, so neighbours
  // don't lie at one height.
  const swoop = [
    [-0.5, 0.24],
    [-0.12, 0.28],
    [0.3, 0.28],
    [0.72, 0.24],
  ].map(([a = 0, r = 0], i) =>
    lock(
      head,
      [-0.9, 1.1, 0.98, r * 0.7],
      [a - 0.2, 0.95, 1.12, r],
      [a + 0.28, 0.66, 1.16 - i * 0.01, r * 0.78],
      [a + 0.55, 0.44, 1.07, 0.05],
    ),
  );
  // 1.72 is about the height as drawn: the tip of the aerial ends at 1.69 + 0.026 = 1.716. On the
  // headset, the coral disc reaches x 0.274 and the grey one 0.262, so the coral stands 0.012
  // proud instead of sharing a face with it.
  return sized(
    1.72,
    figure(
      'cyberpal',
      joints,
      tag(
        'head',
        headOf(head, skin),
        mane(
          hair,
          head,
          melt(0.012, combed(head, hairCap(head, { front: 0.5, thick: 0.05, nape: -0.35 })), ...swoop),
        ),
        both(s => [
          cord(
            joint,
            [
              [s * 0.22, 1.385, 0, 0.072],
              [s * 0.262, 1.385, 0, 0.066],
            ],
            { blunt: true, sides: 28 },
          ),
          cord(
            coral,
            [
              [s * 0.255, 1.385, 0, 0.044],
              [s * 0.274, 1.385, 0, 0.04],
            ],
            { blunt: true },
          ),
        ]),
        cord(shell, [
          [0.262, 1.42, -0.02, 0.014],
          [0.29, 1.56, -0.05, 0.011],
          [0.285, 1.67, -0.09, 0.008],
        ]),
        egg(glow, [0.284, 1.69, -0.097], [0.026]),
        cord(shell, [
          [-0.255, 1.355, 0.03, 0.012],
          [-0.235, 1.28, 0.13, 0.011],
          [-0.16, 1.26, 0.2, 0.01],
        ]),
        egg(coral, [-0.152, 1.258, 0.205], [0.018]),
        face(head, { skin, brow }),
      ),
      tag(
        'chest',
        loft(shell, torso),
        front(pants, glow, torso, { from: 0.68, to: 1.15, wide: 0.03, neck: 0.07, edge: 0.007 }),
        hoop(coral, 1.15, 0.112, 0.106, 0.042),
        stripe(coral, torso, 0.86, 0.9),
        hoop(glow, 0.668, 0.178, 0.142, 0.009),
      ),
      arms(joints, shell, [0.068, 0.066, 0.058], joint, { cuff: glow }),
      tag('hips', egg(pants, [0, 0.74, 0], [0.15, 0.1, 0.12])),
      legs(joints, pants, [0.086, 0.078, 0.07], { hem: 0.2 }),
      eachSide(n => {
        // Read from the skeleton, so the pads stay on the knees when hips or ankles move.
        const [x, y, z] = jointAt(joints, `${n}LowerLeg`);
        // Tagged with the shin, so a pad goes with it when the knee bends. Its front is at 0.055 +
        // 0.04 = 0.095, past the middle leg radius of 0.078, so it shows outside the trousers.
        return tag(`${n}LowerLeg`, egg(coral, [x, y, z + 0.055], [0.052, 0.058, 0.04]));
      }),
      shoes(joints, boot, coral, { w: 0.095, l: 0.285, thick: 0.055, shaft: 0.26, r: 0.085 }),
    ),
  );
}

/** A very human person. Please do not look closely at the moustache. */
function blob(): Figure {
  // The hip is lowered to 0.73, and the egg that fills the hips below has the same height.
  const joints = tallBones({ neck: 1.2, head: 1.235, shoulder: 1.12, hip: 0.73 });
  const jelly = paint('Jelly', '#7fe3c4', { roughness: 0.12 });
  const coatColor = paint('Coat', '#d8b080');
  // Inside this function the paint hides the imported `seam`, which `anna` calls to draw a line
  // down her coat. To use that function here, the paint would need another name.
  const seam = paint('CoatEdges', '#b58a5c');
  const shirt = paint('Shirt', '#fff8ec');
  const tie = paint('Tie', '#e0506a');
  const hair = paint('Moustache', '#5a3428');
  const pants = paint('Trousers', '#6f6a7c');
  const shoe = paint('Shoe', '#6b3a2a');
  const sole = paint('Sole', '#3f2420');
  // Supplies the measures that face and moustache line are placed by; its own solid is replaced
  // below.
  const round = skull(1.465, 0.245);
  // A coat: the hem turns in at the bottom, is widest at 0.59 and narrows up to the neck. The belt
  // repeats the row at 0.86 with nearly the same radii, 0.172 and 0.142, so a new waist needs
  // both.
  const torso = hemmed([
    [0.56, 0.2, 0.165],
    [0.59, 0.225, 0.185],
    [0.74, 0.2, 0.165],
    [0.86, 0.175, 0.145],
    [1.02, 0.17, 0.14],
    [1.12, 0.135, 0.115],
    [1.2, 0.09, 0.085],
  ]);
  // The skull's measures with another shape. The wide melt of 0.1 lets belly, crown, curl and the
  // two low drips flow into each other; with a small one they would look like separate balls. The
  // second ball and the rope overlap, so the curl has no gap at its root.
  const head = {
    ...round,
    solid: melt(
      0.1,
      ball(0, 1.43, 0, 0.262, 0.205, 0.245),
      ball(0, 1.56, 0, 0.17, 0.14, 0.165),
      rope([
        [0, 1.64, 0, 0.07],
        [0.02, 1.7, 0, 0.035],
        [0.05, 1.715, 0, 0.022],
      ]),
      ball(0.13, 1.255, 0.1, 0.05, 0.055, 0.05),
      ball(-0.1, 1.25, 0.13, 0.042, 0.05, 0.042),
    ),
  };
  // The curl on top ends at 1.715 + 0.022 = 1.737, which the 1.74 follows. Buttons ask `reach` for
  // the torso's surface at their x and y, and the tie is a coat on `barrel(torso)`, so these keep
  // to a changed coat, while belt, buckle and pocket have fixed depths.
  return sized(
    1.74,
    figure(
      'blob',
      joints,
      tag(
        'head',
        clay(jelly, head.solid, 0.017),
        clay(
          hair,
          melt(
            0.008,
            twin(
              rope([
                [0.012, 1.372, 0.248, 0.017],
                [0.055, 1.365, 0.243, 0.022],
                [0.1, 1.378, 0.222, 0.006],
              ]),
            ),
          ),
          0.007,
        ),
        face(head, {
          skin: jelly,
          brow: hair,
          lift: 0.34,
          tilt: 0.05,
          nose: 0,
          mouth: 'none',
          blush: '#2aa58a',
          x: 0.34,
          y: -0.06,
        }),
        line(hair, head, [
          [-0.05, -0.52, 0.016],
          [0.06, -0.5, 0.02],
        ]),
      ),
      tag(
        'chest',
        loft(coatColor, torso),
        front(shirt, seam, torso, { from: 0.98, to: 1.19, wide: 0.004, neck: 0.06, edge: 0.008 }),
        coat(
          tie,
          barrel(torso),
          melt(0.01, ball(0, 1.14, 0.12, 0.022, 0.022, 0.05), ball(0, 1.06, 0.13, 0.03, 0.08, 0.06)),
          0.008,
          0.009,
        ),
        collar(coatColor, 1.2, 0.13, 0.042, 0.13),
        hoop(seam, 0.86, 0.172, 0.142, 0.017, { tall: 1.5 }),
        egg(tie, [0, 0.86, 0.165], [0.02, 0.024, 0.008]),
        [0.95, 0.78, 0.69].flatMap(y =>
          both(s => egg(seam, [s * 0.05, y, reach(torso, s * 0.05, y)], [0.014, 0.014, 0.008])),
        ),
        dot(shirt, { p: [0.1, 1.02, 0.112], n: [0.62, 0.1, 1] }, 0.036, 0.026, 0.005),
      ),
      arms(joints, coatColor, [0.064, 0.062, 0.06], jelly, { cuff: seam }),
      tag('hips', egg(pants, [0, 0.73, 0], [0.14, 0.1, 0.11])),
      legs(joints, pants, [0.08, 0.074, 0.074], { hem: 0.1 }),
      shoes(joints, shoe, sole, { w: 0.078, l: 0.27, thick: 0.03 }),
    ),
  );
}

/** The silk moth: a cloud of white hair, a ruff, comb antennae, folded wings for a cape. */
function shiro(): Figure {
  // Only neck and head differ from the shared bones; arms, legs and shoulders keep the defaults.
  const joints = tallBones({ neck: 1.15, head: 1.185 });
  const skin = tone('#d9a582');
  const white = paint('Hair', '#fffaf2');
  const fluff = paint('Fluff', '#fff4e4');
  const silk = paint('Wings', '#fff1de');
  const edge = paint('WingEdge', '#e9b878');
  const grey = paint('WingSpot', '#8a7f9c');
  const suit = paint('Suit', '#e4d6dc');
  const boot = paint('Boots', '#cdbcc6');
  const head = skull(1.41, 0.225);
  const torso = tallTorso(0.66, 1.16, 0.17);
  // The curls leave the face free, and four more balls close the gap over the forehead. Odd ones
  // hang 0.08 lower, at 0.44 instead of 0.52, so the fringe has no straight edge. `over` gives the
  // centre and the last number is the radius.
  const cloud = [
    ...curls(head, { n: 62, r: 0.25, front: 0.6, nape: -0.75, out: 1.04 }),
    ...[-0.62, -0.2, 0.24, 0.64].map((a, i) => ball(...over(head, a, 0.52 - (i % 2) * 0.08, 1.04), 0.05)),
  ];
  // 26 balls in two rows: even ones form the upper, narrow ring and odd ones a wider ring 0.045
  // lower. They are melted with a plain ring later, which fills what remains open between them.
  const ruff = Array.from({ length: 26 }, (_, i) => {
    // A step of about 2.4 radians, some 137.5 degrees, puts successive balls far apart, so both
    // rows fill up evenly without a visible seam.
    const a = i * 2.39996,
      low = i % 2;
    // The cosine tips the ruff forwards: ball 0 is right in front at y 1.155 - 0.012 = 1.143,
    // while one right behind would be 0.012 higher than the middle of its row.
    return ball(
      sin(a) * (0.12 + low * 0.03),
      1.155 - low * 0.045 - cos(a) * 0.012,
      cos(a) * (0.11 + low * 0.025),
      0.052,
    );
  });
  /** A edge blade with a paler one lying on it. */
  const wing = (through: readonly Row[], wide: number, side: number) =>
    [
      { color: edge, w: wide, thick: 0.03 },
      { color: silk, w: wide * 0.9, thick: 0.09 },
    ].map(({ color, w, thick }) =>
      blade(color, through, w, { face: [side * 0.3, 0, 1], thick, cup: 0.1, fat: 0.62 }),
    );
  // An upper and a lower wing on each side, mirrored by `s`. The silk blade has 0.9 of the edge's
  // width but three times its thickness value, so it stands out on both faces and leaves a rim of
  // the darker colour: 0.135 on 0.15 for the upper wing.
  const wings = both(s => [
    wing(
      [
        [s * 0.05, 1.08, -0.09],
        [s * 0.29, 0.95, -0.165],
        [s * 0.37, 0.58, -0.13],
      ],
      0.15,
      s,
    ),
    wing(
      [
        [s * 0.04, 0.96, -0.1],
        [s * 0.19, 0.68, -0.175],
        [s * 0.2, 0.4, -0.15],
      ],
      0.115,
      s,
    ),
  ]);
  // The spots on the wings use the same direction as the blades, `[s * 0.3, 0, 1]`, so they lie
  // flat on them, and the inner spot sits 0.01 further forward than the grey one to stay visible.
  // Round each ankle, eight balls at steps of 0.785 radians close a full circle.
  return sized(
    1.68,
    figure(
      'shiro',
      joints,
      tag(
        'head',
        headOf(head, skin),
        mane(white, head, melt(0.02, hairCap(head, { front: 0.56, thick: 0.08 }), ...cloud)),
        both(s => [
          [0, 1, 2, 3, 4, 5, 6, 7].map(i => {
            // Runs from 0 at the root to 1 at the tip. The teeth follow the same arc as the stem
            // drawn after them, `sin(t * 2.4) * 0.065 - t * 0.02`, so a new curve has to be
            // entered in both places or the teeth come off.
            const t = i / 7,
              x = s * (0.09 + t * 0.19),
              y = 1.61 + sin(t * 2.4) * 0.065 - t * 0.02,
              z = 0.13 + t * 0.03;
            // Teeth get shorter towards the tip: the upper half goes from 0.036 to 0.016 and the
            // lower from 0.034 to 0.014. Each leans outwards, as its top is moved in and its foot
            // out.
            return cord(
              edge,
              [
                [x - s * 0.012, y + 0.036 - t * 0.02, z, 0.007],
                [x, y, z, 0.012],
                [x + s * 0.022, y - 0.034 + t * 0.02, z + 0.005, 0.007],
              ],
              { sides: 8, steps: 3 },
            );
          }),
          cord(
            edge,
            [0, 0.25, 0.5, 0.75, 1].map(t => [
              s * (0.07 + t * 0.22),
              1.605 + sin(t * 2.4) * 0.065 - t * 0.02,
              0.13 + t * 0.03,
              0.011,
            ]),
            { sides: 8 },
          ),
        ]),
        face(head, { skin, brow: grey, eye: 1.2, mouth: 'small', tilt: 0.05, y: -0.1 }),
      ),
      tag(
        'chest',
        loft(suit, torso),
        [0.73, 0.81, 0.89].map(y => stripe(fluff, torso, y, y + 0.03)),
        clay(fluff, melt(0.02, ring(1.14, 0.12, 0.05), ...ruff), 0.014),
        wings,
        both(s => [
          dot(grey, { p: [s * 0.275, 0.76, -0.105], n: [s * 0.3, 0, 1] }, 0.046, 0.056, 0.014),
          dot(edge, { p: [s * 0.275, 0.765, -0.095], n: [s * 0.3, 0, 1] }, 0.022, 0.03, 0.012),
        ]),
      ),
      arms(joints, suit, [0.06, 0.058, 0.056], skin, { cuff: fluff }),
      tag('hips', egg(suit, [0, 0.73, 0], [0.14, 0.1, 0.11])),
      legs(joints, suit, [0.08, 0.072, 0.064], { hem: 0.16 }),
      eachSide(n =>
        tag(
          `${n}Foot`,
          clay(
            fluff,
            melt(
              0.015,
              ...Array.from({ length: 8 }, (_, i) =>
                ball(
                  jointAt(joints, `${n}Foot`)[0] + sin(i * 0.785) * 0.05,
                  0.21,
                  cos(i * 0.785) * 0.05,
                  0.036,
                ),
              ),
            ),
            0.012,
          ),
        ),
      ),
      shoes(joints, boot, fluff, { w: 0.08, l: 0.24, thick: 0.04, shaft: 0.2, r: 0.072 }),
    ),
  );
}

/** Always just back from the harbour: copper hair to one side, yellow raincoat, striped shirt. */
function kate(): Figure {
  // The shared bones as they are, so the coat, hips and collar below are fitted to a hip of 0.74
  // and a neck of 1.17.
  const joints = tallBones();
  const skin = tone('#f3cbb0');
  const hair = paint('Hair', '#d9703a');
  const rain = paint('Raincoat', '#ffc94a');
  const edge = paint('RaincoatEdges', '#e8a52e');
  const tee = paint('Shirt', '#fff8ec');
  const navy = paint('Navy', '#35508a');
  const jeans = paint('Jeans', '#6d8cc4');
  const boot = paint('Boots', '#35508a');
  const sole = paint('Sole', '#fff1e0');
  const freckle = paint('Freckles', '#cf8a62');
  const head = skull(1.425, 0.232);
  // The raincoat. Its rings also carry the shirt: the front panel and the stripes are worked out
  // from them, so they follow a change of cut.
  const torso = hemmed([
    [0.6, 0.2, 0.16],
    [0.63, 0.215, 0.175],
    [0.78, 0.19, 0.158],
    [1.0, 0.165, 0.138],
    [1.1, 0.13, 0.112],
    [1.18, 0.085, 0.08],
  ]);
  // Three strands over one shoulder, all at positive x. The first two points go with the head
  // through `over`, with radii scaled by `head.R` (0.2 * 0.232 = 0.046); the other four are in
  // absolute metres. If the head moves, the strands stretch in between. Later strands lie further
  // back: the third point has z 0.05, -0.02 and -0.09.
  const waves = [0.6, 0.95, 1.35].map((a, i) =>
    rope([
      [...over(head, a, 0.8), 0.2 * head.R],
      [...over(head, a + 0.2, 0.2, 1.1), 0.24 * head.R],
      [0.25 + i * 0.01, 1.28, 0.05 - i * 0.07, 0.07],
      [0.2 + i * 0.03, 1.16, 0.1 - i * 0.07, 0.066],
      [0.235 + i * 0.01, 1.04, 0.12 - i * 0.06, 0.052],
      [0.19 + i * 0.02, 0.94, 0.14 - i * 0.05, 0.014],
    ]),
  );
  // The fringe is combed across from one parting at 0.65, the side on which the long strands hang.
  // Each lock ends 0.4 beyond its own angle, so the first one reaches -1.15.
  const bang = [
    [-0.75, 0.2],
    [-0.3, 0.26],
    [0.2, 0.26],
  ].map(([a = 0, r = 0]) =>
    lock(
      head,
      [0.65, 1.1, 1, r * 0.8],
      [a + 0.42, 0.86, 1.07, r],
      [a, 0.52, 1.08, r * 0.8],
      [a - 0.4, 0.12, 1.05, 0.05],
    ),
  );
  // Hair, fringe and long strands are melted into one solid before they become a mane, so no seams
  // show where they meet. The freckles are placed with `onFace`, mirrored by `s`, and the rope
  // behind the neck is the hood lying down.
  return sized(
    1.68,
    figure(
      'kate',
      joints,
      tag(
        'head',
        headOf(head, skin),
        ears(head, skin),
        mane(hair, head, melt(0.012, combed(head, hairCap(head, { front: 0.46 })), ...bang, ...waves)),
        face(head, { skin, brow: hair, lash: paint('Lashes', INK) }),
        both(s =>
          [
            [0.3, -0.2],
            [0.4, -0.24],
            [0.5, -0.19],
          ].map(([x = 0, y = 0]) => dot(freckle, onFace(head, s * x, y), 0.004, 0.004, 0.002)),
        ),
      ),
      tag(
        'chest',
        loft(rain, torso),
        front(tee, edge, torso, { from: 0.62, to: 1.17, wide: 0.05, neck: 0.075, edge: 0.01 }),
        [0.66, 0.73, 0.8, 0.87, 0.94, 1.01].map(y => {
          // Negative within a bar 0.022 high and 0.086 wide. It stays narrower than the front
          // panel, which gets 0.05 where this has 0.043, so stripes end before the coat's edge.
          // The box starts at z 0.02, which keeps them off the back.
          const across = solid([-0.1, y, 0.02, 0.1, y + 0.022, 9], (px, py) =>
            max(y - py, py - y - 0.022, abs(px) - 0.043),
          );
          // Laid on rings changed by `under` and not on the coat itself, so the stripes bend with
          // the chest instead of being flat bars.
          return coat(navy, barrel(under(torso, -0.0045)), across, 0.004, 0.006);
        }),
        collar(rain, 1.18, 0.118, 0.036, 0.09),
        clay(
          rain,
          rope([
            [-0.1, 1.15, -0.06, 0.045],
            [0, 1.13, -0.14, 0.06],
            [0.1, 1.15, -0.06, 0.045],
          ]),
          0.016,
        ),
      ),
      arms(joints, rain, [0.062, 0.06, 0.062], skin, { cuff: edge }),
      tag('hips', egg(jeans, [0, 0.74, 0], [0.145, 0.1, 0.115])),
      legs(joints, jeans, [0.08, 0.072, 0.064], { hem: 0.24 }),
      shoes(joints, boot, sole, { w: 0.085, l: 0.26, thick: 0.035, shaft: 0.3, r: 0.08 }),
    ),
  );
}

/** The curse is that her hair falls upwards. She is used to it. */
function cursedAmy(): Figure {
  // Short legs and a big head: the hip is at 0.46 instead of 0.74. All bones that set the
  // proportions are given here, so changes to the defaults hardly reach her.
  const joints = tallBones({
    hip: 0.46,
    hipX: 0.07,
    ankle: 0.06,
    shoulder: 0.93,
    shoulderX: 0.105,
    arm: [0.14, 0.13],
    neck: 0.99,
    head: 1.01,
  });
  const skin = tone('#ead8ea');
  const hair = paint('Hair', '#6a45a0');
  const tip = paint('HairTips', '#ff6fa8');
  const dress = paint('Dress', '#4a3f70');
  const bone = paint('Collar', '#fff4e4');
  const sock = paint('Stockings', '#fff4e4');
  const stripes = paint('StockingStripes', '#8a5fc0');
  const shoe = paint('Shoe', '#3a3058');
  const ribbon = paint('Ribbon', '#ff6fa8');
  const head = skull(1.215, 0.21);
  // The hem at 0.35 is below the hip at 0.46, so the skirt hides where the legs begin, and no
  // piece is needed to fill the hips. Shortening it above the hip would uncover that gap.
  const torso = hemmed([
    [0.35, 0.2, 0.18],
    [0.375, 0.215, 0.19],
    [0.5, 0.175, 0.15],
    [0.66, 0.125, 0.11],
    [0.84, 0.112, 0.098],
    [0.94, 0.09, 0.085],
    [1.0, 0.06, 0.06],
  ]);
  // Ten strands round the head, 36 degrees apart, that rise, twist and are gathered by the ribbon.
  // Heights and spreads repeat after three strands, which with ten of them avoids a regular crown.
  const up = Array.from({ length: 10 }, (_, i) => {
    const around = (i / 10) * 2 * PI;
    // Extra height of 0, 0.05 or 0.1. The last point takes 0.72 of it, so the highest tip is at
    // 1.62 + 0.072 = 1.692, plus a radius of 0.007: the 1.7 given to `sized`.
    const high = (i % 3) * 0.05;
    // The remainder is 0, 1 or 2, so a value is always found; the 0 only satisfies the type.
    const far = [0.07, 0.11, 0.085][i % 3] ?? 0;
    // A point at a distance from the middle axis, turned on by `turn`. Above 1.5 the strands also
    // lean to positive x, by 0.022 at a height of 1.6, and below that `max` keeps them upright.
    // Depth is 0.9 of the width, as for a head that is not quite round.
    const at = (out: number, y: number, turn: number, r: number) => [
      sin(around + turn) * out + max(0, y - 1.5) * 0.22,
      y,
      cos(around + turn) * out * 0.9 - 0.01,
      r,
    ];
    // The distance shrinks to 0.075 at 1.47, so with a radius of 0.045 the hair fills the ribbon's
    // hoop of 0.112 at 1.475. Above it the strands spread again. The turn grows to 1.05 radians,
    // about 60 degrees, which makes the twist.
    return rope([
      at(0.17, 1.26, 0, 0.05),
      at(0.155, 1.36, 0.2, 0.058),
      at(0.075, 1.47, 0.45, 0.045),
      at(0.075, 1.54, 0.6, 0.044),
      at(far, 1.6 + high * 0.3, 0.8, 0.03),
      at(far + 0.03, 1.62 + high * 0.72, 1.05, 0.007),
    ]);
  });
  // Half of a parted fringe: the lock starts almost in the middle and sweeps out to 0.95. `s`
  // mirrors it.
  const bang = (s: number) =>
    lock(
      head,
      [s * 0.1, 1.15, 1, 0.15],
      [s * 0.36, 0.78, 1.08, 0.19],
      [s * 0.62, 0.5, 1.1, 0.15],
      [s * 0.95, 0.3, 1.14, 0.03],
    );
  // Kept as one solid because it is used twice: as the hair, and as the surface on which the pink
  // tips are laid. Two separately built shapes would not fit. Only the cap is combed; rising
  // strands and fringe stay smooth.
  const locks = melt(
    0.012,
    ...up,
    combed(head, hairCap(head, { front: 0.48, nape: -0.55 }), { n: 13 }),
    bang(1),
    bang(-1),
  );
  // The pink begins at a wavy line: five waves round the head, between 1.577 and 1.613. Its box
  // starts at 1.55, below the lowest wave, so the box doesn't cut the line straight. Of the four
  // ribbon blades, the first two are the broad loops, and the others are tails that rise like the
  // hair.
  return sized(
    1.7,
    figure(
      'cursed-amy',
      joints,
      tag(
        'head',
        headOf(head, skin),
        ears(head, skin),
        mane(hair, head, locks, 0.012),
        coat(
          tip,
          locks,
          solid([-9, 1.55, -9, 9, 9, 9], (x, y, z) => 1.595 + sin(Math.atan2(x, z) * 5) * 0.018 - y),
          0.002,
          0.009,
        ),
        hoop(ribbon, 1.475, 0.112, 0.105, 0.017, { tall: 1.3 }),
        [
          [-1, 0.07, 0.09],
          [1, 0.07, 0.09],
          [-1, 0.03, 0.17],
          [1, 0.045, 0.16],
        ].map(([s = 0, x = 0, y = 0], i) =>
          blade(
            ribbon,
            i < 2
              ? [
                  [0, 1.475, 0.115],
                  [s * x, 1.525, 0.15],
                  [s * x * 1.9, 1.49, 0.13],
                ]
              : [
                  [0, 1.48, 0.12],
                  [s * x, 1.48 + y * 0.5, 0.14],
                  [s * x * 2.2, 1.48 + y, 0.13],
                ],
            i < 2 ? 0.036 : 0.02,
            { thick: 0.25, fat: 0.6 },
          ),
        ),
        egg(ribbon, [0, 1.478, 0.128], [0.018]),
        face(head, { skin, brow: hair, eye: 1.12, mouth: 'flat', lids: skin, lift: 0.3, blush: '#b06fd0' }),
      ),
      tag(
        'chest',
        loft(dress, torso, { folds: [10, 0.04, 0.45] }),
        both(s =>
          blade(
            bone,
            [
              [s * 0.008, 0.975, 0.085],
              [s * 0.06, 0.955, 0.095],
              [s * 0.115, 0.965, 0.04],
            ],
            0.042,
            { face: [0, 0.5, 1], thick: 0.2 },
          ),
        ),
        [0.88, 0.81].map(y => egg(ribbon, [0, y, reach(torso, 0, y)], [0.012, 0.012, 0.007])),
        stripe(ribbon, torso, 0.405, 0.418),
      ),
      arms(joints, dress, [0.05, 0.052, 0.06], skin, { hand: 0.042, cuff: bone }),
      legs(joints, sock, [0.06, 0.056, 0.05], { hem: 0.07 }),
      eachSide((n, s) =>
        [0.12, 0.175, 0.23, 0.31].map(y => {
          // The stripe at 0.31 is on the thicker part of the leg and gets a slightly larger
          // radius; the three lower ones have 0.052.
          const wide = y > 0.28 ? 0.055 : 0.052;
          // Stripes above 0.28 go with the thigh and the rest with the shin, so that none stays
          // behind when the knee bends. x follows the slant of the leg: 0.0765 at y 0.12, but
          // 0.0734 at 0.31. It has to be fitted again if `hipX` or the legs change.
          return tag(
            y > 0.28 ? `${n}UpperLeg` : `${n}LowerLeg`,
            hoop(stripes, y, wide, wide, 0.006, { x: s * (0.0784 - y * 0.016), tall: 2.4, sides: 24 }),
          );
        }),
      ),
      shoes(joints, shoe, shoe, { w: 0.068, l: 0.2, thick: 0.03, shaft: 0.09 }),
    ),
  );
}

/** A rag doll who mends things: yarn braids, patches, a hat as tall as her head with the needle still in it. */
function stitchWitch(): Figure {
  // Child-like proportions: the hip is at 0.42 and the shoulder at 0.84. The dress reaches down to
  // 0.27, so it covers the top of the legs without a separate piece for the hips.
  const joints = tallBones({
    hip: 0.42,
    hipX: 0.07,
    ankle: 0.06,
    shoulder: 0.84,
    shoulderX: 0.11,
    arm: [0.13, 0.12],
    neck: 0.9,
    head: 0.92,
  });
  const skin = tone('#f0d3ae');
  const yarn = paint('Yarn', '#9a86d8');
  const hat = paint('Hat', '#a83a5c');
  const felt = paint('Teal', '#2f9c94');
  const ochre = paint('Ochre', '#f2b84a');
  const thread = paint('Thread', '#fff4e0');
  const needle = paint('Needle', '#d8d4ea', { roughness: 0.25 });
  const dress = paint('Dress', '#c24a66');
  const boot = paint('Boots', '#6b3550');
  const sock = paint('Stockings', '#fff4e0');
  const head = skull(1.11, 0.2);
  const torso = hemmed([
    [0.27, 0.2, 0.18],
    [0.295, 0.212, 0.19],
    [0.42, 0.185, 0.165],
    [0.6, 0.14, 0.125],
    [0.78, 0.115, 0.1],
    [0.86, 0.085, 0.08],
    [0.91, 0.06, 0.06],
  ]);
  // A flat disc made from a ball: `pressed` leaves the layer from 1.225 to 1.262. A ball this
  // large is almost at its full width there, which keeps the brim broad.
  const brim = pressed(ball(0, 1.235, -0.01, 0.3, 0.2, 0.29), 1.225, 1.262, 0.018);
  // The thickness falls from 0.165 to 0.016 along the rope. After the highest point, 1.665, the
  // path goes down to 1.59, so the tip hangs over to positive x.
  const cone = rope([
    [0, 1.27, -0.01, 0.165],
    [0, 1.42, -0.02, 0.115],
    [0.03, 1.56, -0.03, 0.075],
    [0.1, 1.665, -0.03, 0.052],
    [0.185, 1.66, -0.02, 0.032],
    [0.225, 1.59, -0.01, 0.016],
  ]);
  // Brim and cone as one solid, which serves both as the hat and as the surface for its patches.
  const top = melt(0.03, brim, cone);
  /** A patch of cloth on the front of something, sewn on with big stitches. */
  const patch = (color: Paint, f: Solid, [x = 0, y = 0, z = 0]: Row, w: number, h: number) => {
    // The fourth powers give a square with round corners: the value is -1 in the middle and 0 in
    // the middle of an edge, but 2 ** 0.25 - 1 = 0.19 at a full corner, which is therefore cut
    // off. `-c / w` drops everything behind z 0, so no patch appears on the back, and the smaller
    // half-size brings the value roughly back to metres.
    const square = solid(
      [x - w, y - h, 0, x + w, y + h, z],
      (a, b, c) => max((((a - x) / w) ** 4 + ((b - y) / h) ** 4) ** 0.25 - 1, -c / w) * min(w, h),
    );
    // Finds the front surface at one x and y by walking backwards from z, so stitches lie on a
    // curved hat as well as on a dress.
    const onto = (px: number, py: number) => {
      // The walk has to start in front of the solid. If this point were inside, the loop would not
      // run and the stitch would stay at z, away from the surface.
      let pz = z;
      // Steps are 0.7 of the distance that the solid reports, as melted shapes report it only
      // roughly and a full step could jump past the surface. The minimum of 0.0005 keeps it
      // moving, and -0.3 ends it where a stitch lies beside the solid and nothing is hit.
      while (f(px, py, pz) > 0.001 && pz > -0.3) pz -= max(0.0005, f(px, py, pz) * 0.7);
      // Raised by 0.002, so a thread with a radius of 0.0042 is half sunk in the cloth and does
      // not float.
      return [px, py, pz + 0.002, 0.0042];
    };
    // Eight stitches, 45 degrees apart. The 0.4 turns them away from the axes and corners, where
    // they would look too regular.
    const stitches = [0, 1, 2, 3, 4, 5, 6, 7].map(i => {
      const a = (i * PI) / 4 + 0.4;
      // Goes from 0.82 to 1.2 of the half-size. In these directions the edge of the patch is at
      // about 1.08, so each stitch crosses it and seems to hold both cloths. Each end finds its
      // own depth.
      return cord(
        thread,
        [0.82, 1.2].map(k => onto(x + sin(a) * w * k, y + cos(a) * h * k)),
        { sides: 6 },
      );
    });
    // The patch comes back with its stitches as one list, ready for `tag`.
    return [coat(color, f, square, 0.003), ...stitches];
  };
  // Six eggs, 0.052 apart but 0.072 tall, so they overlap. Alternate tilts of 0.5 make the plait.
  // The last one is at y 0.77, x 0.217 and z 0.09, right above the felt ring at 0.755, 0.215 and
  // 0.09; with another count or spacing, ring and tuft have to move.
  const braid = (s: number) =>
    [0, 1, 2, 3, 4, 5].map(i =>
      egg(
        yarn,
        [s * (0.205 + sin(i * 0.5) * 0.02), 1.03 - i * 0.052, 0.06 + i * 0.006],
        [0.046 - i * 0.002, 0.036, 0.042],
        [0, 0, s * (i % 2 ? 0.5 : -0.5)],
      ),
    );
  // The thread starts at the same point as the thick end of the needle, so they have to be moved
  // together. The face is made without a mouth, because a stitched one is drawn as a line of the
  // hat's colour. Patches on the hat start at z 0.2 and those on the dress at 0.3, in front of the
  // wider skirt.
  return sized(
    1.72,
    figure(
      'stitch-witch',
      joints,
      tag(
        'head',
        headOf(head, skin),
        mane(
          yarn,
          head,
          melt(
            0.006,
            combed(head, hairCap(head, { front: 0.42, thick: 0.06 }), { n: 21, deep: 0.035 }),
            ...Array.from({ length: 9 }, (_, i) =>
              lock(
                head,
                [(i - 4) * 0.1, 1.2, 1.02, 0.07],
                [(i - 4) * 0.24, 0.75, 1.07, 0.085],
                [(i - 4) * 0.27, 0.38, 1.07, 0.07],
              ),
            ),
          ),
          0.01,
        ),
        both(s => [
          braid(s),
          hoop(felt, 0.755, 0.026, 0.026, 0.013, { x: s * 0.215, z: 0.09, sides: 16 }),
          egg(yarn, [s * 0.215, 0.72, 0.092], [0.036, 0.034, 0.034]),
        ]),
        clay(hat, top, 0.015),
        hoop(felt, 1.285, 0.163, 0.163, 0.017, { z: -0.01, tall: 1.4 }),
        patch(ochre, top, [-0.035, 1.42, 0.2], 0.042, 0.045),
        patch(felt, top, [0.075, 1.5, 0.2], 0.026, 0.028),
        cord(
          needle,
          [
            [-0.17, 1.33, 0.13, 0.006],
            [0.15, 1.39, 0.12, 0.0035],
          ],
          { sides: 8 },
        ),
        cord(
          thread,
          [
            [-0.17, 1.33, 0.13, 0.004],
            [-0.24, 1.3, 0.14, 0.004],
            [-0.25, 1.2, 0.17, 0.004],
            [-0.22, 1.13, 0.16, 0.004],
          ],
          { sides: 6 },
        ),
        face(head, { skin, brow: yarn, mouth: 'none', blush: '#e0506a' }),
        line(hat, head, [
          [-0.2, -0.28, 0.014],
          [-0.1, -0.37, 0.014],
          [0, -0.4, 0.014],
          [0.1, -0.37, 0.014],
          [0.2, -0.28, 0.014],
        ]),
        coat(felt, head.solid, ball(-0.12, 1.075, 0.17, 0.03, 0.028, 0.05), 0.003, 0.006),
      ),
      tag(
        'chest',
        loft(dress, torso),
        patch(ochre, barrel(torso), [-0.09, 0.4, 0.3], 0.05, 0.05),
        patch(felt, barrel(torso), [0.075, 0.52, 0.3], 0.042, 0.045),
        patch(ochre, barrel(torso), [0.1, 0.345, 0.3], 0.034, 0.03),
        hoop(thread, 0.9, 0.075, 0.072, 0.02),
        [0.74, 0.67].map(y => egg(felt, [0, y, reach(torso, 0, y)], [0.016, 0.016, 0.009])),
      ),
      arms(joints, dress, [0.05, 0.05, 0.054], skin, { hand: 0.042, cuff: felt }),
      legs(joints, sock, [0.058, 0.054, 0.05], { hem: 0.08 }),
      shoes(joints, boot, ochre, { w: 0.07, l: 0.21, thick: 0.028, shaft: 0.14, r: 0.06 }),
    ),
  );
}

/** Someone is in there: a hoodie round a dark screen, eyes slightly out of register. */
function sportTv(): Figure {
  // The hip is at 0.76, which the egg that fills the hips repeats below.
  const joints = tallBones({ hip: 0.76, neck: 1.2, head: 1.235, shoulder: 1.12 });
  const hoodie = paint('Hoodie', '#5f6cf0');
  const lining = paint('Lining', '#3f48b8');
  const dark = paint('Screen', '#1b1733', { roughness: 0.18 });
  const cyan = paint('Cyan', '#4fe0ff', { glows: true });
  const pink = paint('Magenta', '#ff5fa8', { glows: true });
  const white = paint('Eye', '#ffffff', { glows: true });
  const pants = paint('TrackPants', '#33305e');
  const shoe = paint('Shoe', '#f3effa');
  const sole = paint('Sole', '#ff5fa8');
  // The head itself is the dark screen; eyes, mouth and bars are laid on its surface.
  const head = skull(1.465, 0.215);
  const torso = tallTorso(0.66, 1.21, 0.205);
  // The rope adds a ridge over the crown and down the back. The melt of 0.06 is wide enough to
  // make it look like a fold of the hood and not like a sausage on it.
  const h = melt(
    0.06,
    hood(head, { thick: 0.16, wide: 0.84, tall: 0.86, low: -0.04 }),
    rope([
      [0, 1.69, 0.02, 0.03],
      [0, 1.68, -0.1, 0.05],
      [0, 1.58, -0.2, 0.08],
    ]),
  );
  // A short stroke on the screen. Its three points are each put on the face and raised by 0.002,
  // so the stroke bends with the head; with two points its middle could sink into the curve.
  const bar = (m: Paint, x: number, y: number, w: number, r: number) =>
    cord(
      m,
      [-1, 0, 1].map(k => [...lifted(onFace(head, x + k * w, y), 0.002).p, r]),
      { sides: 8, flat: 0.6 },
    );
  // `down` is largest in the middle, 0.08, so the corners of the mouth are higher than its centre.
  // `d` is the distance from the screen and decides which colour lies on top.
  const smile = (m: Paint, x: number, y: number, d: number) =>
    cord(
      m,
      [
        [-0.16, 0],
        [-0.08, 0.06],
        [0, 0.08],
        [0.08, 0.06],
        [0.16, 0],
      ].map(([across = 0, down = 0]) => [...lifted(onFace(head, x + across, y - down), d).p, 0.0068]),
      { sides: 8 },
    );
  // Eyes and mouth are drawn three times: cyan and pink are shifted sideways and lie low, white
  // lies higher and covers their middle, so only coloured rims show. The eyes have 0.002 against
  // 0.005 and the mouth 0.001 against 0.004; at equal heights the colours would flicker through
  // each other.
  return sized(
    1.74,
    figure(
      'sport-tv',
      joints,
      tag(
        'head',
        headOf(head, dark),
        mane(hoodie, head, h, 0.013),
        both(s => [
          dot(cyan, lifted(onFace(head, s * 0.34 - 0.055, 0.03), 0.002), 0.025, 0.042, 0.005),
          dot(pink, lifted(onFace(head, s * 0.34 + 0.055, -0.01), 0.002), 0.025, 0.042, 0.005),
          dot(white, lifted(onFace(head, s * 0.34, 0.01), 0.005), 0.025, 0.042, 0.006),
        ]),
        smile(cyan, -0.035, -0.27, 0.001),
        smile(pink, 0.035, -0.3, 0.001),
        smile(white, 0, -0.285, 0.004),
        bar(cyan, -0.42, 0.33, 0.1, 0.005),
        bar(pink, 0.3, 0.4, 0.14, 0.005),
        bar(pink, -0.4, -0.5, 0.1, 0.005),
        bar(cyan, 0.42, -0.44, 0.09, 0.005),
      ),
      tag(
        'chest',
        loft(hoodie, torso),
        stripe(cyan, torso, 0.9, 0.92),
        stripe(shoe, torso, 0.925, 0.945),
        stripe(pink, torso, 0.95, 0.97),
        coat(
          lining,
          barrel(torso),
          melt(0.04, slab(0, 0.785, 0.2, 0.19, 0.11, 0.2, 0.03), slab(0, 0.76, 0.2, 0.25, 0.06, 0.2, 0.03)),
          0.004,
        ),
        clay(
          hoodie,
          rope([
            [-0.11, 1.2, 0.04, 0.045],
            [-0.12, 1.21, -0.06, 0.05],
            [0, 1.2, -0.12, 0.055],
            [0.12, 1.21, -0.06, 0.05],
            [0.11, 1.2, 0.04, 0.045],
            [0, 1.185, 0.1, 0.04],
            [-0.11, 1.2, 0.04, 0.045],
          ]),
          0.016,
        ),
        both(s =>
          cord(s > 0 ? pink : cyan, [
            [s * 0.04, 1.165, 0.14, 0.007],
            [s * 0.045, 1.09, 0.155, 0.007],
            [s * 0.043, 1.03, 0.163, 0.011],
          ]),
        ),
      ),
      arms(joints, hoodie, [0.07, 0.068, 0.06], dark, { cuff: lining }),
      tag('hips', egg(pants, [0, 0.76, 0], [0.15, 0.1, 0.12])),
      legs(joints, pants, [0.088, 0.08, 0.07], { hem: 0.15, cuff: dark }),
      eachSide((n, s) => {
        // Pink on the left and cyan on the right, like the strings of the hoodie.
        const piping = s > 0 ? pink : cyan;
        const [hip, knee, foot] = [`${n}UpperLeg`, `${n}LowerLeg`, `${n}Foot`].map(bone =>
          jointAt(joints, bone),
        );
        // Takes only x and y from a joint and puts the point beside the leg at z 0. The empty
        // default is there for the type, as a list from `map` may have no such entry.
        const at = ([x = 0, y = 0]: Row = [], out: number, up = 0) => [x + s * out, y + up, 0, 0.011];
        // Two cords, as each has to go with its own bone. Both use the same point at the knee, so
        // they meet while the leg is straight. With a radius of 0.011 they stand out from the
        // trousers: 0.084 + 0.011 = 0.095 at the hip, where the leg has 0.088. The lower one stops
        // 0.1 above the foot joint, clear of the shoe.
        return [
          tag(`${n}UpperLeg`, cord(piping, [at(hip, 0.084, -0.06), at(knee, 0.076)], { sides: 8 })),
          tag(`${n}LowerLeg`, cord(piping, [at(knee, 0.076), at(foot, 0.067, 0.1)], { sides: 8 })),
        ];
      }),
      shoes(joints, shoe, sole, { w: 0.092, l: 0.29, thick: 0.055, toe: cyan }),
    ),
  );
}

/** An old television with good taste in parkas. */
function urbanTv(): Figure {
  // The head joint at 1.335 is the underside of the television, whose middle is at 1.485 and whose
  // height is 0.3. So the case nods from its base.
  const joints = tallBones({
    hip: 0.75,
    hipX: 0.085,
    neck: 1.3,
    head: 1.335,
    shoulder: 1.2,
    shoulderX: 0.14,
    arm: [0.19, 0.18],
  });
  const box = paint('Case', '#ffe9cc');
  const trim = paint('CaseTrim', '#ff8552');
  const glass = paint('Screen', '#2a2048', { roughness: 0.15 });
  const lamp = paint('Eye', '#ffd9a0', { glows: true });
  const metal = paint('Antenna', '#b9b2cb', { roughness: 0.35 });
  const parka = paint('Parka', '#5f8a5c');
  const lining = paint('Lining', '#f2b84a');
  const hoodie = paint('Hoodie', '#4a4378');
  const pants = paint('Cargos', '#6b5f9c');
  const shoe = paint('Shoe', '#fff1e0');
  const sole = paint('Sole', '#ff8552');
  const hand = paint('Gloves', '#ffe9cc');
  // Middle, full width, height and depth, then the rounding. The front is at 0.015 + 0.13 = 0.145,
  // and the screen, knobs and slots are fitted to that depth.
  const tv = slab(0, 1.485, 0.015, 0.38, 0.3, 0.26, 0.07);
  const torso = hemmed([
    [0.62, 0.205, 0.165],
    [0.65, 0.228, 0.185],
    [0.8, 0.222, 0.18],
    [1.08, 0.192, 0.157],
    [1.2, 0.15, 0.13],
    [1.31, 0.09, 0.085],
  ]);
  // The hole for the glass, with the same middle, width and height as the glass itself, so the two
  // have to change together. With 0.03 it reaches from z 0.08 to 0.18, right through the front of
  // the case.
  const screen = (z: number) => slab(-0.035, 1.485, 0.1 + z, 0.25, 0.215, 0.1, 0.05);
  // The glass ends at z 0.125, which is 0.02 behind the case, so a frame remains; a flat ball
  // makes it bulge to 0.135. Eyes and mouth have depths of 0.132 to 0.135 to lie on that bulge.
  // The ball under the case is melted to it and closes the gap to the neck.
  return sized(
    1.76,
    figure(
      'urban-tv',
      joints,
      tag(
        'head',
        clay(box, melt(0.01, carve(0.012, tv, screen(0.03)), ball(0, 1.335, 0, 0.07, 0.03, 0.07)), 0.012),
        clay(
          glass,
          melt(
            0.01,
            slab(-0.035, 1.485, 0.085, 0.25, 0.215, 0.08, 0.045),
            ball(-0.035, 1.485, 0.1, 0.1, 0.08, 0.035),
          ),
          0.012,
        ),
        both(s => [
          egg(lamp, [-0.035 + s * 0.055, 1.5, 0.133], [0.014, 0.025, 0.006]),
          cord(metal, [
            [s * 0.02, 1.63, -0.02, 0.008],
            [s * 0.13, 1.745, -0.05, 0.005],
          ]),
          egg(trim, [s * 0.135, 1.75, -0.051], [0.013]),
        ]),
        cord(
          lamp,
          [
            [-0.07, 1.447, 0.132, 0.0055],
            [-0.035, 1.432, 0.135, 0.0055],
            [0, 1.447, 0.132, 0.0055],
          ],
          { sides: 8 },
        ),
        [1.55, 1.495].map((y, _i) =>
          cord(
            trim,
            [
              [0.14, y, 0.13, 0.024],
              [0.14, y, 0.16, 0.021],
            ],
            { blunt: true },
          ),
        ),
        [1.44, 1.42, 1.4].map(y =>
          cord(
            trim,
            [
              [0.12, y, 0.143, 0.005],
              [0.16, y, 0.143, 0.005],
            ],
            { sides: 6 },
          ),
        ),
        clay(
          trim,
          rope([
            [-0.05, 1.635, -0.02, 0.022],
            [0.05, 1.635, -0.02, 0.022],
          ]),
          0.01,
        ),
      ),
      tag(
        'chest',
        loft(parka, torso),
        front(hoodie, lining, torso, { from: 0.64, to: 1.3, wide: 0.04, neck: 0.075, edge: 0.012 }),
        clay(
          parka,
          melt(
            0.03,
            rope([
              [-0.055, 1.235, 0.135, 0.022],
              [-0.115, 1.275, 0.08, 0.04],
              [-0.15, 1.295, -0.05, 0.052],
              [0, 1.285, -0.15, 0.064],
              [0.15, 1.295, -0.05, 0.052],
              [0.115, 1.275, 0.08, 0.04],
              [0.055, 1.235, 0.135, 0.022],
            ]),
          ),
          0.016,
        ),
        both(s => [
          coat(lining, barrel(torso), slab(s * 0.13, 0.79, 0.15, 0.095, 0.11, 0.16, 0.02), 0.008, 0.011),
        ]),
      ),
      arms(joints, parka, [0.074, 0.07, 0.064], hand, { cuff: lining }),
      tag('hips', egg(pants, [0, 0.75, 0], [0.16, 0.11, 0.125])),
      legs(joints, pants, [0.094, 0.09, 0.074], { hem: 0.15, cuff: hoodie }),
      eachSide((n, s) =>
        tag(`${n}UpperLeg`, clay(hoodie, slab(s * 0.168, 0.5, 0, 0.03, 0.12, 0.1, 0.014), 0.012)),
      ),
      shoes(joints, shoe, sole, { w: 0.095, l: 0.3, thick: 0.055 }),
    ),
  );
}

/** Reads the same from both sides: bell hair, bell coat, two rows of buttons. The tall, quiet one. */
function anna(): Figure {
  // The longest trunk and a neck at 1.4, while the hip stays at 0.74: the height comes from the
  // body above the legs.
  const joints = tallBones({
    hip: 0.74,
    hipX: 0.075,
    neck: 1.4,
    head: 1.44,
    shoulder: 1.31,
    shoulderX: 0.125,
    arm: [0.2, 0.19],
  });
  const skin = tone('#c98e66');
  const hair = paint('Hair', '#4b3a78');
  const coatColor = paint('Coat', '#d8607c');
  const edge = paint('CoatEdges', '#a83a5c');
  const scarf = paint('Scarf', '#ffe3b8');
  const gold = paint('Gold', '#f5c24a', { roughness: 0.35 });
  const tights = paint('Tights', '#4b3a63');
  const boot = paint('Boots', '#8a4632');
  const sole = paint('Sole', '#5a2c24');
  // About half the radius of most heads here, which makes her look tall.
  const head = skull(1.545, 0.115, { z: -0.005 });
  // The bell: from 0.3 near the hem to 0.07 at the neck, without a waist. The hem at 0.48 is well
  // below the hip, so nothing has to fill the space between the legs.
  const torso = hemmed([
    [0.48, 0.28, 0.245],
    [0.51, 0.3, 0.262],
    [0.72, 0.252, 0.218],
    [0.97, 0.198, 0.168],
    [1.2, 0.16, 0.134],
    [1.3, 0.138, 0.117],
    [1.4, 0.07, 0.068],
  ]);
  // Crown and wide lower part are melted, then combed, and the opening for the face is cut last,
  // so the grooves run right up to its edge. The comb has its own centre and radius, as the bell
  // is much wider than the skull; these numbers don't follow `head`.
  const bell = carve(
    0.025,
    combed(
      { R: 0.15, y: 1.56, z: -0.02 },
      melt(0.03, ball(0, 1.58, -0.015, 0.135, 0.12, 0.13), ball(0, 1.475, -0.05, 0.225, 0.105, 0.14)),
      { n: 24, deep: 0.05, pitch: 1.57 },
    ),
    melt(0.03, ball(0, 1.53, 0.15, 0.112, 0.094, 0.15), ball(0, 1.4, 0.09, 0.11, 0.1, 0.15)),
  );
  // The top of the hair is at 1.58 + 0.12 = 1.7, the height given here. The buttons are mirrored
  // at 0.055 and take their depth from `reach`, so both rows stay on the coat as it widens
  // downwards.
  return sized(
    1.7,
    figure(
      'anna',
      joints,
      tag(
        'head',
        headOf(head, skin),
        clay(hair, bell, 0.0095),
        both(s => egg(gold, [s * 0.113, 1.475, 0.075], [0.013, 0.013, 0.008])),
        face(head, { skin, brow: hair, lash: hair, eye: 1.25, mouth: 'small' }),
      ),
      tag(
        'chest',
        loft(coatColor, torso),
        clay(
          scarf,
          melt(
            0.02,
            rope([
              [-0.1, 1.385, 0.04, 0.05],
              [-0.08, 1.4, -0.07, 0.05],
              [0.08, 1.4, -0.07, 0.05],
              [0.1, 1.385, 0.04, 0.05],
              [0, 1.36, 0.1, 0.052],
              [-0.1, 1.385, 0.04, 0.05],
            ]),
            rope([
              [0.04, 1.35, 0.12, 0.04],
              [0.07, 1.24, 0.145, 0.044],
              [0.075, 1.12, 0.165, 0.042],
            ]),
          ),
          0.015,
        ),
        seam(edge, torso, [
          [0, 1.3, 0.006],
          [0, 1.1, 0.006],
          [0, 0.8, 0.007],
          [0, 0.6, 0.007],
          [0, 0.5, 0.006],
        ]),
        [1.04, 0.9, 0.76].flatMap(y =>
          both(s => egg(gold, [s * 0.055, y, reach(torso, s * 0.055, y)], [0.018, 0.018, 0.01])),
        ),
        hoop(edge, 0.493, 0.268, 0.23, 0.022),
      ),
      arms(joints, coatColor, [0.062, 0.06, 0.066], skin, { hand: 0.046, cuff: edge }),
      legs(joints, tights, [0.075, 0.062, 0.05], { hem: 0.15 }),
      shoes(joints, boot, sole, { w: 0.068, l: 0.24, thick: 0.035, shaft: 0.2, r: 0.058 }),
    ),
  );
}

/** A crow of means: tailcoat with real tail, pockets full of shiny finds. */
function crowley(): Figure {
  // The hip at 0.6 is repeated by the egg of the trousers, and the ankle at 0.06 leaves room for
  // bare feet, which are modelled below in place of shoes.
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
  const cheek = paint('Cheeks', '#bcc5f6');
  const beak = paint('Beak', '#3d4064', { roughness: 0.4 });
  const coatColor = paint('Tailcoat', '#8a4f8f');
  const vest = paint('Waistcoat', '#f2b84a');
  const shirt = paint('Shirt', '#fff4e4');
  const gold = paint('Treasures', '#ffd35c', { roughness: 0.25 });
  const silver = paint('Silver', '#e4e0f2', { roughness: 0.25 });
  const pants = paint('Trousers', '#4b4a8a');
  const foot = paint('Feet', '#ffb347');
  const round = skull(1.33, 0.215);
  // The hem at 0.56 is just below the hip; the coat's length behind comes from the blades of the
  // tail.
  const torso = tallTorso(0.56, 1.11, 0.185);
  // A broad lower ball gives full cheeks. Only the solid is replaced: the measures for placing the
  // face still come from the skull, so moving these balls doesn't move the eyes sideways or up.
  const head = {
    ...round,
    solid: melt(0.08, ball(0, 1.355, -0.005, 0.222, 0.215, 0.215), ball(0, 1.25, 0.035, 0.185, 0.145, 0.175)),
  };
  // Each row is a root, a length and a lift, from the forehead to the nape, where the lift turns
  // negative. The root is sunk into the head by 0.03 so that no gap opens. The first feather
  // starts at y 1.52 and z 0.08 and ends at 1.618 and -0.08.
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
  // The face is put on the head grown by 0.003, the same number as the coat of the cheeks, so the
  // eyes lie on the pale patches and are not covered by them. The tail has three blades on each
  // side, the inner one in the shiny colour, and belongs to the hips, so it doesn't swing with the
  // legs or chest.
  return sized(
    1.6,
    figure(
      'crowley',
      joints,
      tag(
        'head',
        clay(plume, melt(0.012, head.solid, ...crest), 0.016),
        coat(
          cheek,
          head.solid,
          melt(0.03, twin(ball(0.078, 1.262, 0.2, 0.082, 0.098, 0.14)), ball(0, 1.21, 0.2, 0.07, 0.05, 0.14)),
          0.003,
        ),
        clay(
          beak,
          melt(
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
          ),
          0.008,
        ),
        face(head, {
          nose: 0,
          mouth: 'none',
          x: 0.31,
          y: -0.33,
          eye: 1.1,
          blush: '#ff8fb0',
          brow: plume,
          lift: 0.24,
          on: grow(0.003, head.solid),
        }),
      ),
      tag(
        'chest',
        loft(coatColor, torso),
        front(vest, coatColor, torso, { from: 0.6, to: 1.1, wide: 0.05, neck: 0.085, edge: 0.012 }),
        coat(shirt, barrel(under(torso, -0.004)), ball(0, 1.06, 0.12, 0.05, 0.07, 0.09), 0.003),
        both(s =>
          blade(
            vest,
            [
              [0, 1.075, 0.105],
              [s * 0.045, 1.08, 0.12],
              [s * 0.08, 1.07, 0.1],
            ],
            0.03,
            { thick: 0.4 },
          ),
        ),
        collar(coatColor, 1.1, 0.12, 0.034, 0.1),
        [0.9, 0.82, 0.74].map(y => egg(gold, [0, y, reach(torso, 0, y) + 0.003], [0.012])),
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
        cord(silver, [
          [-0.12, 0.8, 0.125, 0.007],
          [-0.125, 0.9, 0.125, 0.007],
        ]),
        egg(silver, [-0.126, 0.92, 0.125], [0.017, 0.024, 0.009]),
        coat(
          coatColor,
          barrel(under(torso, -0.01)),
          twin(slab(0.125, 0.78, 0.12, 0.085, 0.07, 0.14, 0.015)),
          0.01,
          0.01,
        ),
      ),
      both(s =>
        tag(
          'hips',
          [0, 1, 2].map(i =>
            blade(
              i ? coatColor : sheen,
              [
                [s * (0.03 + i * 0.035), 0.72, -0.13],
                [s * (0.05 + i * 0.05), 0.5, -0.2 + i * 0.02],
                [s * (0.06 + i * 0.055), 0.3 + i * 0.04, -0.25 + i * 0.03],
              ],
              0.055,
              { face: [0, 0, -1], thick: 0.18, fat: 0.6 },
            ),
          ),
        ),
      ),
      arms(joints, coatColor, [0.06, 0.06, 0.064], plume, { cuff: sheen }),
      tag('hips', egg(pants, [0, 0.6, 0], [0.15, 0.1, 0.12])),
      legs(joints, pants, [0.08, 0.07, 0.05], { hem: 0.19, lower: pants, cuff: sheen }),
      eachSide((n, s) => {
        const [x] = jointAt(joints, `${n}Foot`);
        // Three toes and a hind one are melted together and then cut with `above(0)`: a rope of
        // radius 0.034 at y 0.03 would reach 0.004 into the floor. The cut gives a flat sole. `s *
        // 0.1` turns the toes slightly outwards on both feet.
        return tag(
          `${n}Foot`,
          cord(foot, [
            [x, 0.22, 0, 0.026],
            [x, 0.04, 0, 0.026],
          ]),
          clay(
            foot,
            common(
              0.008,
              melt(
                0.02,
                ...[-0.5, 0, 0.5].map(a =>
                  rope([
                    [x, 0.03, -0.01, 0.034],
                    [x + sin(a + s * 0.1) * 0.13, 0.022, cos(a) * 0.14, 0.026],
                  ]),
                ),
                rope([
                  [x, 0.03, 0, 0.03],
                  [x, 0.022, -0.075, 0.02],
                ]),
              ),
              above(0),
            ),
            0.011,
          ),
        );
      }),
    ),
  );
}

/** A koi who came ashore for the evening: fins at her ears and sleeves, petals of fins for a skirt. */
function ladyKoi(): Figure {
  // Long legs: the hip is at 0.82. The petals start at 0.95 and hang past it, so they take the
  // place of an egg at the hips.
  const joints = tallBones({
    hip: 0.82,
    hipX: 0.072,
    neck: 1.345,
    head: 1.38,
    shoulder: 1.25,
    shoulderX: 0.115,
    arm: [0.19, 0.18],
  });
  const skin = tone('#f6d9c4');
  const pearl = paint('Hair', '#fff6ee');
  const red = paint('Vermilion', '#f0562f');
  const navy = paint('Ink', '#35406e');
  const gold = paint('Gold', '#f5c24a', { roughness: 0.35 });
  const silk = paint('Silk', '#fff1e4');
  const fin = paint('Fins', '#ffb08f');
  const head = skull(1.47, 0.13, { z: 0.01 });
  const torso = hemmed([
    [0.84, 0.15, 0.128],
    [0.86, 0.155, 0.13],
    [0.98, 0.13, 0.112],
    [1.14, 0.138, 0.115],
    [1.25, 0.12, 0.102],
    [1.345, 0.062, 0.06],
  ]);
  // Both sides start at the same parting, -0.15, a little off the middle, so the halves differ:
  // the second point is at 0.4 on one side and -0.6 on the other.
  const part = (s: number) => [
    lock(
      head,
      [-0.15, 1.1, 1.02, 0.2],
      [s * 0.5 - 0.1, 0.7, 1.1, 0.27],
      [s * 1.05, 0.25, 1.13, 0.2],
      [s * 1.3, -0.3, 1.1, 0.05],
    ),
  ];
  // One solid for cap, side locks and the two balls of the bun. The red and dark patches are coats
  // on this same solid, so they follow every groove of the comb.
  const hair = melt(
    0.012,
    combed(head, hairCap(head, { front: 0.42, thick: 0.12 }), { n: 19, deep: 0.03 }),
    ...part(1),
    ...part(-1),
    ball(0, 1.6, -0.05, 0.1, 0.085, 0.1),
    ball(0, 1.665, -0.07, 0.062, 0.05, 0.06),
  );
  // A point relative to a joint. The fins on the sleeves are built from elbow and hand this way,
  // so they follow other arm lengths.
  const near = (bone: string, dx: number, dy: number, dz: number) => {
    const [x, y, z] = jointAt(joints, bone);
    return [x + dx, y + dy, z + dz];
  };
  const petals = Array.from({ length: 10 }, (_, i) => {
    // Shifted by half a step: the first petal is at 18 degrees and the last at 342, so the middle
    // of the front is a gap between two petals.
    const around = ((i + 0.5) * PI) / 5;
    // 0 right in front and 1 right behind. Petals 0 and 9 get 0.02, petals 4 and 5 get 0.98.
    const back = (1 - cos(around)) / 2;
    // Depth is 0.9 of the width, so the ring of petals fits the oval waist.
    const at = (out: number, y: number) => [sin(around) * out, y, cos(around) * out * 0.9];
    // Petals behind are longer, wider and stand out more: their tips come to about y 0.4, those in
    // front to about 0.6, like a train. The list has nine colours, so the tenth petal falls back
    // to red and matches its neighbour at the front, petal 0.
    return blade(
      [red, silk, fin, red, silk, fin, red, fin, silk][i] ?? red,
      [at(0.115, 0.95), at(0.225, 0.78 - back * 0.05), at(0.25 + back * 0.12, 0.6 - back * 0.2)],
      0.1 + back * 0.03,
      { face: [sin(around), 0.3, cos(around)], thick: 0.1, fat: 0.66, cup: -0.25 },
    );
  });
  // The belt is a dark stripe with a gold one on it, which gets 0.015 where the dark one has 0.01,
  // so it stays on top. The fins of the sleeves belong to the lower arm, although their tips hang
  // beside the hand, so bending the wrist leaves them in place.
  return sized(
    1.7,
    figure(
      'lady-koi',
      joints,
      tag(
        'head',
        headOf(head, skin),
        mane(pearl, head, hair, 0.0095),
        coat(red, hair, ball(0.06, 1.63, 0.02, 0.085, 0.07, 0.12), 0.006),
        coat(red, hair, ball(-0.13, 1.52, -0.06, 0.07, 0.07, 0.09), 0.006),
        coat(navy, hair, ball(0.075, 1.475, -0.13, 0.055, 0.045, 0.06), 0.006),
        both(s => [
          blade(
            fin,
            [
              [s * 0.12, 1.475, -0.02],
              [s * 0.2, 1.525, -0.05],
              [s * 0.275, 1.56, -0.09],
            ],
            0.058,
            { face: [0, 0.2, 1], fat: 0.62, thick: 0.12 },
          ),
          blade(
            red,
            [
              [s * 0.12, 1.455, -0.02],
              [s * 0.19, 1.45, -0.04],
              [s * 0.24, 1.43, -0.06],
            ],
            0.04,
            { face: [0, 0.2, 1], fat: 0.62, thick: 0.14 },
          ),
          egg(gold, [s * 0.128, 1.41, 0.03], [0.01, 0.017, 0.01]),
        ]),
        cord(gold, [
          [-0.16, 1.66, -0.06, 0.006],
          [0.15, 1.62, -0.06, 0.006],
        ]),
        egg(red, [0.16, 1.618, -0.06], [0.018]),
        face(head, { skin, brow: navy, lash: navy, eye: 1.25, mouth: 'small', y: -0.07 }),
      ),
      tag(
        'chest',
        loft(silk, torso),
        coat(red, barrel(torso), ball(-0.09, 1.2, 0.09, 0.075, 0.085, 0.1), 0.003),
        coat(navy, barrel(torso), ball(0.1, 1.12, 0.08, 0.045, 0.04, 0.08), 0.003),
        both(s =>
          cord(
            s > 0 ? red : silk,
            [
              [s * 0.008, 1.345, -0.062, 0.024],
              [s * 0.066, 1.345, -0.02, 0.026],
              [s * 0.062, 1.3, 0.07, 0.026],
              [s * 0.01, 1.18, 0.118, 0.024],
              [s * -0.05, 1.08, 0.118, 0.02],
            ],
            { flat: 0.55 },
          ),
        ),
        stripe(navy, torso, 0.94, 1.07, 0.01),
        stripe(gold, torso, 0.99, 1.015, 0.015),
        egg(gold, [0, 1.003, 0.135], [0.026, 0.026, 0.012]),
      ),
      tag('hips', petals),
      arms(joints, silk, [0.054, 0.066, 0.09], skin, { hand: 0.045, cuff: red }),
      eachSide((n, s) =>
        tag(
          `${n}LowerArm`,
          blade(
            fin,
            [
              near(`${n}LowerArm`, s * 0.02, 0, -0.04),
              near(`${n}Hand`, s * 0.05, 0.03, -0.08),
              near(`${n}Hand`, s * 0.08, -0.17, -0.1),
            ],
            0.07,
            { face: [s, 0, 0.3], fat: 0.66, thick: 0.1 },
          ),
        ),
      ),
      legs(joints, navy, [0.075, 0.064, 0.052], { hem: 0.1 }),
      shoes(joints, red, gold, { w: 0.068, l: 0.235, thick: 0.05, shaft: 0.13 }),
    ),
  );
}

/**
 * Holds the functions and not their results, so a figure is built when its entry is called. The
 * functions are not exported, so a new figure can only be reached from outside once it is listed
 * here.
 */
export const STYLISH = [
  cyberpal,
  blob,
  shiro,
  kate,
  cursedAmy,
  stitchWitch,
  sportTv,
  urbanTv,
  anna,
  crowley,
  ladyKoi,
];
