import type { EmoteId } from '#contract/loungeHub.ts';

/** What the mascot, the user's own character in the home view, does and says. */

/** A click plays one of these. */
export const MASCOT_EMOTES = [
  'wave',
  'jump',
  'spin',
  'cheer',
  'dance',
  'yes',
  'no',
] as const satisfies readonly EmoteId[];

/** Played by itself now and then; `look` is a glance around. */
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

/** How long the mascot stands still before the next idle emote. */
export const idleDelaySeconds = (fraction = Math.random()): number => 8 + 4 * fraction;

type Reaction = (emote: EmoteId, text?: string) => void;

const REACTION_PAUSE_MS = 700;
let react: Reaction | null = null;
let reactedAt = Number.NEGATIVE_INFINITY;

/** The mascot registers itself while it is on screen, and takes itself out with null. */
export function setMascotReaction(reaction: Reaction | null): void {
  react = reaction;
}

/** Lets the mascot react: to news, told in a text, always; to the pointer only once in a while. */
export function mascotReact(emote: EmoteId, text?: string): void {
  const now = performance.now();
  if (!text && now - reactedAt < REACTION_PAUSE_MS) return;
  reactedAt = now;
  react?.(emote, text);
}
