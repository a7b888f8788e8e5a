import type { CharacterPose } from '../../client/characters/body/characterBody.ts';
import type { CharacterAppearance } from '../../contract/people/character.ts';
import { CLASSIC_OUTFITS, STUDIO_STYLES, STYLIZED_LOOKS } from '../../rules/appearance/bodies.ts';
import {
  ACCESSORIES,
  AURAS,
  HELD_ITEMS,
  MOTION_STYLES,
  PETS,
  TRAILS,
} from '../../rules/appearance/extras.ts';

type Appearance = Partial<CharacterAppearance>;

type Portrait = {
  readonly label: string;
  readonly look: Appearance;
  readonly pose: CharacterPose | 'lie';
  readonly emote?: string;
  /** Seconds into the pose or emote at which the picture is taken. */
  readonly seconds: number;
  readonly tablet: boolean;
};

export type Sheet = {
  readonly portraits: readonly Portrait[];
  /** Zoom factor. 1 shows the whole body, 2 and more the head. */
  readonly closer: number;
  /** Camera angle around the character, in radians. */
  readonly turn: number;
  /** Height of the point the camera looks at, in metres. Defaults to the middle of the body or the head. */
  readonly at?: number;
  /** Radius of the platform under each character. Without it, they stand on a floor. */
  readonly platform?: number;
};

type Choice = {
  readonly label: string;
  readonly look: Appearance;
};

const HAIR: Record<string, string> = { masculine: '#6b4226', feminine: '#a2512f' };
const BODIES = ['masculine', 'feminine'] as const;
const stylized = (family: 'cute' | 'anime') =>
  STYLIZED_LOOKS[family].map(({ label }, look) => ({ label, look: { family, look } }));

/** All available characters by family. */
const PEOPLE: Readonly<Record<string, readonly Choice[]>> = {
  classic: BODIES.flatMap(body =>
    CLASSIC_OUTFITS[body].map(({ label }, at) => ({
      label: `${body} ${label}`,
      look: { body, head: at, top: at, bottom: at, shoes: at, hairColor: HAIR[body] },
    })),
  ),
  studio: BODIES.flatMap(body =>
    STUDIO_STYLES.head.map((label, head) => ({
      label: `${body} ${label}`,
      look: { family: 'studio', body, head, hairColor: HAIR[body] },
    })),
  ),
  cute: stylized('cute'),
  anime: stylized('anime'),
};

/** Labels of the values that a character stores as numbers. */
const NAMES: Readonly<Record<string, readonly string[]>> = {
  headItem: ACCESSORIES.head,
  faceItem: ACCESSORIES.face,
  backItem: ACCESSORIES.back,
  heldItem: HELD_ITEMS,
  aura: AURAS,
  trail: TRAILS,
  pet: PETS,
  walkStyle: MOTION_STYLES.walk,
  idleStyle: MOTION_STYLES.idle,
  sitStyle: MOTION_STYLES.sit,
};

/** Reads `2`, `1..4` or `1,3` as numbers, and anything else as text. */
function parseValues(text: string): (string | number)[] {
  const [from, to] = text.split('..').map(Number);
  if (from !== undefined && to !== undefined)
    return Array.from({ length: to - from + 1 }, (_, at) => from + at);
  return text
    .split(',')
    .map(value => (value !== '' && Number.isFinite(Number(value)) ? Number(value) : value));
}

/** Options for the camera and the pose. All other options are fields of an appearance. */
const VIEW = ['closer', 'turn', 'at', 'platform', 'pose', 'emote', 'seconds', 'tablet'];

/**
 * Reads what to draw: families or single characters (`cute`, `anime:3`), what they wear (`headItem=1..15`), and the view.
 * Each choice is combined with all others.
 */
export function readSheet(words: readonly string[]): Sheet {
  const given = new Map(
    words.filter(word => word.includes('=')).map(word => word.split('=') as [string, string]),
  );
  const who = words
    .filter(word => !word.includes('='))
    .flatMap(word => {
      const [family = '', picked] = word.split(':');
      const people = PEOPLE[family];
      if (!people) throw new Error(`There are these families: ${Object.keys(PEOPLE).join(', ')}.`);
      return picked === undefined ? people : parseValues(picked).flatMap(at => people[Number(at)] ?? []);
    });
  const choices = [...given]
    .filter(([field]) => !VIEW.includes(field))
    .reduce<readonly Choice[]>(
      (soFar, [field, text]) =>
        parseValues(text).flatMap(value =>
          soFar.map(({ label, look }) => ({
            label: `${label} ${NAMES[field]?.[Number(value)] ?? value}`,
            look: { ...look, [field]: value },
          })),
        ),
      who.length > 0 ? who : [{ label: '', look: {} }],
    );
  const view = (name: string, usual: string) => parseValues(given.get(name) ?? usual);
  const portraits = choices.flatMap(({ label, look }) =>
    view('pose', 'idle').flatMap(pose =>
      view('emote', '').flatMap(emote =>
        view('seconds', '1').map(seconds => ({
          label: [label, pose === 'idle' ? '' : pose, emote, given.has('seconds') ? seconds : ''].join(' '),
          look,
          pose: pose as Portrait['pose'],
          emote: String(emote),
          seconds: Number(seconds),
          tablet: given.has('tablet'),
        })),
      ),
    ),
  );
  const at = given.get('at');
  const platform = given.get('platform');
  return {
    portraits,
    closer: Number(given.get('closer') ?? 1),
    turn: Number(given.get('turn') ?? 0.35),
    ...(at && { at: Number(at) }),
    ...(platform && { platform: Number(platform) }),
  };
}
