/*
 * Builds decorative pieces, namely a globe, a statue, a vase with flowers, a cat asleep in its bed
 * and a soft toy, mostly from ellipsoids and cylinders that overlap. Shapes that these cannot
 * give, such as the vase's body and the cat's ears and tail, are made once under a fixed name in
 * the toolkit's cache. Such shapes must therefore not depend on an item's colour, which is passed
 * with the part instead. Groups carry a shared tilt or offset, so the parts inside can use simple
 * coordinates.
 */
import { ConeGeometry, TorusGeometry, Vector3 } from 'three';
import { FACING_FRONT, type Part } from '#rooms/themes/kit/parts.ts';
import { lathe } from '#scene/lathe.ts';
import { SIDES } from '#scene/pieces.ts';
import { shade } from '../../toolkit/colors.ts';
import type { PropFamily } from '../../toolkit/propToolkit.ts';

/** The patches of land on a globe: the direction of each from the globe's centre, and its radius. */
const LANDS = [
  [0.5, 0.6, 0.6, 0.11],
  [-0.7, 0.2, 0.68, 0.13],
  [0.1, -0.5, 0.86, 0.1],
  [0.85, 0.1, -0.5, 0.12],
  [-0.4, -0.3, -0.8, 0.13],
  [-0.2, 0.8, -0.4, 0.09],
] as const;

/**
 * The order matters in the vase: the index sets each flower's place and height, and the middle one
 * gets a brown centre where the others get a yellow one.
 */
const FLOWERS = ['#e05a7a', '#f2c14e', '#f4f1ea'];
const CAT = '#3a3330';

