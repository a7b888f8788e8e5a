/*
 * Models six people out of interchangeable parts. Each function mixes its paints, shapes a torso
 * from rings and hair from locks, and hands the parts to `figure` together with one of two
 * skeletons. The rings of a torso go to several makers, so that stripes, pockets and jacket fronts
 * follow the same surface as the cloth. The skeletons and the head are made once, when the module
 * loads, and are shared, so nothing may change them while a figure is being built.
 */
import { arms, collar, type Figure, figure, front, hemmed, legs, shoes, skeleton } from './body.ts';
import { bun, combed, curls, ears, face, hairCap, headOf, lock, mane, skull, tone } from './head.ts';
import { both, clay, coat, cord, egg, hoop, loft, paint, stripe, tag } from './pieces.ts';
import { barrel, melt, type Row, rope, slab } from './solids.ts';

/*
 * Six people whose heads, tops, trousers and shoes change places freely. So that any part fits any other, the neck
 * opens at y 1.235; hips stay inside 0.18 x 0.14 above y 0.8; trousers reach down to y 0.14 and shoes up to 0.13;
 * below the knee a leg is narrower than 0.08 or wider than 0.1, and the shaft of a boot lies between, at 0.09.
 * The first colour of each part is the one that its wearer chooses.
 */
const shared = { shoulder: 1.165, shoulderX: 0.13, neck: 1.22, head: 1.245 };
/**
 * The two skeletons differ only in hips and arms. The hips sit at 0.87 here and at 0.96 below,
 * while shoulders, neck and head keep their heights, so a top or a head fits both.
 */
const masculine = skeleton({ ...shared, hip: 0.87, hipX: 0.095, arm: [0.175, 0.16] });
const feminine = skeleton({ ...shared, hip: 0.96, hipX: 0.085, arm: [0.17, 0.155] });

/**
 * Rings of a wide top, as [y, width, depth] from the bottom up. The lowest three move with `hem`:
 * 0.715 puts them at 0.715, 0.75 and 0.875. The upper three are fixed, so that shoulders and neck
 * fit any wearer. Keep `hem` below 0.89, or the third ring would reach the fourth and the order
 * would break.
 */
const broad = (hem = 0.715, w = 0.205) =>
  hemmed([
    [hem, w - 0.03, 0.135],
    [hem + 0.035, w, 0.162],
    [hem + 0.16, w, 0.162],
    [1.05, 0.175, 0.145],
    [1.15, 0.14, 0.12],
    [1.23, 0.09, 0.085],
  ]);
/**
 * Works like `broad`, but slimmer. Its third ring lies 0.12 above the hem, so `hem` has to stay
 * below 0.94: the shortest top here uses 0.885, which gives 0.885, 0.915 and 1.005, still under
 * the ring at 1.06.
 */
const narrow = (hem = 0.79, w = 0.19) =>
  hemmed([
    [hem, w - 0.03, 0.125],
    [hem + 0.03, w, 0.152],
    [hem + 0.12, w - 0.004, 0.15],
    [1.06, 0.164, 0.135],
    [1.15, 0.135, 0.115],
    [1.23, 0.088, 0.083],
  ]);
/**
 * Locks and earrings are placed relative to this head and follow it if it changes. Buns and the
 * ponytail have coordinates of their own and would have to be moved by hand.
 */
const head = skull(1.515, 0.28);
/**
 * One metal under several names, so that studs and buttons look alike but remain separate paints.
 */
const gold = (name: string) => paint(name, '#f2c14e', { roughness: 0.35 });

