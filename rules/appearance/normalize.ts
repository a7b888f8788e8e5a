/*
 * Builds a complete appearance from any value, replacing each unusable field on its own instead of
 * rejecting the whole. The family and body are settled first, because they decide how many heads,
 * parts and looks are valid; the checks in values.ts then handle the single fields. The default
 * appearance comes from the same function, so the fallbacks written here are also the defaults
 * that look codes are measured against.
 */
import type { CharacterAppearance, CharacterFamily } from '#contract/people/character.ts';
import { CLASSIC_OUTFITS, STUDIO_STYLES, STYLIZED_LOOKS } from './bodies.ts';
import { EMOTES } from './emotes.ts';
import {
  ACCESSORIES,
  AURAS,
  DEFAULT_ACCESSORY_COLOR,
  DEFAULT_PET_COLOR,
  HELD_ITEMS,
  MOTION_STYLES,
  PETS,
  TAG_EMOJIS,
  TAG_STYLES,
  TAG_TITLES,
  TRAILS,
} from './extras.ts';
import { clampRange, clampSigned, hexColorOr, indexInRange, sanitizePetName } from './values.ts';

/**
 * Number of looks that saved classic characters can have. These looks aren't shown, because classic
 * bodies are built from parts.
 */
const CLASSIC_LOOKS = 16;

/**
 * Matching is exact, so "Studio" with a capital becomes classic. A family without models falls
 * back as well, since its look would have no entry to point at.
 */
function getFamily(value: unknown): CharacterFamily {
  if (value === 'studio') return value;
  if ((value === 'cute' || value === 'anime') && STYLIZED_LOOKS[value].length > 0) return value;
  return 'classic';
}

/**
 * The result is an exclusive limit: 1 leaves only look 0 for studio, and 16 allows classic looks 0
 * to 15.
 */
function lookCount(family: CharacterFamily): number {
  if (family === 'studio') return 1;
  return family === 'classic' ? CLASSIC_LOOKS : STYLIZED_LOOKS[family].length;
}

/**
 * Returns a complete, valid record for any input. Call this for every appearance that comes from outside. Records are
 * compared as JSON, so the order of the fields is fixed.
 */
export function normalizeAppearance(input: unknown): CharacterAppearance {
  // Null and plain values count as an empty record, so the fields take their fallbacks.
  const given: Partial<Record<keyof CharacterAppearance, unknown>> =
    typeof input === 'object' && input !== null ? input : {};
  // Head and look depend on the checked family: head 3 is valid for studio, but becomes 0 for
  // classic, which has three outfits per body.
  const family = getFamily(given.family);
  const body = given.body === 'feminine' ? 'feminine' : 'masculine';
  const parts = CLASSIC_OUTFITS[body].length;
  // The limit for the signature is one higher than the number of emotes, because they count from
  // 1: with eight emotes, 8 is the last and 9 becomes 0.
  return {
    body,
    head: indexInRange(given.head, family === 'studio' ? STUDIO_STYLES.head.length : parts),
    top: indexInRange(given.top, parts),
    bottom: indexInRange(given.bottom, parts),
    shoes: indexInRange(given.shoes, parts),
    skinColor: hexColorOr(given.skinColor, '#d6a17e'),
    hairColor: hexColorOr(given.hairColor, '#392b25'),
    topColor: hexColorOr(given.topColor, '#527aab'),
    bottomColor: hexColorOr(given.bottomColor, '#263746'),
    shoeColor: hexColorOr(given.shoeColor, '#edf0f5'),
    family,
    look: indexInRange(given.look, lookCount(family)),
    headItem: indexInRange(given.headItem, ACCESSORIES.head.length),
    headColor: hexColorOr(given.headColor, DEFAULT_ACCESSORY_COLOR),
    faceItem: indexInRange(given.faceItem, ACCESSORIES.face.length),
    faceColor: hexColorOr(given.faceColor, DEFAULT_ACCESSORY_COLOR),
    backItem: indexInRange(given.backItem, ACCESSORIES.back.length),
    backColor: hexColorOr(given.backColor, DEFAULT_ACCESSORY_COLOR),
    hue: clampSigned(given.hue, 180),
    sat: clampSigned(given.sat, 100),
    bright: clampSigned(given.bright, 100),
    rim: hexColorOr(given.rim, ''),
    heldItem: indexInRange(given.heldItem, HELD_ITEMS.length),
    heldColor: hexColorOr(given.heldColor, DEFAULT_ACCESSORY_COLOR),
    walkStyle: indexInRange(given.walkStyle, MOTION_STYLES.walk.length),
    idleStyle: indexInRange(given.idleStyle, MOTION_STYLES.idle.length),
    sitStyle: indexInRange(given.sitStyle, MOTION_STYLES.sit.length),
    signature: indexInRange(given.signature, EMOTES.length + 1),
    aura: indexInRange(given.aura, AURAS.length),
    auraColor: hexColorOr(given.auraColor, '#ffe08a'),
    trail: indexInRange(given.trail, TRAILS.length),
    tagStyle: indexInRange(given.tagStyle, TAG_STYLES.length),
    tagColor: hexColorOr(given.tagColor, '#7c6cff'),
    tagEmoji: indexInRange(given.tagEmoji, TAG_EMOJIS.length),
    title: indexInRange(given.title, TAG_TITLES.length),
    pet: indexInRange(given.pet, PETS.length),
    petColor: hexColorOr(given.petColor, DEFAULT_PET_COLOR),
    petName: sanitizePetName(given.petName),
    height: clampRange(given.height, 155, 195, 175),
    build: clampRange(given.build, -30, 30, 0),
    chest: clampRange(given.chest, -30, 40, 0),
    hips: clampRange(given.hips, -25, 30, 0),
    glutes: clampRange(given.glutes, -25, 30, 0),
    eyeColor: hexColorOr(given.eyeColor, '#568ab8'),
  };
}

/**
 * Look codes leave out fields that equal this record, so changing a fallback changes what existing
 * codes describe. It is computed while the module loads, so CLASSIC_LOOKS must be declared above
 * it.
 */
export const DEFAULT_APPEARANCE: CharacterAppearance = normalizeAppearance(null);
