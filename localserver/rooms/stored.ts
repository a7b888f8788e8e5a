import type { RoomMemory } from '#contract/places/rooms.ts';

/** Something that a person left in a room. In dens, photos hang on a board instead. */
export type StoredMemory = Omit<RoomMemory, 'authorName'>;
