import { get, put } from '../endpoint.ts';

export type CharacterFamily = 'classic' | 'studio' | 'cute' | 'anime';

/**
 * The look of a person's 3D character. Colours are `#rrggbb`. Fields that pick an item are positions in the
 * tables of `rules/appearance`, where 0 is the first entry or none.
 * Stored records may be old or partial: readers normalise them first.
 */
export type CharacterAppearance = {
  readonly family: CharacterFamily;
  readonly body: 'masculine' | 'feminine';
  /** The avatar model of the cute and anime families. */
  readonly look: number;

  readonly head: number;
  readonly top: number;
  readonly bottom: number;
  readonly shoes: number;
  readonly skinColor: string;
  readonly hairColor: string;
  readonly eyeColor: string;
  readonly topColor: string;
  readonly bottomColor: string;
  readonly shoeColor: string;

  /** Centimetres. */
  readonly height: number;
  /** This and the next three: per cent away from the model's own proportions. */
  readonly build: number;
  readonly chest: number;
  readonly hips: number;
  readonly glutes: number;

  readonly headItem: number;
  readonly headColor: string;
  readonly faceItem: number;
  readonly faceColor: string;
  readonly backItem: number;
  readonly backColor: string;
  readonly heldItem: number;
  readonly heldColor: string;

  /** Colour grade: degrees of hue, then per cent of saturation and brightness. */
  readonly hue: number;
  readonly sat: number;
  readonly bright: number;
  /** The colour of the rim light, or empty for none. */
  readonly rim: string;

  readonly walkStyle: number;
  readonly idleStyle: number;
  readonly sitStyle: number;
  /** 0 for none, otherwise the emote's position counted from 1. */
  readonly signature: number;

  readonly aura: number;
  readonly auraColor: string;
  readonly trail: number;

  readonly tagStyle: number;
  readonly tagColor: string;
  readonly tagEmoji: number;
  readonly title: number;

  readonly pet: number;
  readonly petColor: string;
  readonly petName: string;
};

export const characterEndpoints = {
  /** Null until the user saved one. */
  character: get('/api/me/character').answers<CharacterAppearance | null>(),
  saveCharacter: put('/api/me/character', (appearance: CharacterAppearance) => ({
    body: appearance,
  })).answers<CharacterAppearance>(),
};

export type CharacterHubEvents = { CharacterChanged: [userId: string] };
