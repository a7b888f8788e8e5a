/*
 * Models eight short-limbed characters out of joints, solids and coloured pieces. A character's
 * function sets up its joints, then a skull and a torso profile, and hands pieces tagged with
 * joint names to figure, whose result goes through sized. The positions are plain numbers in one
 * space, with y up, the face towards +z and the sides mirrored in x, so a hat or an eye does not
 * follow when a skull is moved. Pieces placed with onFace or reach do follow, since these look up
 * the surface. The functions share no state and can be called in any order.
 */
import {
  arms,
  eachSide,
  type Figure,
  figure,
  hemmed,
  type Joints,
  legs,
  shoes,
  sized,
  skeleton,
  under,
} from './body.ts';
import {
  combed,
  ears,
  face,
  hairCap,
  headOf,
  hood,
  INK,
  line,
  lock,
  mane,
  neck,
  onFace,
  over,
  pointed,
  puff,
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
  common,
  grow,
  melt,
  pressed,
  type Row,
  rope,
  slab,
  solid,
  twin,
} from './solids.ts';

const { abs, max, hypot, sin, cos } = Math;

/** Half head, short limbs. */
const shortBones = (more: Partial<Parameters<typeof skeleton>[0]> = {}) =>
  skeleton({
    hip: 0.26,
    hipX: 0.085,
    footX: 0.1,
    ankle: 0.05,
    shoulder: 0.6,
    shoulderX: 0.165,
    arm: [0.105, 0.095],
    neck: 0.67,
    head: 0.69,
    ...more,
  });
/** The same joints with one for a tail, which leads through points [x, y, z, radius]. */
const withTail = (joints: Joints, way: readonly Row[], bone = 'tail'): Joints => ({
  ...joints,
  [bone]: way[0]?.slice(0, 3) ?? [],
  [`${bone}End`]: [0, 1, 2].map(axis => way.reduce((sum, at) => sum + (at[axis] ?? 0), 0) / way.length),
});
/**
 * Rows are height, half width and half depth, from the hem up. The lowest row is drawn in by 0.03,
 * so w = 0.2 starts at 0.17 and reaches 0.2 a little higher. The upper heights are fixed, so hem +
 * 0.13 must stay below 0.48 for the rows to keep climbing: a hem of 0.3 gives 0.3, 0.33, 0.43,
 * 0.48.
 */
const shortTorso = (hem = 0.2, w = 0.19) =>
  hemmed([
    [hem, w - 0.03, w * 0.72],
    [hem + 0.03, w, w * 0.86],
    [hem + 0.13, w, w * 0.86],
    [0.48, w * 0.88, w * 0.78],
    [0.59, w * 0.7, w * 0.64],
    [0.68, w * 0.42, w * 0.42],
  ]);

/** A seedling of a boy: leaves for hair, two new ones on top, a flower pot for shorts. */
function leafBoy(): Figure {
  // The legs stand closer than the usual 0.085 and 0.1 because they come out of the flower pot:
  // 0.068 plus the 0.055 given to legs is 0.123, within the 0.146 of the pot's floor.
  const joints = shortBones({ hipX: 0.068, footX: 0.09 });
  const skin = tone('#c98e66');
  const leaf = paint('Leaf', '#74b552');
  const shade = paint('LeafShade', '#4f8a3f');
  const young = paint('LeafYoung', '#bfe06a');
  const pot = paint('Pot', '#d9714a');
  const rim = paint('PotRim', '#ee9468');
  const tee = paint('Shirt', '#fff1d6');
  const sock = paint('Tights', '#5f9a52');
  const shoe = paint('Shoe', '#8a5636');
  const sole = paint('Sole', '#5f3a28');
  const head = skull(0.985, 0.31);
  // The shirt ends at 0.3, below the pot's rim at about 0.41, so the waist shows no gap.
  const torso = shortTorso(0.3, 0.165);
  // One leaf, running from the crown at pitch 1.5 down to just below end, widest about halfway and
  // closing to a point. Keeping only what it has in common with the head grown by t makes it a
  // thin shell over the skull. The pitches must keep falling, which holds while end is below 0.46:
  // for 0.42 they are 0.66, 0.64, 0.5 and 0.38.
  const petal = (yaw: number, end: number, t: number, w: number) =>
    common(
      0.012,
      grow(t, head.solid),
      lock(
        head,
        [yaw, 1.5, 1, 0.1],
        [yaw, 1.1, 1, w],
        [yaw, (0.9 + end) / 2, 1, w * 1.05],
        [yaw, end + 0.22, 1, w * 0.5],
        [yaw, end + 0.08, 1, w * 0.18],
        [yaw, end - 0.04, 1, 0.008],
      ),
    );
  // Seven leaves go round the head, short at the front (0.42) and long at the nape (-0.5). The
  // thickness switches between 0.024 and 0.037, so that neighbours overlap as layers, except for
  // the last and the first, which are both thin. The small melt of 0.004 keeps their edges
  // visible; a larger one would blur them into a cap. The shift of 0.12 turns the whole ring a
  // little off centre.
  const cap = melt(
    0.004,
    ...[
      [0, 0.42],
      [0.92, 0.28],
      [1.8, -0.15],
      [2.7, -0.5],
      [-2.7, -0.5],
      [-1.8, -0.15],
      [-0.92, 0.28],
    ].map(([a = 0, end = 0], i) => petal(a + 0.12, end, i % 2 ? 0.037 : 0.024, 0.38)),
  );
  // A darker cap lies beneath the leaves, so gaps between them show green and not skin. Both young
  // leaves start at (0, 1.3, 0.01), inside the stalk that ends at 1.31. The last row of the pot's
  // rim steps back from 0.415 to 0.41 while narrowing, which turns the edge inwards as a lip.
  return sized(
    1.35,
    figure(
      'leaf-boy',
      joints,
      tag(
        'head',
        headOf(head, skin),
        ears(head, skin),
        mane(shade, head, hairCap(head, { thick: 0.03, front: 0.62, nape: -0.42 })),
        mane(leaf, head, cap, 0.014),
        cord(shade, [
          [0, 1.27, 0, 0.022],
          [0.005, 1.31, 0.005, 0.016],
        ]),
        blade(
          young,
          [
            [0, 1.3, 0.01],
            [0.12, 1.335, 0.05],
            [0.24, 1.25, 0.08],
          ],
          0.07,
          { face: [0, 1, 0.5] },
        ),
        blade(
          young,
          [
            [0, 1.3, 0.01],
            [-0.09, 1.325, 0.03],
            [-0.19, 1.25, 0.05],
          ],
          0.055,
          { face: [0, 1, 0.5] },
        ),
        face(head, { skin, brow: shade, mouth: 'open' }),
      ),
      tag('chest', loft(tee, torso), hoop(leaf, 0.675, 0.09, 0.085, 0.026)),
      arms(joints, tee, [0.055, 0.053, 0.05], skin, { hand: 0.045 }),
      tag(
        'stiff hips',
        loft(pot, [
          [0.15, 0.001],
          // Deep enough for legs that walk.
          [0.15, 0.146, 0.168],
          [0.17, 0.156, 0.176],
          [0.3, 0.18, 0.18],
          [0.37, 0.192, 0.179],
        ]),
        loft(
          rim,
          [
            [0.335, 0.18, 0.16],
            [0.34, 0.202, 0.184],
            [0.4, 0.214, 0.194],
            [0.415, 0.2, 0.18],
            [0.41, 0.17, 0.15],
          ],
          { steps: 3 },
        ),
      ),
      legs(joints, sock, [0.055, 0.046, 0.05], { hem: 0.08 }),
      shoes(joints, shoe, sole, { w: 0.075, l: 0.2, thick: 0.028, shaft: 0.1 }),
    ),
  );
}