/** The friendly default: a quiff, a striped sweater, rolled jeans. */
function masculineCasual2(): Figure {
  const skin = tone('#e9b48f');
  const hair = paint('Hair', '#4a2f2a');
  const sweater = paint('Sweater', '#ff8552');
  const ribbing = paint('Ribbing', '#f6e7d2');
  const jeans = paint('Jeans', '#4a5590');
  // The ribbed hoop at y 0.725 closes this hem. Its height and radii are written out by hand, so
  // they need new values whenever the hem or the width changes here.
  const torso = broad(0.715, 0.22);
  // Each pair [a, r] becomes one lock: `a` shifts the whole lock sideways and `r` sets its
  // thickness. For [0.1, 0.3] the first numbers run -0.4, 0, 0.3, 0.48 and the radii 0.21, 0.3,
  // 0.21, 0.05, so the lock sweeps to one side and ends in a thin tip.
  const quiff = [
    [-0.62, 0.2],
    [-0.28, 0.27],
    [0.1, 0.3],
    [0.5, 0.24],
  ].map(([a = 0, r = 0]) =>
    lock(
      head,
      [a - 0.5, 1.25, 0.98, r * 0.7],
      [a - 0.1, 0.85, 1.06, r],
      [a + 0.2, 0.58, 1.09, r * 0.7],
      [a + 0.38, 0.42, 1.04, 0.05],
    ),
  );
  // Limbs and shoes must get the same skeleton as the figure itself, or they would be built around
  // joints that the figure doesn't have.
  return figure(
    'masculine-casual-2',
    masculine,
    tag(
      'head',
      headOf(head, skin),
      ears(head, skin),
      mane(hair, head, melt(0.01, combed(head, hairCap(head)), ...quiff)),
      face(head, { skin, brow: paint('Eyebrows', '#3b2620') }),
    ),
    tag(
      'chest',
      loft(sweater, torso),
      stripe(ribbing, torso, 0.955, 0.985),
      stripe(ribbing, torso, 1.005, 1.017),
      hoop(ribbing, 1.235, 0.1, 0.094, 0.032),
      hoop(ribbing, 0.725, 0.2, 0.148, 0.022, { tall: 1.3 }),
    ),
    arms(masculine, sweater, [0.066, 0.063, 0.057], skin, { cuff: ribbing }),
    tag('hips', egg(jeans, [0, 0.87, 0], [0.18, 0.13, 0.135])),
    legs(masculine, jeans, [0.092, 0.098, 0.094], { hem: 0.135, cuff: paint('Fold', '#8f9bd0') }),
    shoes(masculine, paint('Shoe', '#f3effa'), paint('Sole', '#e8b04a'), { w: 0.092, l: 0.3 }),
  );
}

/** Soft curls and a hoodie two sizes too big. */
function masculineCasualHoodie(): Figure {
  const skin = tone('#7a4c35');
  const hoodie = paint('Hoodie', '#3f9c90');
  // A copy that differs from the hoodie only in its shade, so there is no second colour to keep in
  // step.
  const ribbing = { ...hoodie, shade: 0.62 };
  const cream = paint('Cord', '#fff4e2');
  const joggers = paint('Joggers', '#5a5280');
  const torso = broad(0.705, 0.218);
  // A ring around the neck as [x, y, z, radius], thickest at the back, where the hood hangs. The
  // last row repeats the first so that the rope closes.
  const rolledHood = [
    [0.12, 1.2, 0.05, 0.042],
    [0.15, 1.21, -0.05, 0.05],
    [0, 1.2, -0.15, 0.062],
    [-0.15, 1.21, -0.05, 0.05],
    [-0.12, 1.2, 0.05, 0.042],
    [0, 1.19, 0.1, 0.036],
    [0.12, 1.2, 0.05, 0.042],
  ];
  // The lower slab is wider and flatter than the upper one. Melting them together gives a pocket
  // that widens softly towards the bottom.
  const pocket = melt(
    0.05,
    slab(0, 0.85, 0.2, 0.2, 0.13, 0.2, 0.03),
    slab(0, 0.82, 0.2, 0.27, 0.07, 0.2, 0.03),
  );
  // The cords of the hood end at different heights on purpose of the sign `s`: 1.04 + 0.012 =
  // 1.052 on the left and 1.028 on the right, so they don't look mirrored.
  return figure(
    'masculine-casual-hoodie',
    masculine,
    tag(
      'head',
      headOf(head, skin),
      ears(head, skin),
      mane(
        paint('Hair', '#1d1519'),
        head,
        melt(
          0.014,
          hairCap(head, { thick: 0.06, front: 0.52 }),
          ...curls(head, { front: 0.55, n: 70, r: 0.235 }),
        ),
      ),
      face(head, { skin, brow: paint('Eyebrows', '#17100f'), mouth: 'open' }),
    ),
    tag(
      'chest',
      loft(hoodie, torso),
      clay(hoodie, rope(rolledHood), 0.018),
      coat(ribbing, barrel(torso), pocket, 0.003, 0.012),
      hoop(ribbing, 0.717, 0.192, 0.142, 0.024, { tall: 1.4 }),
      both(s =>
        cord(cream, [
          [s * 0.045, 1.17, 0.138, 0.007],
          [s * 0.05, 1.1, 0.158, 0.007],
          [s * 0.047, 1.04 + s * 0.012, 0.166, 0.011],
        ]),
      ),
    ),
    arms(masculine, hoodie, [0.072, 0.07, 0.062], skin, { cuff: ribbing }),
    tag('hips', egg(joggers, [0, 0.87, 0], [0.18, 0.13, 0.135])),
    legs(masculine, joggers, [0.092, 0.096, 0.072], {
      hem: 0.14,
      cuff: { ...joggers, shade: 0.62 },
      fold: 0.04,
    }),
    shoes(masculine, paint('Shoe', '#ff8552'), paint('Sole', '#fff4e2'), {
      w: 0.092,
      l: 0.3,
      shaft: 0.15,
      r: 0.068,
    }),
  );
}

