import { create } from 'zustand';
import { consumeSaved, saveForNextPage } from '../storage/storage.ts';

/** True after some code could not be loaded, and only a reload of the page can help. `ReloadBanner` offers that. */
export const useReloadNeeded = create(() => ({ isNeeded: false }));

const RELOADED_KEY = 'quorvel:renewed';

/** Reloads the page, and returns to the same screen. If something unsaved would be lost, the browser asks first. */
export function reloadHere(): void {
  saveForNextPage(RELOADED_KEY, 'yes');
  location.reload();
}

/** True once after `reloadHere`. */
export const consumeReloadedHere = (): boolean => consumeSaved(RELOADED_KEY) !== null;
