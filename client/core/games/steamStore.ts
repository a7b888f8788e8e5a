import type { SteamRegion } from '#contract/library/games.ts';
import { readStored, writeStored } from '../storage/storage.ts';

const KEY = 'quorvel:steamRegion';
let current: SteamRegion | undefined;

/** Returns the region whose Steam prices are shown on this device. Germany by default. */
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

export function openSteamStore(appId: number | string): void {
  window.open(`https://store.steampowered.com/app/${encodeURIComponent(appId)}`, '_blank', 'noopener');
}