/** She laughs first. Two great puffs of curls, a marigold pinafore, teal ribbons and boots. */
function juanita(): Figure {
  const joints = shortBones();
  const skin = tone('#a86c49');
  const hair = paint('Hair', '#43242e');
  const dress = paint('Dress', '#f2b63c');
  const tee = paint('Shirt', '#fff1e0');
  const coral = paint('Stripes', '#ef6f5c');
  const bow = paint('Ribbons', '#2f9c94');
  const sole = paint('Sole', '#fff1e0');
  const head = skull(1.0, 0.315);
  // The shirt's hem at 0.3 is hidden by the skirt, which reaches up to 0.43.
  const torso = shortTorso(0.3, 0.16);
  // A strand for one side, s being 1 or -1. It starts beside the middle at yaw 0.06 and sweeps out
  // to 1.2 while sinking from pitch 1.2 to 0.2. The two strands start at a width of 0.14, more
  // than the distance between them, so they join at the parting when melted.
  const bang = (s: number) =>
    lock(
      head,
      [s * 0.06, 1.2, 1, 0.14],
      [s * 0.42, 0.86, 1.05, 0.2],
      [s * 0.85, 0.52, 1.06, 0.17],
      [s * 1.2, 0.2, 1.03, 0.05],
    );
  // The signs of x send one loop of a ribbon outwards and the other inwards from the knot at
  // 0.335: 0.06 leads to 0.395 and 0.449, -0.05 to 0.285 and 0.24. On the skirt, five petals a
  // step of 1.2566 apart make one full turn of 6.283 around (0.07, 0.29); the first is at (0.07,
  // 0.312). The pinafore's straps are drawn twice, with -1 for the run down the back.
  return sized(
    1.35,
    figure(
      'juanita',
      joints,
      tag(
        'head',
        headOf(head, skin),
        mane(
          hair,
          head,
          melt(0.012, combed(head, hairCap(head, { front: 0.5, nape: -0.7 }), { n: 17 }), bang(1), bang(-1)),
        ),
        both(s => [
          puff(hair, [s * 0.43, 0.99, -0.04], 0.165),
          [
            [0.06, 1.14],
            [-0.05, 1.17],
          ].map(([x = 0, y = 0], i) =>
            blade(
              bow,
              [
                [s * 0.335, 1.115, 0.06],
                [s * (0.335 + x), y, 0.1],
                [s * (0.335 + x * 1.9), y - (i ? 0.01 : 0.04), 0.09],
              ],
              0.05,
              { thick: 0.3, fat: 0.6 },
            ),
          ),
          egg(bow, [s * 0.335, 1.115, 0.075], [0.025]),
        ]),
        face(head, { skin, brow: hair, lash: hair, mouth: 'open' }),
      ),
      tag(
        'chest',
        loft(tee, torso),
        [0.46, 0.51, 0.56, 0.61].map(y => stripe(coral, torso, y, y + 0.022)),
        hoop(tee, 0.675, 0.088, 0.084, 0.024),
        coat(dress, barrel(torso), slab(0, 0.475, 0.15, 0.15, 0.14, 0.3, 0.03), 0.009),
        both(s => [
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
          egg(coral, [s * 0.058, 0.52, reach(torso, 0.058, 0.52) + 0.012], [0.012, 0.012, 0.007]),
        ]),
      ),
      arms(joints, tee, [0.055, 0.053, 0.05], skin, { hand: 0.045, cuff: coral }),
      tag(
        'hips',
        loft(
          dress,
          hemmed([
            [0.17, 0.2, 0.18],
            [0.19, 0.21, 0.19],
            [0.33, 0.18, 0.16],
            [0.41, 0.166, 0.143],
            [0.43, 0.15, 0.13],
          ]),
          { folds: [9, 0.03, 0.7], sides: 54, steps: 3 },
        ),
        hoop(dress, 0.418, 0.162, 0.14, 0.011, { tall: 1.4, sides: 28 }),
        [0, 1, 2, 3, 4].map(i =>
          egg(
            coral,
            [0.07 + sin(i * 1.2566) * 0.022, 0.29 + cos(i * 1.2566) * 0.022, 0.162],
            [0.016, 0.016, 0.008],
            [],
            12,
          ),
        ),
        egg(sole, [0.07, 0.29, 0.167], [0.012, 0.012, 0.008], [], 12),
      ),
      legs(joints, skin, [0.064, 0.06, 0.056], { hem: 0.07 }),
      shoes(joints, bow, sole, { w: 0.075, l: 0.2, thick: 0.03, shaft: 0.1 }),
    ),
  );
}

