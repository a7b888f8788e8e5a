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
import type { DenItemType } from '#contract/places/denLayout.ts';

/** Icons for pieces without an emoji. */
export const PIECE_ICONS: Readonly<Partial<Record<DenItemType, LucideIcon>>> = {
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
