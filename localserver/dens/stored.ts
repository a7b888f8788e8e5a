import type { DenLayout, PhotoPin } from '#contract/places/denLayout.ts';
import type { DenEntryRequest, GuestbookNote } from '#contract/places/dens.ts';

type StoredNote = Pick<GuestbookNote, 'text' | 'gift'> & { readonly id: string; readonly authorId: string };

type StoredTrack = { readonly title: string; readonly url: string };

/** A person's den, with everything that visitors left there. */
export type StoredDen = {
  layout: DenLayout;
  /**
   * Photos waiting for the owner's first photo board. Until then, clients show them on a board that
   * isn't part of the layout.
   */
  loosePins: readonly PhotoPin[];
  /** Address of a photo → the person who added it. Photos without an entry are the owner's. */
  readonly photographers: Map<string, { readonly authorId: string; readonly takenAt: string }>;
  /** Newest first. */
  notes: readonly StoredNote[];
  tracks: readonly StoredTrack[];
  readonly likedBy: Set<string>;
  visits: number;
};

/** Someone's request to visit a den. After the owner has approved it, it also represents the visit. */
export type StoredDenEntry = {
  readonly id: string;
  readonly ownerId: string;
  readonly visitorId: string;
  readonly expiresAt: string;
  status: DenEntryRequest['status'];
  /** True once the visitor has come in, so that a reconnect doesn't count as another visit. */
  isCounted: boolean;
  /** When the visitor was last online. */
  seenAt: number;
};
