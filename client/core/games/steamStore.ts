import type { SteamRegion } from '#contract/library/games.ts';
import { readStored, writeStored } from '../storage/storage.ts';

const KEY = 'quorvel:steamRegion';
let current: SteamRegion | undefined;

/** Returns the region whose prices the Steam store shows on this device. */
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

/** Opens the store page of a game in a new window. */
export function openSteamStore(appId: number | string): void {
  window.open(`https://store.steampowered.com/app/${encodeURIComponent(appId)}`, '_blank', 'noopener');
}
