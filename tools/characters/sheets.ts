/*
 * Builds a fixed table of named character sheets when the module loads. The people on most sheets
 * are derived from the label lists of the appearance rules, so a new accessory, pet or trail gets
 * its picture without a change here. Small helpers turn each label and its index into a look, and
 * the table adds the camera settings that suit the sheet.
 */
import type { CharacterPose } from '../../client/characters/kit/characterBody.ts';
import type { CharacterAppearance } from '../../contract/people/character.ts';
import { ACCESSORIES, AURAS, HELD_ITEMS, PETS, TRAILS } from '../../rules/appearance/extras.ts';
import { STYLIZED_LOOKS } from '../../rules/appearance/models.ts';

interface Sitter {
  readonly label: string;
  readonly look: Partial<CharacterAppearance>;
  readonly pose?: CharacterPose;
  readonly emote?: string;
  /** How long it has been there when it is drawn. */
  readonly seconds?: number;
  readonly tablet?: boolean;
}

export interface Sheet {
  readonly people: readonly Sitter[];
  /** Above 1.5 only head and shoulders are seen. */
  readonly closer?: number;
  /** Radians around the character. */
  readonly turn?: number;
  /** Everybody stands on a platform of this radius. */
  readonly platform?: number;
}

/**
 * Drops the first name only after numbering, so the others keep the index that an appearance
 * stores: three names give `look(1)` and `look(2)`.
 */
const each = (names: readonly string[], look: (at: number) => Partial<CharacterAppearance>): Sitter[] =>
  names.map((label, at) => ({ label, look: look(at) })).slice(1);

/**
 * Alternates the bodies along a sheet: 1 is masculine, 2 feminine, 3 masculine again.
 */
const bodyOf = (at: number) => (at % 2 ? 'masculine' : 'feminine');

/**
 * Keeps index 0, unlike `each`, because the first look is a character too. `wearing` is spread
 * last and would override `family` or `look`.
 */
const looks = (wearing: Partial<CharacterAppearance>): Sitter[] =>
  (['cute', 'anime'] as const).flatMap(family =>
    STYLIZED_LOOKS[family].map(({ label }, look) => ({ label, look: { family, look, ...wearing } })),
  );

/** What can be looked at, by name. */
export const SHEETS: Readonly<Record<string, Sheet>> = {
  head: {
    people: each(ACCESSORIES.head, at => ({ headItem: at, head: at % 3, body: bodyOf(at) })),
    closer: 2.6,
  },
  face: { people: each(ACCESSORIES.face, at => ({ faceItem: at, body: bodyOf(at) })), closer: 3 },
  back: { people: each(ACCESSORIES.back, at => ({ backItem: at, body: bodyOf(at) })), turn: 2.4 },
  looks: { people: looks({}) },
  dressedLooks: { people: looks({ headItem: 1, faceItem: 1, backItem: 3, heldItem: 2 }) },
  held: {
    people: [
      ...each(HELD_ITEMS, at => ({ heldItem: at, body: bodyOf(at) })),
      { label: 'Tablet', look: {}, tablet: true },
    ],
  },
  pets: { people: each(PETS, at => ({ pet: at, petName: PETS[at] ?? '' })), platform: 1.2 },
  auras: { people: each(AURAS, at => ({ aura: at })) },
  trails: {
    people: each(TRAILS, at => ({ trail: at })).map(sitter => ({ ...sitter, pose: 'walk' })),
    turn: 1.4,
  },
};
