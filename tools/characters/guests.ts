import { normalizeAppearance } from '../../rules/appearance/normalize.ts';

/** Twelve people with different bodies and outfits. Eight of them have a pet. */
export const GUESTS = [
  { pet: 1 },
  { body: 'feminine', heldItem: 2, pet: 2 },
  { head: 1, top: 1, bottom: 1, shoes: 1, headItem: 9, pet: 3 },
  { body: 'feminine', head: 2, top: 2, bottom: 2, shoes: 2, backItem: 1, pet: 4 },
  { family: 'studio', pet: 5 },
  { family: 'studio', body: 'feminine', head: 1, top: 2, bottom: 2, shoes: 1, heldItem: 4, pet: 6 },
  { family: 'cute', look: 1, pet: 7 },
  { family: 'cute', look: 3, faceItem: 1, pet: 8 },
  { family: 'cute', look: 7 },
  { family: 'anime', look: 0 },
  { family: 'anime', look: 5 },
  { family: 'anime', look: 8, headItem: 1 },
].map(normalizeAppearance);