export const keepsakes: PropFamily = tools => {
  const { add, addGroup, cachedGeometry, knitMaterial, metal } = tools;

  return {
    globe(group, _item, color) {
      add(group, [
        ['cylinder', [0.2, 0.22, 0.04], [0, 0.02, 0], '#4a2f1e'],
        ['cylinder', [0.03, 0.05, 0.06], [0, 0.07, 0], '#5a3b26'],
        ['cylinder', [0.025, 0.03, 0.62], [0, 0.38, 0], '#5a3b26'],
      ]);
      // The group tilts the axis by 0.4 radians, about 23 degrees. Ball, ring, pins and lands are
      // all added to it, so they lean together while the stand stays upright.
      const tilted = addGroup(group, [0, 0.95, 0], [0, 0, -0.4]);
      add(tilted, [
        ['ellipsoid', [0.25, 0.25, 0.25], [0, 0, 0], color],
        ['ring', [0.27, 0.008], [0, 0, 0], metal('#c9a24b', 0.3)],
        ...SIDES.map(
          (end): Part => ['cylinder', [0.01, 0.01, 0.05], [0, end * 0.265, 0], metal('#c9a24b', 0.3)],
        ),
      ]);
      for (const [x, y, z, size] of LANDS) {
        // The listed directions are only roughly of length 1, so they are normalised before being
        // used as a distance and as an axis.
        const out = new Vector3(x, y, z).normalize();
        const land = addGroup(tilted, [0, 0, 0]);
        // The ball's radius is 0.25. A patch centred at 0.236 and 0.02 thick on either side
        // reaches 0.256, so it rises just 0.006 above the sea in its middle.
        land.position.copy(out.clone().multiplyScalar(0.236));
        land.lookAt(land.localToWorld(out.clone()));
        // This turns the patch's thin z axis outwards, which lays it flat on the ball. The
        // direction is in the tilted group's own coordinates, so the tilt is added by the parent.
        land.quaternion.setFromUnitVectors(new Vector3(0, 0, 1), out);
        add(land, [
          ['ellipsoid', [size, size * 0.7, 0.02], [0, 0, 0], '#4f9a5a'],
          ['ellipsoid', [size * 0.5, size * 0.6, 0.02], [size * 0.5, -size * 0.5, -0.004], '#6aa85f'],
        ]);
      }
    },
    // The pedestal's top slab ends at 0.745, exactly where the bust's foot begins (0.785 - 0.04).
    // Hair, eyes and mouth are darker shades of the one colour, so the face stays readable for a
    // bust in a single material.
    statue(group, _item, color) {
      add(group, [
        ['box', [0.4, 0.7, 0.4], [0, 0.35, 0], '#8a8378', { corner: 0.015 }],
        ['box', [0.46, 0.05, 0.46], [0, 0.72, 0], '#9a9488', { corner: 0.015 }],
        ['box', [0.46, 0.06, 0.46], [0, 0.03, 0], '#9a9488', { corner: 0.015 }],
        ['cylinder', [0.09, 0.14, 0.08], [0, 0.785, 0], color],
        ['ellipsoid', [0.17, 0.2, 0.11], [0, 0.98, 0], color],
        ['cylinder', [0.05, 0.065, 0.1], [0, 1.17, 0.01], color],
        ['ellipsoid', [0.1, 0.13, 0.11], [0, 1.3, 0.01], color],
        ['ellipsoid', [0.108, 0.075, 0.12], [0, 1.38, -0.012], shade(color, 0.9)],
        ['ellipsoid', [0.016, 0.03, 0.02], [0, 1.295, 0.118], color],
        ...SIDES.flatMap((side): Part[] => [
          ['ellipsoid', [0.075, 0.065, 0.085], [side * 0.15, 1.06, 0], color],
          ['ellipsoid', [0.02, 0.03, 0.015], [side * 0.1, 1.3, 0.01], color],
          ['ellipsoid', [0.022, 0.01, 0.012], [side * 0.04, 1.318, 0.105], shade(color, 0.72)],
        ]),
        ['ellipsoid', [0.03, 0.008, 0.01], [0, 1.245, 0.105], shade(color, 0.75)],
      ]);
    },
    vase(group, _item, color) {
      const vase = cachedGeometry('vase', () => {
        // Pairs of radius and height, from the axis at the bottom up the outside to the rim at
        // 0.775, then down inside to 0.66 and back to the axis. The vase is therefore closed just
        // below its neck, and only a shallow mouth is open.
        const outline = [
          [0, 0],
          [0.1, 0],
          [0.11, 0.02],
          [0.155, 0.18],
          [0.165, 0.32],
          [0.13, 0.48],
          [0.075, 0.58],
          [0.068, 0.66],
          [0.092, 0.76],
          [0.088, 0.775],
          [0.06, 0.68],
          [0, 0.66],
        ] as const;
        return lathe(outline, 32);
      });
      // The ring radii follow the outline: at height 0.3 the wall is about 0.164 from the axis, so
      // a ring of 0.162 lies half in it. Changing the outline means changing these too.
      add(group, [
        ['shape', vase, [0, 0, 0], color],
        ['ring', [0.162, 0.006], [0, 0.3, 0], shade(color, 1.5), { turn: FACING_FRONT }],
        ['ring', [0.152, 0.004], [0, 0.38, 0], shade(color, 1.5), { turn: FACING_FRONT }],
        ...FLOWERS.flatMap((flower, at): Part[] => {
          // The first flower gets x -0.05, z -0.04 and top 1.27; each later one stands 0.04
          // further forward and blooms 0.06 lower.
          const [x, z, top] = [[-0.05, 0.04, 0][at] ?? 0, (at - 1) * 0.04, 1.27 - 0.06 * at];
          // Stems lean to the side they stand on, and the blooms sit at x * 1.6 to follow: -0.05
          // becomes -0.08. The stems' lower ends at about 0.725 are below the rim, so they vanish
          // into the mouth.
          const lean = x * 1.2;
          return [
            ['cylinder', [0.005, 0.005, 0.55], [x, 1, z], '#4f7d4a', { turn: [0, 0, -lean] }],
            [
              'ellipsoid',
              [0.05, 0.022, 0.028],
              [x + 0.03, 0.98 + 0.05 * at, z],
              '#5d8f55',
              { turn: [0, at, 0.5] },
            ],
            ...[0, 1, 2, 3, 4].map((petal): Part => {
              // Five petals at steps of 72 degrees. Turning each by -angle points its long side
              // away from the centre, and the tilt of 0.35 lifts the outer end so the bloom forms
              // a cup.
              const angle = (petal * 2 * Math.PI) / 5;
              const place = [x * 1.6 + 0.032 * Math.cos(angle), top, z + 0.032 * Math.sin(angle)] as const;
              return ['ellipsoid', [0.034, 0.018, 0.026], place, flower, { turn: [0, -angle, 0.35] }];
            }),
            ['ellipsoid', [0.02, 0.016, 0.02], [x * 1.6, top + 0.012, z], at === 1 ? '#b8673f' : '#f2c14e'],
          ];
        }),
      ]);
    },
    catBed(group, _item, color) {
      const ear = cachedGeometry('cat ear', () => new ConeGeometry(0.022, 0.05, 8));
      // An arc of 3.4 radians is slightly more than half a circle. It is laid flat inside the
      // cached builder, so this happens once and the part itself only has to turn around the
      // vertical axis.
      const tail = cachedGeometry('cat tail', () =>
        new TorusGeometry(0.13, 0.024, 8, 20, 3.4).rotateX(Math.PI / 2),
      );
      add(group, [
        ['ring', [0.26, 0.09], [0, 0.09, 0], knitMaterial(color), { turn: FACING_FRONT }],
        ['cylinder', [0.26, 0.26, 0.1], [0, 0.055, 0], shade(color, 1.2), { soft: true }],
      ]);
      // The cat's coordinates start at the middle of the cushion. Its body reaches down to 0.055 +
      // 0.13 - 0.09 = 0.095, a little below the cushion's top at 0.105, so it seems to sink in.
      add(addGroup(group, [0, 0.055, 0]), [
        ['ellipsoid', [0.17, 0.09, 0.13], [-0.01, 0.13, 0.02], CAT, { soft: true }],
        ['ellipsoid', [0.075, 0.062, 0.066], [0.115, 0.16, 0.075], CAT, { soft: true }],
        ['ellipsoid', [0.028, 0.018, 0.02], [0.142, 0.143, 0.125], '#d8cfc6'],
        ['ellipsoid', [0.008, 0.006, 0.006], [0.145, 0.153, 0.145], '#c8605a'],
        ...SIDES.map(
          (side): Part => [
            'shape',
            ear,
            [0.115 + side * 0.036, 0.225, 0.065],
            CAT,
            { turn: [0, 0, -0.3 * side] },
          ],
        ),
        ['shape', tail, [0, 0.1, 0.02], CAT, { turn: [0, 2.2, 0] }],
      ]);
    },
    plushie(group, _item, color) {
      // Used for all fabric parts. Eyes and nose go without it, which sets them apart from the
      // plush.
      const soft = { soft: true };
      add(group, [
        ['ellipsoid', [0.12, 0.13, 0.1], [0, 0.12, 0], color, soft],
        ['ellipsoid', [0.075, 0.085, 0.03], [0, 0.12, 0.078], '#f3e3c8', soft],
        ['ellipsoid', [0.1, 0.09, 0.09], [0, 0.3, 0], color, soft],
        ...SIDES.flatMap((side): Part[] => [
          ['ellipsoid', [0.035, 0.035, 0.02], [side * 0.07, 0.38, 0], color, soft],
          ['ellipsoid', [0.02, 0.02, 0.012], [side * 0.07, 0.38, 0.013], '#f3e3c8', soft],
          ['ellipsoid', [0.04, 0.04, 0.04], [side * 0.1, 0.14, 0.05], color, soft],
          ['ellipsoid', [0.042, 0.045, 0.05], [side * 0.065, 0.04, 0.085], color, soft],
          ['ellipsoid', [0.009, 0.011, 0.006], [side * 0.036, 0.318, 0.083], '#2a1a20'],
        ]),
        ['ellipsoid', [0.035, 0.025, 0.015], [0, 0.28, 0.085], '#f3e3c8', soft],
        ['ellipsoid', [0.011, 0.008, 0.006], [0, 0.29, 0.1], '#2a1a20'],
      ]);
    },
  };
};
