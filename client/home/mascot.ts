import type { EmoteId } from '#contract/loungeHub.ts';

/** The moves and lines of the mascot, which is the user's own character on the home view. */

/** A click plays one of these at random. */
export const MASCOT_EMOTES = [
  'wave',
  'jump',
  'spin',
  'cheer',
  'dance',
  'yes',
  'no',
] as const satisfies readonly EmoteId[];

/** Moves that the mascot makes by itself from time to time. `look` makes it look around. */
export const IDLE_EMOTES = [
  'yes',
  'no',
  'jump',
  'crouch',
  'wave',
  'dance',
  'look',
] as const satisfies readonly (EmoteId | 'look')[];

export const MASCOT_TIPS: readonly string[] = [
  'Try the Cute and Stylish looks in 3D Character ✨',
  'Click me for a surprise 🎉',
  'Hover a shortcut and I will react 👀',
  'Press the keyboard tile to see your shortcuts ⌨️',
];

type Reaction = (emote: EmoteId, text?: string) => void;

const REACTION_PAUSE_MS = 700;
let react: Reaction | null = null;
let reactedAt = Number.NEGATIVE_INFINITY;

/** Registers the mascot while it is on screen. Null unregisters it. */
export function setMascotReaction(reaction: Reaction | null): void {
  react = reaction;
}

/** Makes the mascot react. Reactions without a text are throttled. */
export function mascotReact(emote: EmoteId, text?: string): void {
  const now = performance.now();
  if (!text && now - reactedAt < REACTION_PAUSE_MS) return;
  reactedAt = now;
  react?.(emote, text);
}
