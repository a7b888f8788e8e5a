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

/** The fields with a piece's second colours. */
export type TintField = 'cushionColor' | 'potColor' | 'accentColor' | 'frameColor';

/**
 * One piece of furniture: what it is, how much floor it takes, where people sit on it, and which optional fields of
 * an item it may have. Metres; x runs along its width, z from its back to its front.
 */
export type CatalogEntry = {
  readonly label: string;
  readonly emoji?: string;
  readonly group: ItemGroup;
  readonly w: number;
  readonly d: number;
  readonly color: string;
  /** Stands against a wall or hangs on one, facing the room. */
  readonly wall?: true;
  /** People walk over it or past it: it has no collision box of its own size. */
  readonly passable?: true;

  readonly seats?: readonly SeatPoint[];
  /** 0.5 when absent. */
  readonly seatHeight?: number;
  /** Radians that each seat is turned from the piece's own facing. */
  readonly seatHeadings?: readonly number[];
  /** People lie on it. */
  readonly lie?: true;

  /** Its second colours. Until the owner chooses, colour fields show these, and the piece is painted in its own shades. */
  readonly tints?: { readonly [Field in TintField]?: string };
  /** What its `variant` may be. */
  readonly variants?: Readonly<Record<string, string>>;
  /** Its light can be dimmed. */
  readonly brightness?: true;
  /** How far it may hang below and above its usual height. */
  readonly heightRange?: readonly [lowest: number, highest: number];
  /** Its places for small things. */
  readonly slots?: SlotContents;
  /** The owner's own content: a picture with its crop, photos, a text with its colour, or the day it was planted. */
  readonly content?: 'picture' | 'pins' | 'text' | 'planted';
};