/** Studs on the points of a collar. */
const studs = (at: readonly Row[]) =>
  both(s => at.map(([x = 0, y = 0, z = 0]) => egg(gold('Studs'), [s * x, y, z], [0.012])));
/**
 * Not mirrored, so it hangs on one ear only, at positive x. It is a function so that each wearer
 * gets a piece of their own.
 */
const earring = () => egg(gold('Studs'), [head.R * 1.08, head.y - 0.075, 0.03], [0.016]);

/** A coral-red crest, gold studs, a patched knee, and a kind half-smile. */
function masculinePunk(): Figure {
  const skin = tone('#f1c7a6');
  const jacket = paint('Jacket', '#4b4378');
  const tee = paint('Tee', '#f6e7d2');
  const trousers = paint('Trousers', '#7465a8');
  // The open front starts at 0.742, just above this hem at 0.74. Move both together, or the panel
  // will end above the hem or hang below it.
  const torso = broad(0.74, 0.21);
  // Eight locks in a row over the middle of the head, from front to back. The square makes the
  // tips follow an arch: 1.22 - 0.0015 = 1.2185 for the third and fourth, 1.1825 for the first,
  // and 1.0985 for the last.
  const crest = [0.5, 0.78, 1.06, 1.34, 1.62, 1.9, 2.2, 2.5].map((p, i) =>
    lock(
      head,
      [0, p, 0.9, 0.22],
      [0, p + 0.03, 1.2, 0.19],
      [0, p + 0.1, 1.22 - (i - 2.5) ** 2 * 0.006, 0.08],
    ),
  );
  // The dark cap and the bright crest are separate pieces because each has its own paint. The
  // patch is tied to the left thigh rather than to the hips, so it stays on the trousers when the
  // leg bends.
  return figure(
    'masculine-punk',
    masculine,
    tag(
      'head',
      headOf(head, skin),
      ears(head, skin),
      mane(paint('Red_Dark', '#7d2b45'), head, hairCap(head, { thick: 0.022, front: 0.5 })),
      mane(paint('Red', '#f0485c'), head, melt(0.02, ...crest)),
      earring(),
      face(head, { skin, brow: paint('Eyebrows', '#7d2b45'), mouth: 'side', tilt: -0.02 }),
    ),
    tag(
      'chest',
      loft(jacket, torso),
      front(tee, jacket, torso, { from: 0.742, to: 1.22, wide: 0.05 }),
      hoop(tee, 1.235, 0.094, 0.088, 0.024),
      collar(jacket, 1.235, 0.125),
      studs([
        [0.135, 1.245, 0.1],
        [0.158, 1.255, 0.035],
      ]),
    ),
    arms(masculine, jacket, [0.07, 0.066, 0.06], skin, { cuff: gold('Studs') }),
    tag('hips', egg(trousers, [0, 0.87, 0], [0.18, 0.13, 0.135])),
    legs(masculine, trousers, [0.09, 0.086, 0.066], { hem: 0.13 }),
    tag('leftUpperLeg', egg(paint('Patch', '#ff8552'), [0.1, 0.56, 0.087], [0.045, 0.05, 0.014], [-0.06])),
    shoes(masculine, paint('Boots', '#3a3358'), paint('Sole', '#f2c14e'), {
      w: 0.098,
      l: 0.305,
      thick: 0.06,
      shaft: 0.27,
      r: 0.108,
    }),
  );
}

