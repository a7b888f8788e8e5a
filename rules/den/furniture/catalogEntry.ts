import type { SeatPoint } from '../../rooms/seatLayout.ts';
import type { SlotContents } from './shelfProps.ts';

export type ItemGroup =
  | 'Seating'
  | 'Tables'
  | 'Shelves'
  | 'Living'
  | 'Kitchen'
  | 'Bathroom'
  | 'Plants'
  | 'Lighting'
  | 'Rugs'
  | 'Wall'
  | 'Collectables';

/** Fields for the additional colours of a piece. */
export type TintField = 'cushionColor' | 'potColor' | 'accentColor' | 'frameColor';

/**
 * One piece of furniture: what it is, how much floor it needs, where people sit on it, and which optional fields it can
 * have. All lengths are in metres. x runs along its width, z from its back to its front.
 */
export type CatalogEntry = {
  readonly label: string;
  readonly emoji?: string;
  readonly group: ItemGroup;
  readonly w: number;
  readonly d: number;
  readonly color: string;
  /** The piece stands against a wall or hangs on one, facing the room. */
  readonly wall?: true;
  /**
   * The piece has no collision box, because people can walk over it or past it. Game tables are the exception: they have
   * one, without their chairs.
   */
  readonly passable?: true;

  readonly seats?: readonly SeatPoint[];
  /** Height of the seats. 0.5 if missing. */
  readonly seatHeight?: number;
  /** Rotation of each seat relative to the piece, in radians. */
  readonly seatHeadings?: readonly number[];
  /** People lie on the piece instead of sitting. */
  readonly lie?: true;

  /**
   * Defaults for the additional colours. The editor shows them until the owner picks a colour. Until then, the piece itself
   * is painted in its own shades.
   */
  readonly tints?: { readonly [Field in TintField]?: string };
  /** Values of the field `variant`, with their labels. */
  readonly variants?: Readonly<Record<string, string>>;
  /** The light of the piece can be dimmed. */
  readonly brightness?: true;
  /** How far the piece can hang below and above its usual height, in metres. */
  readonly heightRange?: readonly [lowest: number, highest: number];
  /** Slots for small things on the piece, with their default contents. */
  readonly slots?: SlotContents;
  /** Content that the owner adds: a picture with its crop, photos, a text with its colour, or the day it was planted. */
  readonly content?: 'picture' | 'pins' | 'text' | 'planted';
};
