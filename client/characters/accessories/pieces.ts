/** What worn and held things are built of: coloured solids, in units of the place they sit on. +y is up, +z the front. */

export type ShapeName = 'sphere' | 'hemi' | 'cone' | 'cyl' | 'torus' | 'ring' | 'box' | 'arc' | 'heart';

/** `main` is the colour that was chosen. */
export type Paint = 'main' | keyof typeof ACCESSORY_PAINTS;

export const ACCESSORY_PAINTS = {
  white: '#fbf7f2',
  dark: '#2d2a33',
  gold: '#f2c14e',
  pink: '#ff9fbf',
  leaf: '#6fbf6a',
  skin: '#f4c7a8',
} as const;

type Triple = readonly [x: number, y: number, z: number];

export type AccessoryPiece = readonly [
  shape: ShapeName,
  paint: Paint,
  place: Triple,
  scale?: Triple,
  /** Radians about x, y and z. */
  turn?: Triple,
];
export type AccessoryPieces = readonly AccessoryPiece[];

/** The same on the left and on the right. */
export const both = (pieces: (side: -1 | 1) => AccessoryPieces): AccessoryPieces => [
  ...pieces(-1),
  ...pieces(1),
];

export const times = (count: number, piece: (index: number) => AccessoryPiece): AccessoryPieces =>
  Array.from({ length: count }, (_, index) => piece(index));

/** Lies a ring or a disc on its side. */
export const QUARTER = Math.PI / 2;
export const FIFTH = (2 * Math.PI) / 5;
