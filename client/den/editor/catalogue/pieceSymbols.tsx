/*
 * Supplies the symbol that stands for a piece in the catalogue, taken from its emoji or else from
 * a table of icons.
 */
import {
  Camera,
  Clock12,
  Disc3,
  Grid3x3,
  Lamp,
  type LucideIcon,
  Mailbox,
  PartyPopper,
  Projector,
  Sprout,
} from 'lucide-react';
import type { ReactNode } from 'react';
import type { DenItemType } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';

const PIECE_ICONS: Readonly<Partial<Record<DenItemType, LucideIcon>>> = {
  lavaLamp: Lamp,
  planetarium: Projector,
  grandfatherClock: Clock12,
  jukebox: Disc3,
  discoFloor: Grid3x3,
  confettiCannon: PartyPopper,
  mailbox: Mailbox,
  photoBooth: Camera,
  figTree: Sprout,
};

/** Returns the emoji of a piece, or its icon if it has none. */
export function getPieceSymbol(type: DenItemType): ReactNode {
  const Icon = PIECE_ICONS[type];
  // The emoji wins if a type has both. A type with neither gives undefined and shows an empty
  // space.
  return DEN_CATALOG[type].emoji ?? (Icon && <Icon />);
}
