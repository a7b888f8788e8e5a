/*
 * Loads, checks, extends and saves the list of outfits, which is stored as JSON under one key.
 * Lists aren't changed in place: adding returns a new array, or the same one if there was no room,
 * so callers can compare the two.
 */
import { readStoredJson, writeStored } from '#core/storage/storage.ts';
import { parseAppearanceCode } from '#rules/appearance/appearanceCode.ts';
import { cutText } from '#rules/text/cutText.ts';

export const WARDROBE_KEY = 'quorvel.wardrobe';
export const WARDROBE_SIZE = 6;
export const OUTFIT_NAME_LENGTH = 24;

export type WardrobeOutfit = {
  readonly name: string;
  readonly code: string;
};

const isOutfit = (value: unknown): value is WardrobeOutfit =>
  typeof value === 'object' &&
  value !== null &&
  'name' in value &&
  typeof value.name === 'string' &&
  'code' in value &&
  typeof value.code === 'string' &&
  parseAppearanceCode(value.code) !== null;

export function loadWardrobe(): readonly WardrobeOutfit[] {
  const stored = readStoredJson(WARDROBE_KEY);
  return Array.isArray(stored) ? stored.filter(isOutfit).slice(0, WARDROBE_SIZE) : [];
}

export const saveWardrobe = (outfits: readonly WardrobeOutfit[]): void =>
  writeStored(WARDROBE_KEY, JSON.stringify(outfits));

/** Returns the outfits with one more, if there is room for it. */
export function addOutfit(outfits: readonly WardrobeOutfit[], name: string, code: string) {
  if (outfits.length >= WARDROBE_SIZE) return outfits;
  // Trimming first keeps leading spaces from using up the length. A blank name ends up empty, so
  // the third outfit would become "Outfit 3".
  const given = cutText(name.trim(), OUTFIT_NAME_LENGTH);
  return [...outfits, { name: given || `Outfit ${outfits.length + 1}`, code }];
}