/** A child who looks out of a frog, in rubber boots, ready for any puddle. */
function frogEnjoyer(): Figure {
  const joints = shortBones();
  const skin = tone('#f1c7a6');
  const frog = paint('Frog', '#7cc653');
  const deep = paint('FrogDark', '#57a03c');
  const belly = paint('Belly', '#eaf5b8');
  const white = paint('FrogEye', '#fffbe8');
  const black = paint('FrogPupil', INK, { roughness: 0.2 });
  const boot = paint('Boots', '#ffb938');
  const sole = paint('Sole', '#e8912e');
  const hair = paint('Hair', '#8a5230');
  const head = skull(0.995, 0.295);
  const torso = shortTorso(0.18, 0.2);
  // Kept by name because the nostrils need it as well: onFace is given the hood, so they land on
  // its surface and not on the face beneath.
  const h = hood(head, { thick: 0.13, wide: 0.86, tall: 0.7, low: -0.16 });
  // Bulges for the frog's eyes, mirrored to both sides and melted into the hood. They reach
  // forward to z = 0.06 + 0.098 = 0.158, and the white discs at 0.142 and the pupils at 0.172 are
  // set by hand to match. Move or resize the bulges and those must move too.
  const bumps = twin(ball(0.205, 1.255, 0.06, 0.098));
  // The buttons come forward by 0.013 a step, 0.15, 0.163 and 0.176, to keep up with the belly as
  // it widens downwards. The egg at the hips spans heights 0.15 to 0.35 and so closes the torso
  // from below, whose hem is at 0.18.
  return sized(
    1.35,
    figure(
      'frog-enjoyer',
      joints,
      tag(
        'head',
        headOf(head, skin),
        mane(frog, head, melt(0.05, h, bumps), 0.016),
        both(s => [
          dot(white, { p: [s * 0.212, 1.268, 0.142], n: [s * 0.12, 0.12, 1] }, 0.068, 0.068, 0.03),
          dot(black, { p: [s * 0.215, 1.27, 0.172], n: [s * 0.12, 0.12, 1] }, 0.03, 0.038, 0.01),
          dot(deep, onFace(head, s * 0.12, 0.82, h), 0.013, 0.009, 0.006),
        ]),
        mane(
          hair,
          head,
          lock(head, [-0.42, 0.5, 0.98, 0.12], [-0.1, 0.5, 1.0, 0.13], [0.22, 0.3, 1.02, 0.03]),
          0.011,
        ),
        face(head, { skin, brow: hair, y: -0.14 }),
      ),
      tag(
        'chest',
        loft(frog, torso),
        coat(belly, barrel(torso), ball(0, 0.36, 0.2, 0.12, 0.15, 0.12), 0.004, 0.012),
        hoop(deep, 0.675, 0.1, 0.094, 0.032),
        [0.5, 0.4, 0.3].map((y, i) => egg(boot, [0, y, 0.15 + i * 0.013], [0.015, 0.015, 0.012])),
      ),
      arms(joints, frog, [0.062, 0.062, 0.064], skin, { hand: 0.045, cuff: deep }),
      tag('hips', egg(deep, [0, 0.25, 0], [0.15, 0.1, 0.13])),
      legs(joints, deep, [0.07, 0.066, 0.06], { hem: 0.1 }),
      shoes(joints, boot, sole, { w: 0.085, l: 0.225, thick: 0.03, shaft: 0.16, r: 0.078 }),
    ),
  );
}

