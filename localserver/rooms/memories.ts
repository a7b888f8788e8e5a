/*
 * Serves the photos and notes that people leave in a room, and stores them by room id with the
 * newest first. checkAccess runs before a list is read or changed. Changes store a new array and
 * then send MemoriesChanged, which carries no data. Photos added in a den take another path: they
 * go to the den's own photo list, and are read from there too.
 */
import { randomUUID } from 'node:crypto';
import type { roomEndpoints } from '#contract/places/rooms.ts';
import { filled, optional, record, text } from '#rules/checks.ts';
import { ownUpload, Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { addPhoto, getDenPhotoList } from '../dens/photos.ts';
import type { Account } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import { findChannel, isAllowed } from '../places/membership.ts';
import type { Handlers } from '../web/handlers.ts';
import { requirePermissionFor } from './methods.ts';
import { checkAccess } from './people.ts';
import type { StoredMemory } from './stored.ts';

const MAX_NOTE_LENGTH = 200;

/**
 * In a channel's room this depends on the ManageMessages permission. Without a server the room can
 * only be moderated by the person whose id it has, which is the den's owner.
 */
function canModerateRoom(database: Database, { id }: Account, roomId: string): boolean {
  const server = findChannel(database, roomId)?.server;
  return server ? isAllowed(server, id, 'ManageMessages') : roomId === id;
}

type MemoryCall = {
  readonly database: Database;
  readonly user: Account;
  readonly path: { readonly roomId: string; readonly memoryId: string };
};

/** Changes or removes a memory. Only its author can do this, and moderators if `allowModerators` is set. */
function changeMemory(
  { database, user, path: { roomId, memoryId } }: MemoryCall,
  allowModerators: boolean,
  change: (memory: StoredMemory) => readonly StoredMemory[],
) {
  checkAccess(database, user, roomId);
  const memories = database.memories.get(roomId) ?? [];
  const memory = memories.find(({ id }) => id === memoryId);
  if (!memory) throw new Refusal(404, 'That has already been removed.');
  // The author always passes. Moderators pass only if the caller of this function allows it, which
  // deleting does and editing doesn't.
  if (memory.authorId !== user.id && !(allowModerators && canModerateRoom(database, user, roomId)))
    throw new Refusal(403, 'You can only remove your own photos and notes.');
  // The array that `change` returns takes the memory's place: one item edits it where it stands,
  // and an empty array removes it.
  database.memories.set(
    roomId,
    memories.flatMap(one => (one === memory ? change(one) : one)),
  );
  database.lounge.sendToRoom(roomId, 'MemoriesChanged');
}

export const memoryHandlers = {
  memories({ database, user, path: { roomId } }) {
    checkAccess(database, user, roomId);
    // Names are looked up when the list is read, so a changed display name also shows on old
    // memories.
    const memories = (database.memories.get(roomId) ?? []).map(memory => ({
      ...memory,
      authorName: getAccount(database, memory.authorId).profile.displayName,
    }));
    // An image is what makes a memory a photo; without one it is a note.
    return {
      photos: database.accounts.has(roomId)
        ? getDenPhotoList(database, roomId)
        : memories.flatMap(({ imageUrl, ...memory }) => (imageUrl ? { ...memory, imageUrl } : [])),
      notes: memories.filter(({ imageUrl }) => !imageUrl),
      canModerate: canModerateRoom(database, user, roomId),
    };
  },

  addMemory({ database, user, path: { roomId }, body }) {
    checkAccess(database, user, roomId);
    requirePermissionFor(database, user, roomId, 'SendMessages');
    const memory = body(record({ text: text(MAX_NOTE_LENGTH), imageUrl: optional(ownUpload) }));
    // addPhoto takes over completely here, so the photo isn't also stored in database.memories.
    if (memory.imageUrl && database.accounts.has(roomId)) {
      addPhoto(database, user, roomId, { imageUrl: memory.imageUrl, caption: memory.text });
      return;
    }
    // A photo may come without words, but a note of only spaces is refused.
    if (!memory.imageUrl && !memory.text.trim()) throw new Refusal(400, 'Write something first.');
    const memories = database.memories.get(roomId) ?? [];
    const id = randomUUID();
    const createdAt = new Date().toISOString();
    // The server's id, author and time come after the spread, so they win over fields of the same
    // name.
    database.memories.set(roomId, [{ ...memory, id, authorId: user.id, createdAt }, ...memories]);
    database.lounge.sendToRoom(roomId, 'MemoriesChanged');
  },

  updateMemory(call) {
    // Editing needs the same permission as writing, so someone who has lost it can't change old
    // notes but can still delete them.
    requirePermissionFor(call.database, call.user, call.path.roomId, 'SendMessages');
    const words = call.body(record({ text: filled(MAX_NOTE_LENGTH, 'Write something first.') })).text;
    changeMemory(call, false, memory => [{ ...memory, text: words }]);
  },

  deleteMemory: call => changeMemory(call, true, () => []),
} satisfies Handlers<typeof roomEndpoints>;
