/**
 * The audio elements for the app's own sounds. Safari lets an element play by itself only if that element was loaded during
 * a click or key press. So the first press loads all of them, for messages and calls that arrive later.
 */
const speakers = new Map<string, HTMLAudioElement>();

/** Maximum number of interface sounds that play together. Another one replaces the oldest. */
const MAX_SOUNDS = 4;
let next = 0;

export function getSpeaker(use: string): HTMLAudioElement {
  const speaker = speakers.get(use) ?? new Audio();
  speakers.set(use, speaker);
  return speaker;
}

export function getNextSpeaker(): HTMLAudioElement {
  next = (next + 1) % MAX_SOUNDS;
  return getSpeaker(`interface ${next}`);
}

function unlock(): void {
  const uses = ['ring', 'clip', ...Array.from({ length: MAX_SOUNDS }, (_, index) => `interface ${index}`)];
  for (const use of uses) if (!speakers.has(use)) getSpeaker(use).load();
}

for (const press of ['pointerup', 'keydown']) {
  globalThis.addEventListener?.(press, unlock, { once: true, capture: true, passive: true });
}
