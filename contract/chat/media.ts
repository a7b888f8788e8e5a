/*
 * Describes the media that clients upload or look up: files, stickers, sounds and previews of
 * links. Stickers and sounds are created from a `url` and not from a file, so the file needs an
 * address first, such as the one in `UploadResult`. Lists belong to a server, whereas deleting
 * takes only the id of the sticker or sound.
 */
import { del, get, post, upload } from '../endpoint.ts';
import { TEXTS } from '../model.ts';
import type { Opaque } from '../opaque.ts';
import { serverPath } from '../pathArgs.ts';

export type UploadResult = {
  /** A path on the server, such as `/api/uploads/<name>`. */
  readonly url: string;
  readonly name: string;
  /** Media type, such as `image/png`. */
  readonly type: string;
  /** In bytes. */
  readonly size: number;
};

export type Sticker = {
  readonly id: string;
  /**
   * Declared as `name` in `listStickers`, which removes invisible characters.
   */
  readonly name: string;
  readonly url: string;
  /**
   * Media type, passed to `createSticker` along with the address.
   */
  readonly type: string;
  readonly createdById: string;
};

/** A short clip that people in a voice channel can play for everyone there. */
export type SoundboardSound = {
  /**
   * Not a plain string like the id of a sticker. `deleteSound` takes it in the same form.
   */
  readonly id: Opaque;
  readonly name: string;
  readonly emoji: string;
  readonly url: string;
  readonly createdById: string;
};

/**
 * Every field can be missing or null, so an empty object is a valid preview and each part has to
 * be checked before it is shown.
 */
export type LinkPreview = {
  /** The page's canonical URL. */
  readonly url?: string | null;
  readonly title?: string | null;
  readonly description?: string | null;
  readonly image?: string | null;
  readonly siteName?: string | null;
  readonly authorName?: string | null;
  /** `video` for video pages. */
  readonly kind?: string | null;
};

/**
 * `createSticker` and `createSound` declare no answer, so the id of a new entry has to come from
 * loading the list.
 */
export const mediaEndpoints = {
  upload: upload('/api/uploads').answers<UploadResult>(),
  uploadSuggestionImage: upload('/api/suggestions/images').answers<UploadResult>(),

  listStickers: get('/api/servers/{serverId}/stickers', serverPath).answers<readonly Sticker[]>([
    { id: 'id', name: 'name', url: 'text' },
  ]),
  createSticker: post(
    '/api/servers/{serverId}/stickers',
    (serverId: string, name: string, url: string, type: string) => ({
      path: { serverId },
      body: { name, url, type },
    }),
  ),
  deleteSticker: del('/api/stickers/{stickerId}', (stickerId: string) => ({ path: { stickerId } })),

  listSounds: get('/api/servers/{serverId}/sounds', serverPath).answers<readonly SoundboardSound[]>([
    { name: 'name', url: 'text' },
  ]),
  createSound: post(
    '/api/servers/{serverId}/sounds',
    (serverId: string, name: string, emoji: string, url: string) => ({
      path: { serverId },
      body: { name, emoji, url },
    }),
  ),
  deleteSound: del('/api/sounds/{soundId}', (soundId: Opaque) => ({ path: { soundId } })),

  unfurl: get('/api/unfurl', (url: string) => ({ query: { url } })).answers<LinkPreview>(),
  youtubePlaylist: get('/api/youtube/playlist', (listId: string) => ({ query: { list: listId } })).answers<{
    readonly videoIds: readonly string[];
  }>({ videoIds: TEXTS }),
};
