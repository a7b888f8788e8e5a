import { get, put } from '../endpoint.ts';

export type CharacterFamily = 'classic' | 'studio' | 'cute' | 'anime';

/**
 * The appearance of a person's 3D character. Colours are `#rrggbb`. Fields that select an item are positions in the
 * tables of `rules/appearance`, where 0 is the first entry or none. Saved records can be old or incomplete, so normalize
 * them before you use them.
 */
export type CharacterAppearance = {
  readonly family: CharacterFamily;
  readonly body: 'masculine' | 'feminine';
  /** The avatar model, for the cute and anime families. */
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

  /** In centimetres. */
  readonly height: number;
  /** This field and the next three change the model's own proportions, in per cent. */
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

  /** Colour adjustment: hue in degrees, then saturation and brightness in per cent. */
  readonly hue: number;
  readonly sat: number;
  readonly bright: number;
  /** The colour of the rim light. Empty if there is none. */
  readonly rim: string;

  readonly walkStyle: number;
  readonly idleStyle: number;
  readonly sitStyle: number;
  /** The position of the signature emote in `EMOTES`, counted from 1. 0 if there is none. */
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
  /** Null if the user hasn't saved one yet. */
  character: get('/api/me/character').answers<CharacterAppearance | null>(),
  saveCharacter: put('/api/me/character', (appearance: CharacterAppearance) => ({
    body: appearance,
  })).answers<CharacterAppearance>(),
};

export type CharacterHubEvents = { CharacterChanged: [userId: string] };
