/*
 * Keeps the chosen Steam region in `current` and in storage. The first read loads it, and anything
 * but 'us' or 'gb' there counts as 'de'.
 */
import { readStored, writeStored } from '../storage.ts';

/** Whose prices the Steam store quotes. */
export type SteamRegion = 'de' | 'us' | 'gb';

const KEY = 'quorvel:steamRegion';
let current: SteamRegion | undefined;

export function steamRegion(): SteamRegion {
  if (!current) {
    const stored = readStored(KEY);
    current = stored === 'us' || stored === 'gb' ? stored : 'de';
  }
  return current;
}

export function setSteamRegion(region: SteamRegion): void {
  current = region;
  writeStored(KEY, region);
}