/** A swinging ponytail with sunny streaks, a buttoned cardigan, wide jeans. */
function feminineCasual(): Figure {
  const skin = tone('#c98e66');
  const hair = paint('Hair_Brown', '#4a2a22');
  const blond = paint('Hair_Blond', '#e0a25a');
  const knit = paint('Cardigan', '#e8b04a');
  const ribbing = paint('Ribbing', '#fff1d6');
  const jeans = paint('Jeans', '#6f86b8');
  const sole = paint('Sole', '#fff8ec');
  const torso = narrow(0.77, 0.212);
  const curtains = both(s =>
    lock(
      head,
      [s * 0.05, 1.15, 1, 0.16],
      [s * 0.5, 0.72, 1.06, 0.2],
      [s * 1.05, 0.3, 1.08, 0.17],
      [s * 1.3, -0.2, 1.08, 0.13],
      [s * 1.25, -0.62, 1.06, 0.05],
    ),
  );
  // These follow the curtains but lie farther out, at up to 1.235 against 1.08, and are much
  // thinner. Closer in, they would vanish inside the brown hair.
  const streaks = both(s =>
    mane(
      blond,
      head,
      lock(
        head,
        [s * 0.3, 0.88, 1.08, 0.05],
        [s * 0.62, 0.62, 1.225, 0.062],
        [s * 1.06, 0.24, 1.235, 0.058],
        [s * 1.28, -0.2, 1.2, 0.04],
        [s * 1.26, -0.55, 1.12, 0.01],
      ),
      0.011,
    ),
  );
  // The path of the ponytail as [x, y, z, radius], from the crown down. `as const` gives every row
  // exactly four numbers, so the two paths derived from it need no defaults.
  const tail = [
    // It falls close to the back: whoever lies down must not reach through a thin bed.
    [0, 1.66, -0.23, 0.07],
    [0, 1.68, -0.285, 0.082],
    [0.03, 1.56, -0.305, 0.085],
    [0.06, 1.4, -0.295, 0.085],
    [0.04, 1.25, -0.265, 0.07],
    [0.07, 1.14, -0.275, 0.02],
  ] as const;
  // A thinner strand that winds through the tail. The sine pushes it to +x by 0.042 at the second
  // point and to -x by 0.048 at the last, which breaks up the outline once both are melted
  // together.
  const inner = tail.map(([x, y, z, r], i) => [x + 0.05 * Math.sin(i), y - 0.03, z + 0.02, r * 0.7]);
  // Shifted just far enough to show. At the second point it lies 0.055 from the middle of the tail
  // and has a radius of 0.051, so it reaches 0.106 and stands out of the tail's 0.082.
  const streak = tail.map(([x, y, z, r]) => [x - 0.045, y - 0.01, z - 0.03, r * 0.62]);
  // The hair tie sits near the second point of the tail, so the two belong together. Each button
  // lies 0.006 farther forward than the one above it, at 0.14, 0.146 and 0.152, because the
  // cardigan gets deeper towards the waist.
  return figure(
    'feminine-casual',
    feminine,
    tag(
      'head',
      headOf(head, skin),
      ears(head, skin),
      mane(
        hair,
        head,
        melt(0.01, combed(head, hairCap(head, { front: 0.5 }), { yaw: Math.PI, pitch: 0.6 }), ...curtains),
      ),
      clay(hair, melt(0.012, rope(tail), rope(inner)), 0.018),
      clay(blond, rope(streak), 0.016),
      streaks,
      hoop(knit, 1.68, 0.062, 0.062, 0.024, { z: -0.3, tilt: -0.9 }),
      face(head, { skin, brow: hair, lash: hair }),
    ),
    tag(
      'chest',
      loft(knit, torso),
      hoop(ribbing, 1.235, 0.1, 0.094, 0.034),
      hoop(ribbing, 0.782, 0.194, 0.14, 0.024, { tall: 1.4 }),
      [1.06, 0.98, 0.9].map((y, i) => egg(ribbing, [0, y, 0.14 + i * 0.006], [0.016, 0.016, 0.012])),
    ),
    arms(feminine, knit, [0.07, 0.07, 0.068], skin, { cuff: ribbing }),
    tag('hips', egg(jeans, [0, 0.95, 0], [0.17, 0.13, 0.125])),
    legs(feminine, jeans, [0.086, 0.094, 0.096], { hem: 0.13, cuff: paint('Fold', '#b5c4e6'), fold: 0.04 }),
    shoes(feminine, paint('Shoe', '#d85f78'), sole, { w: 0.085, l: 0.28, toe: sole }),
  );
}

