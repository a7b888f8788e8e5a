/*
 * Keeps the user's choice of emotes on this device and checks it when loading, since stored data
 * may be outdated or malformed.
 */
import type { EmoteId } from '#contract/loungeHub.ts';
import { readStoredJson, writeStored } from '#core/storage/storage.ts';
import { EMOTES } from '#rules/appearance/emotes.ts';

const WHEEL_KEY = 'quorvel.emoteWheel';
export const WHEEL_SIZE = 6;
const DEFAULT_WHEEL: readonly EmoteId[] = ['wave', 'yes', 'no', 'jump', 'cheer', 'dance'];

/** Loads the user's emote menu from this device: up to six different emotes. */
export function loadEmoteWheel(): readonly EmoteId[] {
  const stored = readStoredJson(WHEEL_KEY);
  if (!Array.isArray(stored)) return DEFAULT_WHEEL;
  // Keeps the stored order but drops duplicates and ids that no longer match an emote.
  const known = [...new Set(stored)].flatMap(id => EMOTES.find(emote => emote.id === id)?.id ?? []);
  // An empty menu can't be kept: it loads as the default.
  return known.length > 0 ? known.slice(0, WHEEL_SIZE) : DEFAULT_WHEEL;
}

export function saveEmoteWheel(ids: readonly EmoteId[]): void {
  writeStored(WHEEL_KEY, JSON.stringify(ids.slice(0, WHEEL_SIZE)));
}
