import type { DenLayout } from '#contract/places/denLayout.ts';
import type { RoomPhoto } from '#contract/places/rooms.ts';
import { defaultDen } from '#rules/den/presets.ts';

let currentDen: DenLayout = defaultDen();
let denPhotos: readonly RoomPhoto[] = [];

/** Includes the owner's unsaved changes. */
export const getCurrentDen = (): DenLayout => currentDen;
export function setCurrentDen(den: DenLayout): void {
  currentDen = den;
}

/** The photos taken in the den. An automatic board shows them until the owner adds a photo board. */
export const getDenPhotos = (): readonly RoomPhoto[] => denPhotos;
export function setDenPhotos(photos: readonly RoomPhoto[]): void {
  denPhotos = photos;
}