/** Two pink buns, a cropped jacket, a short skirt, boots to stomp in. */
function femininePunk(): Figure {
  const skin = tone('#9a6244');
  const pink = paint('Pink', '#ff7fb0');
  const brown = paint('Hair_Brown', '#3a2030');
  const jacket = paint('Jacket', '#7a5fc0');
  const tee = paint('Tee', '#fff1d6');
  const tights = paint('Tights', '#3f3562');
  const torso = narrow(0.885, 0.185);
  // All four locks start at the same parting, 0.55, and fan out from there. With a = -0.75 the
  // first numbers run 0.55, -0.5, -0.7, -0.83; with a = 0.52 they run 0.55, 0.77, 0.57, 0.44.
  const fringe = [
    [-0.75, 0.16],
    [-0.35, 0.22],
    [0.1, 0.24],
    [0.52, 0.18],
  ].map(([a = 0, r = 0]) =>
    lock(
      head,
      [0.55, 1.2, 1, r * 0.7],
      [a + 0.25, 0.8, 1.06, r],
      [a + 0.05, 0.5, 1.08, r * 0.75],
      [a - 0.08, 0.28, 1.03, 0.05],
    ),
  );
  // The skirt reaches up to 0.98, well above the jacket's hem at 0.885, so that no gap opens
  // between them. It narrows to 0.177 x 0.139 at y 0.88 to fit under a top.
  const skirt = hemmed([
    [0.725, 0.2, 0.165],
    [0.745, 0.208, 0.172],
    [0.8, 0.192, 0.157],
    [0.88, 0.177, 0.139],
    [0.98, 0.145, 0.117],
  ]);
  // The tights measure 0.078 at the knee and 0.064 at the hem, narrow enough to disappear into the
  // boots. Each bun turns with its side: `s` flips its yaw as well as its x.
  return figure(
    'feminine-punk',
    feminine,
    tag(
      'head',
      headOf(head, skin),
      ears(head, skin),
      mane(brown, head, combed(head, hairCap(head, { thick: 0.05 }))),
      mane(pink, head, melt(0.01, ...fringe)),
      both(s => bun(pink, [s * 0.215, 1.745, -0.06], 0.105, { yaw: s * 1.3, pitch: 0.9 })),
      earring(),
      face(head, { skin, brow: brown, lash: brown, mouth: 'side' }),
    ),
    tag(
      'chest',
      loft(jacket, torso),
      front(tee, jacket, torso, { from: 0.89, to: 1.22, wide: 0.045 }),
      hoop(tights, 1.235, 0.09, 0.084, 0.02),
      collar(jacket, 1.23, 0.122),
      studs([
        [0.132, 1.24, 0.1],
        [0.155, 1.25, 0.035],
      ]),
    ),
    arms(feminine, jacket, [0.072, 0.07, 0.062], skin, { cuff: gold('Studs') }),
    tag('hips', loft(paint('Skirt', '#e0506a'), skirt, { folds: [11, 0.05, 0.8] })),
    legs(feminine, tights, [0.082, 0.078, 0.064], { hem: 0.12 }),
    shoes(feminine, paint('Boots', '#4b4378'), paint('Sole', '#ff7fb0'), {
      w: 0.096,
      l: 0.295,
      thick: 0.075,
      shaft: 0.33,
      r: 0.108,
    }),
  );
}

