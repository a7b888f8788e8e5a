import type { DenLayout, PhotoPin } from '#contract/places/denLayout.ts';
import type { DenEntryRequest, GuestbookNote } from '#contract/places/dens.ts';

type StoredNote = Pick<GuestbookNote, 'text' | 'gift'> & { readonly id: string; readonly authorId: string };

type StoredTrack = { readonly title: string; readonly url: string };

/** A person's den, with what its visitors have left there. */
export type StoredDen = {
  layout: DenLayout;
  /** Photos that wait for the owner's first board. Until then they hang on one of their own. */
  loosePins: readonly PhotoPin[];
  /** Who took the photos that were taken in the den, by their address. The owner brought the others. */
  readonly photographers: Map<string, { readonly authorId: string; readonly takenAt: string }>;
  /** The newest first. */
  notes: readonly StoredNote[];
  tracks: readonly StoredTrack[];
  readonly likedBy: Set<string>;
  visits: number;
};

/** Somebody's wish to visit a den, and what became of it. Approved, it lasts as long as the visit. */
export type StoredDenEntry = {
  readonly id: string;
  readonly ownerId: string;
  readonly visitorId: string;
  readonly expiresAt: string;
  status: DenEntryRequest['status'];
  /** The visitor has come in. They may come back after a lost connection. */
  isCounted: boolean;
  /** When the visitor was last connected. */
  seenAt: number;
};
