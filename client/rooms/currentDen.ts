import type { DenLayout } from '#contract/places/denLayout.ts';
import type { RoomPhoto } from '#contract/places/rooms.ts';
import { defaultDen } from '#rules/den/presets.ts';

let currentDen: DenLayout = defaultDen();
let denPhotos: readonly RoomPhoto[] = [];

/** Returns the den on screen, including the owner's unsaved changes. */
export const getCurrentDen = (): DenLayout => currentDen;
export function setCurrentDen(den: DenLayout): void {
  currentDen = den;
}

/** Returns the photos taken in the den. An automatic board shows them until the owner adds a photo board. */
export const getDenPhotos = (): readonly RoomPhoto[] => denPhotos;
export function setDenPhotos(photos: readonly RoomPhoto[]): void {
  denPhotos = photos;
}