/** A low bun and a swept fringe, a blazer, wide trousers that fold well when she sits. */
function feminineFormal(): Figure {
  const skin = tone('#f0c3a2');
  const hair = paint('Red', '#b5482e');
  const blazer = paint('Blazer', '#2f7a70');
  const blouse = paint('Blouse', '#fff1e0');
  const trousers = paint('Trousers', '#3a5f78');
  const torso = narrow(0.765, 0.195);
  // Starts at one parting on the side, -0.5, and crosses the forehead. The larger `a` is, the
  // farther a lock travels: 0.82 ends at 1.42, but 0.1 ends at 0.7.
  const sweep = [
    [0.1, 0.2],
    [0.45, 0.22],
    [0.82, 0.2],
  ].map(([a = 0, r = 0]) =>
    lock(
      head,
      [-0.5, 1.15, 1, r * 0.8],
      [a - 0.25, 0.82, 1.07, r],
      [a + 0.25, 0.5, 1.08, r * 0.8],
      [a + 0.6, 0.12, 1.04, 0.06],
    ),
  );
  // Combed in nearly the same direction as the bun below, with equal yaw and a pitch of 0.15
  // against 0.1. If the bun moves, change both.
  const cap = combed(head, hairCap(head, { front: 0.46 }), { yaw: Math.PI, pitch: 0.15, n: 13 });
  // The blazer is open only above y 0.98. From there the cord continues its edge down to the hem
  // as a closed seam, with the buttons just beside it. At 0.114 and 0.134 the trousers are wide
  // enough to fall over a shoe's shaft.
  return figure(
    'feminine-formal',
    feminine,
    tag(
      'head',
      headOf(head, skin),
      ears(head, skin),
      mane(hair, head, melt(0.01, cap, ...sweep)),
      bun(hair, [0, 1.555, -0.335], 0.12, { yaw: Math.PI, pitch: 0.1 }),
      both(s => egg(blouse, [s * head.R * 1.07, head.y - 0.085, 0.03], [0.018])),
      face(head, { skin, brow: hair, lash: hair, mouth: 'small' }),
    ),
    tag(
      'chest',
      loft(blazer, torso),
      front(blouse, blazer, torso, { from: 0.98, to: 1.22, wide: 0.006, neck: 0.06 }),
      cord(blazer, [
        [0, 0.98, 0.156, 0.007],
        [0, 0.86, 0.163, 0.007],
        [0, 0.775, 0.14, 0.006],
      ]),
      collar(blazer, 1.225, 0.118, 0.032, 0.2),
      [0.95, 0.895].map(y => egg(gold('Gold'), [0.022, y, 0.158], [0.015, 0.015, 0.01])),
    ),
    arms(feminine, blazer, [0.07, 0.064, 0.058], skin, { cuff: blouse }),
    tag('hips', egg(trousers, [0, 0.95, 0], [0.17, 0.13, 0.125])),
    legs(feminine, trousers, [0.088, 0.114, 0.134], { hem: 0.075 }),
    shoes(feminine, paint('Shoe', '#8a4632'), paint('Sole', '#5a2c24'), { w: 0.075, l: 0.27, thick: 0.04 }),
  );
}

/**
 * Holds the functions, not finished figures: nobody is modelled until a caller asks, and each call
 * returns a new figure.
 */
export const CLASSIC = [
  masculineCasual2,
  masculineCasualHoodie,
  masculinePunk,
  feminineCasual,
  femininePunk,
  feminineFormal,
];