/** A calico who brings luck twice: one tail tipped ginger, one charcoal, a bell on a red quilted waistcoat. */
function twoTails(): Figure {
  // The path of one tail as x, y, z and radius, with s choosing the side. It starts 0.05 off the
  // middle so that the two have separate roots, dips to 0.25 and then rises to 0.74. The joints
  // and the solids are both made from it.
  const way = (s: number) => [
    [s * 0.05, 0.28, -0.14, 0.05],
    [s * 0.2, 0.25, -0.26, 0.055],
    [s * 0.36, 0.36, -0.28, 0.058],
    [s * 0.4, 0.54, -0.25, 0.06],
    [s * 0.3, 0.66, -0.24, 0.055],
    [s * 0.27, 0.74, -0.24, 0.03],
  ];
  // The second call adds to the result of the first, so both pairs of joints are kept. The names
  // have to equal the `${n}Tail` tags further down, and way(1) has to belong to the left there as
  // it does here.
  const joints = withTail(withTail(shortBones(), way(1), 'leftTail'), way(-1), 'rightTail');
  const fur = paint('Fur', '#fff3df');
  const ginger = paint('Ginger', '#f09a4a');
  const coal = paint('Charcoal', '#4b4258');
  const pink = paint('Pink', '#f5a3a8');
  const vest = paint('Vest', '#d8434f');
  const gold = paint('Bell', '#f5c24a', { roughness: 0.3 });
  const dark = paint('Whiskers', '#5a4a55');
  const round = skull(1.01, 0.32, { wide: 1.1 });
  const torso = shortTorso(0.2, 0.185);
  // Spreading round keeps the skull's measures for the helpers that place things by angle, while
  // solid is replaced by one with cheeks and a muzzle melted on. The fur and its patches are made
  // from this solid, so they follow the new shape.
  const head = {
    ...round,
    solid: melt(
      0.12,
      round.solid,
      twin(ball(0.19, 0.91, 0.06, 0.165, 0.13, 0.17)),
      ball(0, 0.92, 0.22, 0.11, 0.08, 0.1),
    ),
  };
  // Called twice for a side, once for the fur and once as the ground for the coloured tip. Both
  // must come from the same path or the tip would part from the tail.
  const tail = (s: number) => rope(way(s), 8);
  // A coat colours the part of a surface that lies inside a second solid. The tip's ball, of
  // radius 0.11 around (0.29, 0.72, -0.24), takes in the last two points of the path but not the
  // one at height 0.54, which is about 0.21 away. Ginger goes with +x and charcoal with -x on ears
  // and tails alike. The feet reach down to 0.05 - 0.06 = -0.01, and above(0) cuts them flat at
  // the floor.
  return sized(
    1.4,
    figure(
      'two-tails',
      joints,
      tag(
        'head',
        clay(fur, head.solid, 0.022),
        neck(head, fur),
        pointed(fur, pink, { at: [0.21, 1.235, 0.0], long: 0.15, wide: 0.095, lean: 0.35 }),
        coat(ginger, head.solid, ball(0.26, 1.27, 0.05, 0.19, 0.2, 0.26), 0.004, 0.016),
        coat(coal, head.solid, ball(-0.3, 1.19, -0.12, 0.17, 0.2, 0.2), 0.004, 0.016),
        both(s =>
          [0, 1].map(k => {
            // The root is looked up on the cheek, so a whisker stays attached if the cheek
            // changes. The far end is set relative to it: the upper one rises by 0.012 and the
            // lower one falls by 0.018, which spreads them.
            const q = onFace(head, s * 0.62, -0.3 - k * 0.12);
            return cord(
              dark,
              [
                [...q.p, 0.005],
                [q.p[0] + s * 0.11, q.p[1] + 0.012 - k * 0.03, q.p[2] + 0.02, 0.003],
              ],
              { sides: 6 },
            );
          }),
        ),
        face(head, { skin: pink, mouth: 'cat', x: 0.4, y: -0.08, nose: 0.9 }),
      ),
      tag(
        'chest',
        loft(fur, torso),
        stripe(vest, torso, 0.235, 0.66, 0.013),
        seam(fur, under(torso, -0.012), [
          [0, 0.655, 0.006],
          [0, 0.45, 0.007],
          [0, 0.24, 0.006],
        ]),
        hoop(vest, 0.67, 0.1, 0.095, 0.03),
        egg(gold, [0, 0.635, 0.13], [0.042]),
        egg(coal, [0, 0.615, 0.167], [0.007, 0.014, 0.006]),
        [0.5, 0.4, 0.3].map(y => egg(gold, [0.032, y, reach(torso, 0.03, y) + 0.013], [0.013, 0.013, 0.009])),
      ),
      arms(joints, fur, [0.058, 0.056, 0.054], fur, { hand: 0.048 }),
      tag('hips', egg(fur, [0, 0.25, 0], [0.15, 0.1, 0.13])),
      eachSide((n, s) =>
        tag(
          `${n}Tail`,
          clay(fur, tail(s), 0.018),
          coat(s > 0 ? ginger : coal, tail(s), ball(s * 0.29, 0.72, -0.24, 0.11), 0.004, 0.012),
        ),
      ),
      legs(joints, fur, [0.072, 0.068, 0.064], { hem: 0.06 }),
      eachSide((n, s) =>
        tag(
          `${n}Foot`,
          clay(fur, common(0.01, ball(s * 0.105, 0.05, 0.035, 0.078, 0.06, 0.105), above(0)), 0.016),
        ),
      ),
    ),
  );
}

