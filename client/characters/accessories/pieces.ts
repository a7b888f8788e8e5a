import { bothSides, type Piece } from '../kit/pieces.ts';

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

export type AccessoryPiece = Piece<ShapeName, Paint>;
export type AccessoryPieces = readonly AccessoryPiece[];

/** The same on the left and on the right. */
export const both: (pieces: (side: -1 | 1) => AccessoryPieces) => AccessoryPieces = bothSides;

export const times = (count: number, piece: (index: number) => AccessoryPiece): AccessoryPieces =>
  Array.from({ length: count }, (_, index) => piece(index));

/** Lies a ring or a disc on its side. */
export const QUARTER = Math.PI / 2;
export const FIFTH = (2 * Math.PI) / 5;
