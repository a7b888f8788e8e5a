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
  /** An absolute address. */
  readonly image: string | null;
  /** A store picture covers its box, a logo is shown whole. */
  readonly fit: 'cover' | 'contain';
};

/** All ways of writing a game's name share one: `Counter-Strike 2` and `COUNTERSTRIKE2`. */
const keyOf = (name: string) => name.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');

const known = new Map(Object.entries(KNOWN_GAMES).map(([name, game]) => [keyOf(name), { name, ...game }]));

/** What the server found, by key. What is out of date still serves until the next answer. */
const found = new Map<string, GameArtLookup & { readonly at: number }>();
/** In place of pictures that could not be loaded, by key. */
const repaired = new Map<string, string>();
const lookups = new Map<string, Promise<boolean>>();
const repairs = new Map<string, Promise<boolean>>();

/** Calls for what is under way share its outcome. */
function shared<Result>(running: Map<string, Promise<Result>>, key: string, run: () => Promise<Result>) {
  const promise = running.get(key) ?? run().finally(() => running.delete(key));
  running.set(key, promise);
  return promise;
}

/** How the server knows it. */
const canonicalName = (name: string) => known.get(keyOf(name))?.name ?? name.trim();

/** The same colour for the same name, always. */
function nameColor(name: string): string {
  let hash = 0;
  for (let at = 0; at < name.length; at += 1) hash = (hash * 31 + name.charCodeAt(at)) % 2 ** 32;
  return `hsl(${hash % 360} 55% 52%)`;
}

const headerImage = (appId: number) => `${STORE_PICTURES}/steam/apps/${appId}/header.jpg`;

/** Stores' lists come from outside: only pictures of the web and of the server are drawn. */
const pictureOf = (image: string | null | undefined) =>
  image && /^(https?:\/\/|\/)/i.test(image) ? getMediaUrl(image) : null;

export function steamAppIdFor(name: string): number | null {
  const key = keyOf(name);
  return known.get(key)?.appId ?? found.get(key)?.appId ?? null;
}

/** What is drawn for a game or program, as far as it is known by now. */
export function gameArtFor(name: string): GameArt {
  const key = keyOf(name);
  const game = known.get(key);
  const color = game?.color ?? nameColor(canonicalName(name));
  const appId = steamAppIdFor(name);
  if (appId) {
    const listed = game?.appId ? null : pictureOf(found.get(key)?.image);
    return { color, image: repaired.get(key) ?? listed ?? headerImage(appId), fit: 'cover' };
  }
  const image = game?.logo
    ? `${MEDIA_LIBRARY}/wiki/Special:FilePath/${encodeURIComponent(game.logo)}?width=256`
    : null;
  return { color, image, fit: 'contain' };
}

function remember(key: string, { appId, image }: GameArtLookup): void {
  found.set(key, { appId, image, at: Date.now() });
}

/**
 * Asks the server, where that may help. Never fails; `gameArtFor` tells what came of it. False when there was no answer: a
 * game without an app id may have one all the same.
 */
export function resolveGameArt(name: string): Promise<boolean> {
  const key = keyOf(name);
  const game = known.get(key);
  const { appId, at = 0 } = found.get(key) ?? {};
  const isFresh = getMsSince(at) < (appId ? FOUND_FOR_MS : NOT_FOUND_FOR_MS);
  if (game?.appId || game?.logo || isFresh) return Promise.resolve(true);
  return shared(lookups, key, async () => {
    try {
      remember(key, await gameApi.gameArt(canonicalName(name)));
      return true;
    } catch (error) {
      console.warn('Could not resolve game artwork', error);
      return false;
    }
  });
}

/** Takes over what a list of the store says. */
function rememberGameArt(name: string, appId: number, image: string | null): void {
  const key = keyOf(name);
  if (!known.get(key)?.appId) remember(key, { appId, image });
}
registerGameArt(rememberGameArt);

/** Finds another picture for one that could not be loaded. Never fails; true when `gameArtFor` gives another one now. */
export function repairGameArt(name: string, broken: string): Promise<boolean> {
  const key = keyOf(name);
  const replacement = repaired.get(key);
  const appId = steamAppIdFor(name);
  if (replacement && !repairs.has(key)) return Promise.resolve(replacement !== broken);
  if (!appId) return Promise.resolve(false);
  return shared(repairs, key, async () => {
    try {
      const image = pictureOf((await gameApi.gameDetails(appId)).headerImage);
      if (!image || image === broken) return false;
      repaired.set(key, image);
      return true;
    } catch (error) {
      console.warn('Could not repair game artwork', error);
      return false;
    }
  });
}