/** The scout of the group: toggled coat, knotted scarf, a tail as warm as a blanket. */
function meganTheFox(): Figure {
  // Swings out to -x and back up, swelling from 0.05 to 0.135 before it closes to 0.015 at the
  // tip.
  const way = [
    [0, 0.27, -0.14, 0.05],
    [-0.12, 0.22, -0.26, 0.085],
    [-0.3, 0.27, -0.34, 0.13],
    [-0.42, 0.46, -0.33, 0.135],
    [-0.43, 0.66, -0.28, 0.085],
    [-0.38, 0.79, -0.25, 0.015],
  ];
  // The tail's joint sits at the first point, (0, 0.27, -0.14). Its end is the mean of the six
  // points, about (-0.275, 0.445, -0.267), and not the tip, so changing any point of the path
  // moves it.
  const joints = withTail(shortBones(), way);
  const fur = paint('Fur', '#f08a3e');
  const cream = paint('Cream', '#fff0dc');
  const dark = paint('Socks', '#5a3040');
  const jacket = paint('Coat', '#2f7f7a');
  const trim = paint('CoatTrim', '#fff0dc');
  const scarf = paint('Scarf', '#f5c24a');
  const toggle = paint('Toggles', '#8a5636');
  const round = skull(1.0, 0.315, { wide: 1.06 });
  const torso = shortTorso(0.19, 0.2);
  // Adds tufts at the cheeks and a tapering snout to the skull. The snout's last point reaches to
  // z = 0.385 + 0.036 = 0.421, which is why the nose is placed at 0.418; a longer snout would
  // swallow it.
  const head = {
    ...round,
    solid: melt(
      0.09,
      round.solid,
      twin(
        rope([
          [0.2, 0.92, 0.04, 0.12],
          [0.34, 0.89, 0.03, 0.045],
          [0.4, 0.9, 0.02, 0.012],
        ]),
      ),
      rope([
        [0, 0.945, 0.2, 0.11],
        [0, 0.925, 0.33, 0.058],
        [0, 0.93, 0.385, 0.036],
      ]),
    ),
  };
  const tail = rope(way, 10);
  // The cream mask is a function that is negative inside: below a line in y and in front of z =
  // 0.03. That line is at 0.88 in the middle, 0.925 for |x| from 0.03 to 0.05 and 0.973 at 0.35,
  // so the cream rises to the cheeks with a notch under the nose. Mouth and face are drawn on the
  // head grown by 0.004, the figure also given to the mask, to lie on it. The scarf's ring closes
  // by repeating its first point.
  return sized(
    1.4,
    figure(
      'megan-the-fox',
      joints,
      tag(
        'head',
        clay(fur, head.solid, 0.02),
        neck(head, fur),
        pointed(fur, dark, { at: [0.21, 1.215, -0.01], long: 0.17, wide: 0.105, lean: 0.42 }),
        coat(
          cream,
          head.solid,
          solid([-0.5, 0.6, 0, 0.5, 1.05, 0.6], (x, y, z) =>
            max(y - 0.925 - 0.16 * max(0, abs(x) - 0.05) + 1.5 * max(0, 0.03 - abs(x)), 0.03 - z),
          ),
          0.004,
          0.016,
        ),
        egg(paint('Nose', INK, { roughness: 0.3 }), [0, 0.955, 0.418], [0.034, 0.026, 0.022]),
        line(
          dark,
          head,
          [
            [-0.1, -0.3, 0.014],
            [-0.05, -0.345, 0.017],
            [0, -0.32, 0.016],
            [0.05, -0.345, 0.017],
            [0.1, -0.3, 0.014],
          ],
          { on: grow(0.004, head.solid) },
        ),
        clay(
          fur,
          twin(
            rope([
              [0.02, 1.28, 0.1, 0.04],
              [0.04, 1.24, 0.24, 0.03],
              [0.08, 1.17, 0.29, 0.008],
            ]),
          ),
          0.01,
        ),
        face(head, { nose: 0, x: 0.42, y: -0.02, mouth: 'none', brow: dark, on: grow(0.004, head.solid) }),
      ),
      tag(
        'chest',
        loft(jacket, torso),
        clay(
          scarf,
          melt(
            0.02,
            rope([
              [-0.1, 0.67, 0.05, 0.036],
              [-0.09, 0.68, -0.06, 0.036],
              [0.09, 0.68, -0.06, 0.036],
              [0.1, 0.67, 0.05, 0.036],
              [0.02, 0.645, 0.115, 0.038],
              [-0.1, 0.67, 0.05, 0.036],
            ]),
            rope([
              [0.03, 0.64, 0.12, 0.03],
              [0.075, 0.56, 0.145, 0.034],
              [0.09, 0.5, 0.16, 0.03],
            ]),
          ),
          0.013,
        ),
        seam(trim, torso, [
          [0, 0.5, 0.005],
          [0, 0.35, 0.006],
          [0, 0.215, 0.005],
        ]),
        [0.45, 0.36, 0.27].map(y =>
          cord(toggle, [
            [-0.034, y, reach(torso, 0, y) + 0.006, 0.0135],
            [0.034, y, reach(torso, 0, y) + 0.006, 0.0135],
          ]),
        ),
        hoop(trim, 0.2, 0.182, 0.152, 0.024),
      ),
      arms(joints, jacket, [0.06, 0.06, 0.062], dark, { hand: 0.046, cuff: trim }),
      tag('hips', egg(dark, [0, 0.25, 0], [0.14, 0.1, 0.12])),
      tag(
        'tail',
        clay(fur, tail, 0.02),
        coat(cream, tail, ball(-0.41, 0.76, -0.26, 0.16, 0.17, 0.16), 0.005, 0.016),
      ),
      legs(joints, dark, [0.068, 0.062, 0.056], { hem: 0.07 }),
      shoes(joints, toggle, trim, { w: 0.078, l: 0.21, thick: 0.03, shaft: 0.14, r: 0.07 }),
    ),
  );
}

