/*
 * Describes lounge furniture as data: each entry lists pieces with a shape, a paint, a position
 * and sometimes a scale and a turn. A shape is either a name from FURNITURE_SHAPES or a function
 * that makes its own geometry, as slab, tube and turned supply. No geometry is created when
 * FURNITURE is defined, because the shapes are still functions then. Paints stay plain strings
 * until the furniture is placed, when a room's colours can replace the defaults.
 */
import {
  type BufferGeometry,
  CylinderGeometry,
  Shape,
  ShapeGeometry,
  SphereGeometry,
  TorusGeometry,
} from 'three';
import { lathe, type Profile } from '#scene/lathe.ts';
import { mirrorList, type Piece, SIDES, type Triple } from '#scene/pieces.ts';
import { roundedBox } from '../kit/roundedBox.ts';

/**
 * Shapes that pieces refer to by name and stretch with their own scale. Apart from the leaf they
 * have a radius of 1, so the scale reads as half the size: the coffee table's egg with 1.05 is 2.1
 * wide.
 */
export const FURNITURE_SHAPES = {
  ball: () => new SphereGeometry(1, 16, 10),
  egg: () => new SphereGeometry(1, 40, 20),
  disc: () => new CylinderGeometry(1, 1, 0.035, 48),
  // A torus is made upright in the xy plane, so it is turned to lie flat around the rug.
  hoop: () => new TorusGeometry(1, 0.018, 8, 48).rotateX(Math.PI / 2),
  leaf: () => {
    // A new shape starts at the origin, which makes the leaf's root the point that it is turned
    // and scaled around. The outline is flat, so its paint must be in THIN_PAINTS to be seen from
    // behind.
    const outline = new Shape();
    outline.quadraticCurveTo(-0.18, 0.42, -0.055, 0.9);
    outline.quadraticCurveTo(0.17, 0.54, 0.02, 0.05);
    outline.closePath();
    return new ShapeGeometry(outline, 12);
  },
};
type FurniturePiece = Piece<keyof typeof FURNITURE_SHAPES, string>;

/** The parts of furniture whose colour a room can change. */
export type FurnitureColor = 'carpetBlue' | 'metal' | 'wood' | 'carpet' | 'book1' | 'book2';

/**
 * The width is what a requested width is divided by, and the result scales all three directions. A
 * coffee table of 2.1 that is placed with a width of 4.2 becomes twice as high too.
 */
export type Furniture = {
  /** The furniture's width before scaling, in metres. */
  readonly width: number;
  /** The default colour of each paint. A paint that isn't listed here is itself a colour, such as `#ffffff`. */
  readonly colors?: Readonly<Record<string, string>>;
  /** The roughness of paints that don't use the default. */
  readonly roughness?: Readonly<Record<string, number>>;
  readonly pieces: readonly FurniturePiece[];
};

/**
 * Keeps the rounding under half of the shortest side, since two rounded edges have to fit in it.
 * With a shortest side of 0.1, a radius of 0.08 becomes 0.049. The lower limit of 0.001 keeps the
 * radius positive for very thin slabs.
 */
const slab = (size: Triple, paint: string, at: Triple, radius = 0.08): FurniturePiece => {
  const most = Math.min(...size.map(side => side / 2 - 0.001));
  return [() => roundedBox({ size, radius: Math.max(0.001, Math.min(radius, most)), steps: 1 }), paint, at];
};
const tube =
  (top: number, bottom: number, height: number, sides = 24): (() => BufferGeometry) =>
  () =>
    new CylinderGeometry(top, bottom, height, sides);
/**
 * Spins a profile of [radius, height] points around the vertical axis, in 24 segments.
 */
const turned =
  (profile: Profile): (() => BufferGeometry) =>
  () =>
    lathe(profile, 24);
/**
 * The leg tapers from 0.075 at the floor to 0.055. Its top is at 0.355, inside the chair's seat
 * and the sofa's base, so no gap shows between them.
 */
const leg = (x: number, z: number, paint: string): FurniturePiece => [
  tube(0.055, 0.075, 0.35, 12),
  paint,
  [x, 0.18, z],
];

/**
 * Seven leaves share one root at the height of the soil and are spread evenly around the pot. Odd
 * ones are darker and lean the other way, and the height repeats in threes. Leaf 5, for example,
 * is dark, turned by 5/7 of a circle and scaled to 0.9 + 0.18 × 2 = 1.26.
 */
const LEAVES = Array.from({ length: 7 }, (_, at): FurniturePiece => {
  const isOdd = at % 2 === 1;
  const turn = (at / 7) * 2 * Math.PI;
  return [
    'leaf',
    isOdd ? 'darkLeaf' : 'leaf',
    [0, 0.56, 0],
    [0.9, 0.9 + 0.18 * (at % 3), 1],
    [-0.12, turn, isOdd ? 0.22 : -0.22],
  ];
});

