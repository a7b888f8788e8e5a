import type { RoomMemory } from '#contract/places/rooms.ts';

/** A photo or note that someone left in a room. In dens, photos hang on a board instead. */
export type StoredMemory = Omit<RoomMemory, 'authorName'>;
