import type { CharacterAppearance } from '#contract/people/character.ts';
import { DEFAULT_APPEARANCE, normalizeAppearance } from './normalize.ts';

/**
 * A look code is a short string for sharing an appearance. It contains the fields that differ from the default,
 * as JSON in base64url. The key of a field is its index in this list, in base 36. People keep old codes, so
 * this order must never change.
 */
export const APPEARANCE_CODE_FIELDS = [
  'body',
  'head',
  'top',
  'bottom',
  'shoes',
  'skinColor',
  'hairColor',
  'topColor',
  'bottomColor',
  'shoeColor',
  'family',
  'look',
  'headItem',
  'headColor',
  'faceItem',
  'faceColor',
  'backItem',
  'backColor',
  'hue',
  'sat',
  'bright',
  'rim',
  'heldItem',
  'heldColor',
  'walkStyle',
  'idleStyle',
  'sitStyle',
  'signature',
  'aura',
  'auraColor',
  'trail',
  'tagStyle',
  'tagColor',
  'tagEmoji',
  'title',
  'pet',
  'petColor',
  'height',
  'build',
  'chest',
  'hips',
  'glutes',
  'eyeColor',
  'petName',
] as const satisfies readonly (keyof CharacterAppearance)[];

const PREFIX = 'QRV1.';

/** Colours are stored without their "#". A pet's name can look like a colour, but is stored unchanged. */
const isColorField = (field: string) => field !== 'petName';

/** Returns the look code of an appearance. Equal appearances have equal codes. */
export function encodeAppearanceCode(appearance: CharacterAppearance): string {
  const look = normalizeAppearance(appearance);
  const differing = APPEARANCE_CODE_FIELDS.flatMap((field, index) => {
    const value = look[field];
    if (value === DEFAULT_APPEARANCE[field]) return [];
    const isColor = typeof value === 'string' && isColorField(field);
    return [[index.toString(36), isColor ? value.replace(/^#/, '') : value]];
  });
  // `btoa` only accepts characters up to U+00FF, so others in a pet's name are written as JSON escapes.
  const json = JSON.stringify(Object.fromEntries(differing)).replace(
    /[\u0100-\uffff]/g,
    character => `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
  return PREFIX + btoa(json).replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '');
}

/** Returns the appearance that a look code describes, or null for any other string. */
export function parseAppearanceCode(text: string): CharacterAppearance | null {
  const [, body] = /^QRV1\.([\w-]{1,2000})$/.exec(text.trim()) ?? [];
  if (!body) return null;
  try {
    const fields: unknown = JSON.parse(atob(body.replaceAll('-', '+').replaceAll('_', '/')));
    if (typeof fields !== 'object' || fields === null || Array.isArray(fields)) return null;
    const named = Object.entries(fields).flatMap(([key, value]) => {
      const field = APPEARANCE_CODE_FIELDS[Number.parseInt(key, 36)];
      const isColor = typeof value === 'string' && /^[\da-f]{6}$/i.test(value) && isColorField(field ?? '');
      return field ? [[field, isColor ? `#${value}` : value]] : [];
    });
    return normalizeAppearance(Object.fromEntries(named));
  } catch {
    return null;
  }
}