/** An axolotl who practises magic: frilled gills, a small hat, stars she sewed on herself. */
function ajoMajo(): Figure {
  // Neck and head sit 0.02 lower than usual, to go with the flatter skull centred at 0.94.
  const joints = shortBones({ neck: 0.65, head: 0.67 });
  const skin = paint('Skin', '#ffb3c6', { roughness: 0.6 });
  const gill = paint('Gills', '#f0618a');
  const night = paint('Hat', '#3b3a86');
  const ribbon = paint('HatBand', '#8fe0d2');
  const gold = paint('Star', '#ffd35c', { roughness: 0.35 });
  const dress = paint('Dress', '#4d4aa3');
  const boot = paint('Boots', '#2e2c66');
  const head = skull(0.94, 0.285, { wide: 1.2, tall: 0.9 });
  const torso = shortTorso(0.17, 0.2);
  // Three gills for one side, as x, y and length. s multiplies x only, so the other side is a
  // mirror image.
  const frill = (s: number) =>
    [
      [0.42, 1.08, 0.17],
      [0.47, 0.94, 0.2],
      [0.42, 0.8, 0.16],
    ].flatMap(([x = 0, y = 0, l = 0], i) => {
      // The angle of the stalk in radians: the top gill points up, the middle one almost straight
      // out and the lowest one down. The list must be as long as the one above; a further gill
      // would fall back to 0 and be level.
      const slope = [1, 0.12, -0.5][i] ?? 0;
      const [dx, dy] = [cos(slope), sin(slope)];
      // A point on the stalk, from the root at t = 0 to the end at 1. The root is moved in by 0.13
      // so that it is buried in the head, and the square term bends the end upwards. For the
      // middle gill at s = 1, the end is at about (0.539, 0.984, -0.08).
      const tip = (t: number): [number, number, number] => [
        s * (x - 0.13 + dx * l * t),
        y - 0.02 + dy * l * t + 0.04 * t * t,
        -0.03 - 0.05 * t,
      ];
      return [
        clay(
          gill,
          melt(
            0.01,
            rope([
              [...tip(0), 0.03],
              [...tip(0.6), 0.026],
              [...tip(1), 0.014],
            ]),
            ...[0.25, 0.45, 0.65, 0.85].flatMap(t =>
              [-1, 1].map(u => {
                const p = tip(t);
                // A barb starts on the stalk and goes 0.035 along it and 0.05 across, u choosing
                // the side, so it slants towards the end. Four places with two barbs make eight
                // for a gill. The across direction is (-dy, dx), the stalk's own turned by a right
                // angle.
                return rope([
                  [...p, 0.017],
                  [p[0] + s * (dx * 0.035 - dy * u * 0.05), p[1] + dy * 0.035 + dx * u * 0.05, p[2], 0.013],
                ]);
              }),
            ),
          ),
          0.008,
        ),
      ];
    });
  // Holding a ball to the heights 1.15 to 1.185 leaves a flat disc for the brim.
  const brim = pressed(ball(0, 1.15, -0.02, 0.24, 0.2, 0.23), 1.15, 1.185, 0.016);
  // The last point drops from 1.325 to 1.315 while x goes on to 0.09, which makes the top flop
  // over. The base shares z = -0.02 with the brim and the ribbon; shift the three together.
  const cone = rope([
    [0, 1.2, -0.02, 0.13],
    [0.01, 1.27, -0.03, 0.075],
    [0.05, 1.325, -0.04, 0.03],
    [0.09, 1.315, -0.04, 0.018],
  ]);
  // The dress's stars are five eggs around a centre, each turned by the negative of its angle so
  // that its long side points outwards. For r = 0.02 they sit 0.011 from the centre. reach is
  // asked at the centre and not at the single points, which keeps a star flat instead of bending
  // it around the body.
  return sized(
    1.35,
    figure(
      'ajo-majo',
      joints,
      tag('head', headOf(head, skin), both(frill)),
      tag(
        'head',
        clay(night, melt(0.02, brim, cone), 0.013),
        hoop(ribbon, 1.2, 0.118, 0.118, 0.016, { z: -0.02, tall: 1.3 }),
        egg(gold, [0, 1.205, 0.115], [0.03, 0.03, 0.014]),
        face(head, { skin: gill, x: 0.5, y: -0.06, eye: 1.05, mouth: 'cat', nose: 0, blush: '#f0306a' }),
      ),
      tag(
        'chest',
        loft(dress, torso, { folds: [10, 0.035, 0.6] }),
        both(s =>
          blade(
            ribbon,
            [
              [s * 0.01, 0.65, 0.09],
              [s * 0.07, 0.625, 0.1],
              [s * 0.135, 0.635, 0.04],
            ],
            0.048,
            { face: [0, 0.5, 1], thick: 0.2 },
          ),
        ),
        egg(gold, [0, 0.62, 0.118], [0.022, 0.022, 0.014]),
        stripe(ribbon, torso, 0.215, 0.232),
        [
          [-0.08, 0.33, 0.02],
          [0.09, 0.42, 0.016],
          [0.05, 0.28, 0.013],
          [-0.06, 0.47, 0.012],
        ].map(([x = 0, y = 0, r = 0]) =>
          [0, 1, 2, 3, 4].map(i =>
            egg(
              gold,
              [x + sin(i * 1.2566) * r * 0.55, y + cos(i * 1.2566) * r * 0.55, reach(torso, x, y) + 0.002],
              [r * 0.42, r * 0.75, 0.006],
              [0, 0, -i * 1.2566],
              12,
            ),
          ),
        ),
      ),
      arms(joints, dress, [0.055, 0.058, 0.066], skin, { hand: 0.044, cuff: ribbon }),
      legs(joints, skin, [0.066, 0.062, 0.058], { hem: 0.07 }),
      shoes(joints, boot, gold, { w: 0.076, l: 0.2, thick: 0.028, shaft: 0.13, r: 0.068 }),
    ),
  );
}

