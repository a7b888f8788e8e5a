import { del, get, post, put } from '../endpoint.ts';
import { optional } from '../model.ts';
import type { Opaque } from '../opaque.ts';

/** A photo or note that someone left in a room. The room id of a den is the user id of its owner. */
export type RoomMemory = {
  readonly id: Opaque;
  readonly authorId: string;
  readonly authorName: string;
  /** Only set for photos. A path on the server. */
  readonly imageUrl?: string | null;
  /** The note, or the photo's caption. */
  readonly text: string;
  readonly createdAt: string;
};

export type RoomPhoto = RoomMemory & { readonly imageUrl: string };

export type RoomMemories = {
  readonly photos: readonly RoomPhoto[];
  readonly notes: readonly RoomMemory[];
  /** True if the user can remove other people's memories. */
  readonly canModerate: boolean;
};

const MEMORY = {
  authorId: 'text or empty',
  authorName: 'name',
  text: 'text or empty',
  createdAt: 'time',
} as const;
export const PHOTO = { ...MEMORY, imageUrl: 'text' } as const;

export const roomEndpoints = {
  memories: get('/api/rooms/{roomId}/memories', (roomId: string) => ({
    path: { roomId },
  })).answers<RoomMemories>({ photos: optional([PHOTO]), notes: optional([MEMORY]) }),
  addMemory: post(
    '/api/rooms/{roomId}/memories',
    (roomId: string, memory: { readonly text: string; readonly imageUrl?: string }) => ({
      path: { roomId },
      body: memory,
    }),
  ),
  updateMemory: put(
    '/api/rooms/{roomId}/memories/{memoryId}',
    (roomId: string, memoryId: Opaque, text: string) => ({ path: { roomId, memoryId }, body: { text } }),
  ),
  deleteMemory: del('/api/rooms/{roomId}/memories/{memoryId}', (roomId: string, memoryId: Opaque) => ({
    path: { roomId, memoryId },
  })),
};
