import type { RoomMemory } from '#contract/places/rooms.ts';

/** What somebody left in a room. The photos of a den hang on its boards instead. */
export type StoredMemory = Omit<RoomMemory, 'authorName'>;
