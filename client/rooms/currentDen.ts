import type { DenLayout } from '#contract/places/denLayout.ts';
import type { RoomPhoto } from '#contract/places/rooms.ts';
import { defaultDen } from '#rules/den/presets.ts';

let currentDen: DenLayout = defaultDen();
let denPhotos: readonly RoomPhoto[] = [];

/** The den that is on screen, the owner's unsaved changes included. */
export const getCurrentDen = (): DenLayout => currentDen;
export function setCurrentDen(den: DenLayout): void {
  currentDen = den;
}

/** The photos that were taken in it, for the board that hangs by itself. */
export const getDenPhotos = (): readonly RoomPhoto[] => denPhotos;
export function setDenPhotos(photos: readonly RoomPhoto[]): void {
  denPhotos = photos;
}