/** A hamster who would rather be a squirrel: acorn cap, bow tie, and a tail held on by a belt. */
function mrSquirrel(): Figure {
  // Starts behind the body at z = -0.2, rises to 0.8 and then sinks to 0.73 while still going
  // back, which gives the tip its curl.
  const way = [
    [0, 0.3, -0.2, 0.05],
    [0.05, 0.24, -0.32, 0.09],
    [0.12, 0.36, -0.42, 0.13],
    [0.14, 0.58, -0.4, 0.14],
    [0.1, 0.74, -0.42, 0.1],
    [0.06, 0.8, -0.5, 0.05],
    [0.05, 0.73, -0.53, 0.03],
  ];
  // Shoulder, neck and head are 0.03 to 0.05 lower than usual, for a squat build. The skull and
  // the torso below are placed to suit.
  const joints = withTail(shortBones({ neck: 0.62, head: 0.64, shoulder: 0.57 }), way);
  const fur = paint('Fur', '#e0a05a');
  const cream = paint('Cream', '#fff0dc');
  const pink = paint('Pink', '#f5a3a8');
  const vest = paint('Waistcoat', '#2f6a52');
  const bow = paint('BowTie', '#d8434f');
  const gold = paint('Buttons', '#f5c24a', { roughness: 0.35 });
  const acorn = paint('AcornCap', '#8a5636');
  const tailC = paint('StrapTail', '#b5603a');
  const strap = paint('Strap', '#5a3828');
  const round = skull(0.92, 0.29, { wide: 1.12, tall: 0.95 });
  // A profile of its own, widest at 0.32 for a round belly. shortTorso would not fit, as its top
  // is fixed at 0.68, above this figure's head joint at 0.64.
  const torso = hemmed([
    [0.16, 0.16, 0.14],
    [0.2, 0.2, 0.18],
    [0.32, 0.215, 0.195],
    [0.46, 0.185, 0.165],
    [0.57, 0.13, 0.12],
    [0.64, 0.085, 0.085],
  ]);
  // Full cheeks, melted on before anything is coated, so that the cream patch and the face follow
  // them.
  const head = { ...round, solid: melt(0.1, round.solid, twin(ball(0.21, 0.82, 0.1, 0.15, 0.13, 0.15))) };
  const tail = rope(way, 9);
  // combed needs a centre and a radius, so the acorn cap passes its own in place of the head's.
  // Its ball tops out at 1.235 and is cut off below 1.155; the stalk starts at 1.22, inside it.
  // The shirt front is a wedge, negative inside, that opens upwards from a point at 0.44: half as
  // wide as 0.029 at height 0.5 and 0.077 at 0.6. It lies on a torso shifted by 0.01, the
  // waistcoat's own thickness, or the waistcoat would cover it.
  return sized(
    1.3,
    figure(
      'mr-squirrel',
      joints,
      tag(
        'head',
        clay(fur, head.solid, 0.02),
        neck(head, fur),
        both(s => [
          egg(fur, [s * 0.215, 1.165, -0.02], [0.085, 0.085, 0.045], [0, 0, 0]),
          egg(pink, [s * 0.22, 1.165, 0.008], [0.055, 0.055, 0.026]),
        ]),
        coat(
          cream,
          head.solid,
          melt(0.06, twin(ball(0.15, 0.83, 0.24, 0.15, 0.12, 0.16)), ball(0, 0.92, 0.3, 0.05, 0.12, 0.1)),
          0.004,
          0.014,
        ),
        clay(
          acorn,
          common(
            0.012,
            combed({ R: 0.16, x: 0, y: 1.12, z: 0 }, ball(0, 1.12, 0, 0.155, 0.115, 0.155), {
              n: 16,
              deep: 0.06,
              pitch: 1.57,
            }),
            above(1.155),
          ),
          0.011,
        ),
        cord(acorn, [
          [0, 1.22, 0, 0.018],
          [0.015, 1.275, 0, 0.022],
        ]),
        face(head, { skin: pink, x: 0.42, y: -0.06, mouth: 'cat', on: grow(0.004, head.solid) }),
        both(s =>
          egg(
            paint('Teeth', '#ffffff'),
            [s * 0.0135, 0.808, onFace(head, 0, -0.4).p[2] + 0.002],
            [0.013, 0.018, 0.007],
          ),
        ),
      ),
      tag(
        'chest',
        loft(cream, torso),
        stripe(vest, torso, 0.2, 0.585, 0.01),
        coat(
          cream,
          barrel(under(torso, -0.01)),
          solid([-0.1, 0.44, 0.02, 0.1, 0.6, 9], (x, y, z) => max(abs(x) - (y - 0.44) * 0.48, -z)),
          0.003,
          0.012,
        ),
        seam(gold, under(torso, -0.012), [
          [0, 0.44, 0.003],
          [0, 0.34, 0.003],
          [0, 0.205, 0.003],
        ]),
        [0.4, 0.33, 0.26].map(y =>
          egg(gold, [0.026, y, reach(torso, 0.026, y) + 0.012], [0.013, 0.013, 0.009]),
        ),
        both(s =>
          blade(
            bow,
            [
              [0, 0.6, 0.13],
              [s * 0.05, 0.6, 0.145],
              [s * 0.09, 0.6, 0.13],
            ],
            0.04,
            { thick: 0.4 },
          ),
        ),
        egg(bow, [0, 0.6, 0.145], [0.018]),
      ),
      arms(joints, cream, [0.056, 0.054, 0.05], fur, { hand: 0.045 }),
      tag(
        'hips',
        egg(fur, [0, 0.25, 0], [0.16, 0.1, 0.15]),
        hoop(strap, 0.235, 0.212, 0.19, 0.013, { tall: 1.6 }),
        egg(gold, [0, 0.235, 0.205], [0.024, 0.02, 0.01]),
      ),
      tag('tail', clay(tailC, tail, 0.02)),
      legs(joints, fur, [0.07, 0.066, 0.06], { hem: 0.06 }),
      eachSide((n, s) =>
        tag(
          `${n}Foot`,
          clay(pink, common(0.01, ball(s * 0.105, 0.04, 0.04, 0.07, 0.05, 0.11), above(0)), 0.016),
        ),
      ),
    ),
  );
}