/** The paints of thin parts, such as leaves. Their materials are visible from both sides. */
export const THIN_PAINTS: ReadonlySet<string> = new Set(['leaf', 'darkLeaf']);

/** Furniture by name. Sizes are in metres. The origin of each piece is on the floor, and its front faces +z. */
export const FURNITURE: Readonly<Record<string, Furniture>> = {
  loungeDesignChair: {
    width: 1.2,
    colors: { carpetBlue: '#4d766c', metal: '#765b48' },
    pieces: [
      slab([1.05, 0.28, 0.9], 'carpetBlue', [0, 0.43, 0.04], 0.13),
      slab([0.98, 0.58, 0.25], 'carpetBlue', [0, 0.81, -0.31], 0.12),
      slab([0.86, 0.17, 0.65], '#ffffff', [0, 0.59, 0.08]),
      ...mirrorList(side => [
        slab([0.16, 0.3, 0.8], 'carpetBlue', [side * 0.5, 0.61, 0.02], 0.075),
        leg(side * 0.38, -0.3, 'metal'),
        leg(side * 0.38, 0.34, 'metal'),
      ]),
    ],
  },
  loungeDesignSofa: {
    width: 3.3,
    colors: { carpetBlue: '#315f55' },
    pieces: [
      slab([3.3, 0.24, 1.12], '#453d37', [0, 0.2, 0], 0.11),
      slab([3.05, 0.34, 0.94], 'carpetBlue', [0, 0.49, 0.03], 0.15),
      ...[-1.04, 0, 1.04].map(x => slab([0.96, 0.65, 0.25], 'carpetBlue', [x, 0.94, -0.36], 0.12)),
      ...mirrorList(side => [
        slab([0.32, 0.62, 1.02], 'carpetBlue', [side * 1.49, 0.64, 0.02], 0.13),
        ...SIDES.map(end => leg(side * 1.28, end * 0.35, '#6d5847')),
      ]),
    ],
  },
  tableCoffee: {
    width: 2.1,
    colors: { wood: '#b48a63' },
    roughness: { wood: 0.42 },
    pieces: [
      ['egg', 'wood', [0, 0.76, 0], [1.05, 0.065, 0.48]],
      slab([0.18, 0.52, 0.18], '#765b48', [0, 0.43, 0], 0.07),
      slab([0.74, 0.13, 0.52], '#765b48', [0, 0.13, 0], 0.06),
    ],
  },
  pottedPlant: {
    width: 1.2,
    colors: { leaf: '#74b396', darkLeaf: '#579a81' },
    pieces: [
      [
        turned([
          [0.2, 0],
          [0.27, 0.08],
          [0.32, 0.52],
          [0.26, 0.56],
          [0.24, 0.48],
          [0.18, 0.12],
          [0, 0.12],
        ]),
        '#c88765',
        [0, 0.02, 0],
      ],
      [tube(0.275, 0.275, 0.055), '#6f5848', [0, 0.56, 0]],
      ...LEAVES,
    ],
  },
  lampRoundFloor: {
    width: 0.6,
    roughness: { '#897862': 0.38 },
    pieces: [
      [tube(0.34, 0.4, 0.08), '#7e6a56', [0, 0.04, 0]],
      [tube(0.035, 0.05, 1.72, 16), '#897862', [0, 0.91, 0]],
      [
        turned([
          [0.22, 0],
          [0.38, 0.38],
          [0.34, 0.48],
          [0.22, 0.45],
        ]),
        '#f2dfb6',
        [0, 1.62, 0],
      ],
      ['ball', '#fff0c8', [0, 1.57, 0], [0.19, 0.13, 0.19]],
    ],
  },
  rugRounded: {
    width: 2,
    colors: { carpet: '#c98c76' },
    pieces: [
      ['disc', 'carpet', [0, 0.025, 0], [1, 1, 0.72]],
      ['hoop', '#e8b39a', [0, 0.05, 0], [1, 1, 0.72]],
    ],
  },
  bookcaseOpen: {
    width: 1.2,
    colors: { wood: '#80634d' },
    pieces: [
      ...SIDES.map(side => slab([0.08, 1.7, 0.28], 'wood', [side * 0.48, 0.85, 0], 0.035)),
      ...[0.08, 0.58, 1.08, 1.58].map(y => slab([1.04, 0.08, 0.32], 'wood', [0, y, 0], 0.035)),
      ...['#bf765e', '#e1c49a', '#627c6d', '#a88b70'].map((paint, at) =>
        slab([0.18, 0.34 + 0.08 * (at % 2), 0.19], paint, [-0.28 + 0.18 * at, 0.29, 0], 0.025),
      ),
    ],
  },
  books: {
    width: 1.2,
    colors: { book1: '#7d8e78', book2: '#d2b88a' },
    pieces: [
      slab([0.48, 0.07, 0.3], 'book1', [-0.08, 0.04, 0], 0.025),
      slab([0.48, 0.07, 0.3], 'book2', [0.08, 0.13, 0], 0.025),
    ],
  },
};
