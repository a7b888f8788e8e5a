import type { GameArtLookup } from '#contract/library/games.ts';
import { getMediaUrl, MEDIA_LIBRARY, STORE_PICTURES } from '../platform/origins.ts';
import { getMsSince } from '../time/getMsSince.ts';
import { gameApi } from './gameApi.ts';
import { registerGameArt } from './gameDetails.ts';
import { KNOWN_GAMES } from './knownGames.ts';

const FOUND_FOR_MS = 24 * 60 * 60_000;
const NOT_FOUND_FOR_MS = 5 * 60_000;

type GameArt = {
  readonly color: string;
  /** An absolute URL. */
  readonly image: string | null;
  /** Store pictures fill their box, and may be cropped. Logos are shown whole. */
  readonly fit: 'cover' | 'contain';
};

/** Returns the same key for all spellings of a game, such as `Counter-Strike 2` and `COUNTERSTRIKE2`. */
const getKey = (name: string) => name.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');

const known = new Map(Object.entries(KNOWN_GAMES).map(([name, game]) => [getKey(name), { name, ...game }]));

/** The server's responses, by key. An outdated one is used until the next response. */
const found = new Map<string, GameArtLookup & { readonly at: number }>();
/** Replacements for pictures that could not be loaded, by key. */
const repaired = new Map<string, string>();
const lookups = new Map<string, Promise<boolean>>();
const repairs = new Map<string, Promise<boolean>>();

/** Calls with the same key share one running request. */
function runOnce<Result>(running: Map<string, Promise<Result>>, key: string, run: () => Promise<Result>) {
  const promise = running.get(key) ?? run().finally(() => running.delete(key));
  running.set(key, promise);
  return promise;
}

/** Returns the name under which the server knows the game. */
const canonicalName = (name: string) => known.get(getKey(name))?.name ?? name.trim();

/** Returns a colour that is always the same for the same name. */
function nameColor(name: string): string {
  let hash = 0;
  for (let at = 0; at < name.length; at += 1) hash = (hash * 31 + name.charCodeAt(at)) % 2 ** 32;
  return `hsl(${hash % 360} 55% 52%)`;
}

const headerImage = (appId: number) => `${STORE_PICTURES}/steam/apps/${appId}/header.jpg`;

/**
 * Returns a picture's URL, or null if it leads neither to the web nor to the server. The URLs come from an outside store,
 * and others could run a script.
 */
const getPicture = (image: string | null | undefined) =>
  image && /^(https?:\/\/|\/)/i.test(image) ? getMediaUrl(image) : null;

export function steamAppIdFor(name: string): number | null {
  const key = getKey(name);
  return known.get(key)?.appId ?? found.get(key)?.appId ?? null;
}

export function gameArtFor(name: string): GameArt {
  const key = getKey(name);
  const game = known.get(key);
  const color = game?.color ?? nameColor(canonicalName(name));
  const appId = steamAppIdFor(name);
  if (appId) {
    const listed = game?.appId ? null : getPicture(found.get(key)?.image);
    return { color, image: repaired.get(key) ?? listed ?? headerImage(appId), fit: 'cover' };
  }
  const image = game?.logo
    ? `${MEDIA_LIBRARY}/wiki/Special:FilePath/${encodeURIComponent(game.logo)}?width=256`
    : null;
  return { color, image, fit: 'contain' };
}

function saveArt(key: string, { appId, image }: GameArtLookup): void {
  found.set(key, { appId, image, at: Date.now() });
}

/**
 * Requests a game's picture from the server, unless it is already known. Never rejects: `gameArtFor` returns the result.
 * Resolves to false if the request failed. Then a missing app id doesn't mean that the game has none.
 */
export function resolveGameArt(name: string): Promise<boolean> {
  const key = getKey(name);
  const game = known.get(key);
  const { appId, at = 0 } = found.get(key) ?? {};
  const isFresh = getMsSince(at) < (appId ? FOUND_FOR_MS : NOT_FOUND_FOR_MS);
  if (game?.appId || game?.logo || isFresh) return Promise.resolve(true);
  return runOnce(lookups, key, async () => {
    try {
      saveArt(key, await gameApi.gameArt(canonicalName(name)));
      return true;
    } catch (error) {
      console.warn('Could not resolve game artwork', error);
      return false;
    }
  });
}

/** Saves a game's app id and picture from elsewhere, unless its app id is already known. */
function rememberGameArt(name: string, appId: number, image: string | null): void {
  const key = getKey(name);
  if (!known.get(key)?.appId) saveArt(key, { appId, image });
}
registerGameArt(rememberGameArt);

/**
 * Finds another picture for one that could not be loaded. Never rejects. Resolves to true if `gameArtFor` now
 * returns a different picture.
 */
export function repairGameArt(name: string, broken: string): Promise<boolean> {
  const key = getKey(name);
  const replacement = repaired.get(key);
  const appId = steamAppIdFor(name);
  if (replacement && !repairs.has(key)) return Promise.resolve(replacement !== broken);
  if (!appId) return Promise.resolve(false);
  return runOnce(repairs, key, async () => {
    try {
      const image = getPicture((await gameApi.gameDetails(appId)).headerImage);
      if (!image || image === broken) return false;
      repaired.set(key, image);
      return true;
    } catch (error) {
      console.warn('Could not repair game artwork', error);
      return false;
    }
  });
}