/** Roars politely. Felt teeth, felt claws, soft spikes down to the tip of the tail. */
function dinoKid(): Figure {
  // Goes back and down but stays clear of the floor: the lowest underside is at the third point,
  // 0.13 - 0.07 = 0.06.
  const way = [
    [0, 0.3, -0.1, 0.12],
    [0, 0.2, -0.26, 0.1],
    [0, 0.13, -0.42, 0.07],
    [0.02, 0.12, -0.56, 0.03],
  ];
  const joints = withTail(shortBones(), way);
  const skin = tone('#7a4c35');
  const suit = paint('Suit', '#7f8fe8');
  const deep = paint('SuitDark', '#5f6fd0');
  const belly = paint('Belly', '#fff1d6');
  const spike = paint('Spikes', '#ff8a5c');
  const tooth = paint('Teeth', '#fffaf0');
  const hair = paint('Hair', '#1d1519');
  const head = skull(0.985, 0.29);
  const torso = shortTorso(0.17, 0.205);
  const h = hood(head, { thick: 0.14, wide: 0.84, tall: 0.7, low: -0.16 });
  // A thick bar across the front of the hood. The result is also the surface on which nostrils and
  // teeth are placed, so these follow when the bar changes.
  const snout = melt(
    0.06,
    h,
    rope([
      [-0.12, 1.2, 0.2, 0.085],
      [0.12, 1.2, 0.2, 0.085],
    ]),
  );
  const tail = rope(way);
  // Spikes along the middle of the hood, from front to nape, as y, z and length. They have no x
  // because they sit on the centre line.
  const spikes = [
    [1.285, 0.1, 0.06],
    [1.29, -0.08, 0.075],
    [1.2, -0.25, 0.08],
    [1.05, -0.34, 0.075],
    [0.88, -0.33, 0.06],
  ].map(([y = 0, z = 0, l = 0]) => {
    // Distance from the head's centre in the y-z plane, used to make a direction of length 1. It
    // must not be zero, so no spike may be placed at the centre itself.
    const out = hypot(y - head.y, z);
    // Moves a spike's point along the ray from the head's centre; negative values go inwards. The
    // first spike, at (1.285, 0.1), gets its base at about (1.266, 0.094), sunk into the hood, and
    // its tip at about (1.342, 0.119).
    const at = (by: number) => [0, y + ((y - head.y) / out) * by, z + (z / out) * by];
    return rope([
      [...at(-0.02), 0.045],
      [...at(l), 0.012],
    ]);
  });
  // Spikes down the back, their bases shrinking from 0.04 to 0.025. The first two are tagged to
  // the chest and the others to the tail, so that they move with what they stand on. Where a spike
  // is added, the two slices have to be adjusted.
  const back = [
    [0.52, -0.16],
    [0.38, -0.2],
    [0.27, -0.3],
    [0.2, -0.42],
  ].map(([y = 0, z = 0], i) =>
    rope([
      [0, y - 0.02, z + 0.02, 0.04 - i * 0.005],
      [0, y + 0.045, z - 0.04, 0.01],
    ]),
  );
  // The three claws of a foot follow its round front: the middle one is at z = 0.145, the outer
  // ones at 0.133. Their x starts from the 0.105 at which the foot's ball is centred, so the two
  // must be changed together.
  return sized(
    1.35,
    figure(
      'dino-kid',
      joints,
      tag(
        'head',
        headOf(head, skin),
        mane(suit, head, snout, 0.016),
        clay(spike, melt(0.004, ...spikes), 0.013),
        both(s => [
          egg(paint('DinoEye', '#fffaf0'), [s * 0.17, 1.235, 0.165], [0.035, 0.038, 0.03]),
          egg(paint('DinoPupil', INK, { roughness: 0.2 }), [s * 0.175, 1.237, 0.192], [0.016, 0.02, 0.008]),
          dot(deep, onFace(head, s * 0.15, 0.84, snout), 0.012, 0.009, 0.006),
        ]),
        [-2, -1, 0, 1, 2].map(i => {
          // Five teeth hang in an arch, at heights 1.152, 1.1385 and 1.098 from the middle out.
          // Dividing by the radius turns x and y into rough angles for onFace: the outer tooth at
          // x = 0.156 asks for yaw 0.54 and pitch 0.45. Taking 0.03 off the depth found sinks the
          // roots into the snout.
          const x = i * 0.078,
            y = 1.152 - i * i * 0.0135,
            z = onFace(head, x / head.R, (y - head.y) / head.R + 0.06, snout).p[2] - 0.03;
          return cord(tooth, [
            [x, y, z, 0.026],
            [x * 0.98, y - 0.048, z + 0.004, 0.009],
          ]);
        }),
        mane(
          hair,
          head,
          melt(0.01, ...[-0.3, 0, 0.3].map(a => ball(...over(head, a, 0.5, 1), 0.045))),
          0.012,
        ),
        face(head, { skin, brow: hair, y: -0.16, mouth: 'open' }),
      ),
      tag(
        'chest',
        loft(suit, torso),
        coat(belly, barrel(torso), ball(0, 0.36, 0.2, 0.13, 0.19, 0.14), 0.004, 0.012),
        clay(spike, melt(0.004, ...back.slice(0, 2)), 0.012),
      ),
      arms(joints, suit, [0.062, 0.06, 0.058], skin, { hand: 0.045, cuff: deep }),
      tag('hips', egg(suit, [0, 0.25, 0], [0.17, 0.12, 0.15])),
      tag('tail', clay(suit, tail, 0.02), clay(spike, melt(0.004, ...back.slice(2)), 0.012)),
      legs(joints, suit, [0.078, 0.076, 0.074], { hem: 0.07 }),
      eachSide((n, s) =>
        tag(
          `${n}Foot`,
          clay(deep, common(0.01, ball(s * 0.105, 0.045, 0.04, 0.085, 0.065, 0.115), above(0)), 0.016),
          [-1, 0, 1].map(i =>
            egg(tooth, [s * 0.105 + i * 0.04, 0.022, 0.145 - i * i * 0.012], [0.014, 0.016, 0.018]),
          ),
        ),
      ),
    ),
  );
}

/**
 * Holds the functions and not their results, so importing the list models nothing until a caller
 * runs one. A new character has to be added here to be part of it.
 */
export const CUTE = [leafBoy, juanita, frogEnjoyer, twoTails, meganTheFox, ajoMajo, mrSquirrel, dinoKid];
