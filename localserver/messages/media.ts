/*
 * Stores uploaded files and manages the stickers and sounds of servers. An upload is read from a
 * form, stored and then recorded, and the caller gets back the address under which it was stored.
 * Stickers and sounds are entries in maps on the stored server, which are changed in place and
 * refer to a file by its address. Link previews and playlists are answered from the previews in
 * the database, without any network request.
 */
import { randomUUID } from 'node:crypto';
import type { mediaEndpoints, UploadResult } from '#contract/chat/media.ts';
import { type Check, record, text } from '#rules/checks.ts';
import { ownUpload, Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { recordUpload } from '../installation/record/uploads.ts';
import type { Account } from '../people/accounts.ts';
import { getServerFor, isAllowed } from '../places/membership.ts';
import type { StoredServer } from '../places/stored.ts';
import type { Handlers } from '../web/handlers.ts';
import type { ClientInfo } from '../web/http.ts';
import { storeFile } from '../web/uploads.ts';

/**
 * Passed to the request's body function, which returns the form once this check has accepted it.
 */
const formCheck: Check<FormData> = value => {
  if (!(value instanceof FormData)) throw new Refusal(400, 'The request is not a form.');
  return value;
};

/**
 * The part of a request that an upload needs.
 */
type UploadCall = {
  readonly database: Database;
  readonly user: Account;
  readonly client: ClientInfo;
  readonly body: (check: Check<FormData>) => FormData;
};

export async function readUploadedFile(body: UploadCall['body']) {
  const file = body(formCheck).get('file');
  // A missing field gives null and a plain text field gives a string, so this test refuses both.
  if (!(file instanceof File)) throw new Refusal(400, 'The form has no file.');
  const { name, size, type } = file;
  // Reads the whole file into memory.
  return { name, size, type, bytes: new Uint8Array(await file.arrayBuffer()) };
}

async function storeUpload({ database, user, client, body }: UploadCall): Promise<UploadResult> {
  const { name, size, type: givenType, bytes } = await readUploadedFile(body);
  // The type is empty when the sender doesn't know it. Replacing it here gives the stored file,
  // the record and the answer the same type.
  const type = givenType || 'application/octet-stream';
  // Has to come before recordUpload, which needs the address.
  const url = storeFile(database, name, { bytes, type });
  recordUpload(database, user, client, { path: url, name, type, bytes });
  return { url, name, type, size };
}

/**
 * Deletes a sticker or sound. Only the person who added it and people with permission to manage
 * stickers and sounds can do this.
 */
function remove(
  { servers }: Database,
  userId: string,
  id: string,
  shelf: (server: StoredServer) => Map<string, { readonly createdById: string }>,
) {
  // The request names no server, so all of them are searched. The ids are random UUIDs, so the
  // first match is the right one.
  const server = [...servers.values()].find(one => shelf(one).has(id));
  const found = server && shelf(server).get(id);
  // Covers an unknown id, for which there is no server either. After this line both server and
  // found are known to exist.
  if (!found) throw new Refusal(404, 'That has already been deleted.');
  if (found.createdById !== userId && !isAllowed(server, userId, 'ManageExpressions')) {
    throw new Refusal(403, "You don't have permission to delete this.");
  }
  shelf(server).delete(id);
}

export const mediaHandlers = {
  upload: storeUpload,
  uploadSuggestionImage: storeUpload,

  listStickers: ({ database, user, path }) => [
    ...getServerFor(database, user, path.serverId).stickers.values(),
  ],

  createSticker({ database, user, path, body }) {
    const { stickers } = getServerFor(database, user, path.serverId);
    const id = randomUUID();
    // The body is checked while the new entry is being built. If it is refused, the error comes
    // before set runs and the map stays as it was.
    stickers.set(id, {
      id,
      createdById: user.id,
      ...body(record({ name: text(64), url: ownUpload, type: text(100) })),
    });
  },

  deleteSticker: ({ database, user, path }) =>
    remove(database, user.id, path.stickerId, ({ stickers }) => stickers),

  listSounds: ({ database, user, path }) => [...getServerFor(database, user, path.serverId).sounds.values()],

  createSound({ database, user, path, body }) {
    const { sounds } = getServerFor(database, user, path.serverId);
    const id = randomUUID();
    sounds.set(id, {
      id,
      createdById: user.id,
      ...body(record({ name: text(64), emoji: text(16), url: ownUpload })),
    });
  },

  deleteSound: ({ database, user, path }) => remove(database, user.id, path.soundId, ({ sounds }) => sounds),

  /** This server never loads other websites. It only knows the link previews of the demo household. */
  unfurl({ database, query }) {
    const preview = database.linkPreviews.get(query.url ?? '') ?? {};
    return { ...preview, image: preview.image && new URL(preview.image, database.origin).href };
  },

  /** Playlists are not loaded, either. Every playlist contains the demo household's videos. */
  youtubePlaylist({ database }) {
    // Takes the 11 characters after "watch?v=" when they end the address. With "&t=5" behind them
    // there is no match, and the empty list makes flatMap skip that address.
    const videoIds = [...database.linkPreviews.keys()].flatMap(
      url => /watch\?v=([\w-]{11})$/.exec(url)?.[1] ?? [],
    );
    return { videoIds };
  },
} satisfies Partial<Handlers<typeof mediaEndpoints>>;
