/**
 * The elements that play the client's own sounds. Safari lets an element play by itself only after a press has loaded
 * that very element, so all are made and loaded in the first one: messages and calls come when nobody presses anything.
 */
const speakers = new Map<string, HTMLAudioElement>();

/** So many sounds of the interface are heard together; one more cuts off the first. */
const MOST_TOGETHER = 4;
let next = 0;

export function getSpeaker(use: string): HTMLAudioElement {
  const speaker = speakers.get(use) ?? new Audio();
  speakers.set(use, speaker);
  return speaker;
}

export function getNextSpeaker(): HTMLAudioElement {
  next = (next + 1) % MOST_TOGETHER;
  return getSpeaker(`interface ${next}`);
}

function unlock(): void {
  const uses = ['ring', 'clip', ...Array.from({ length: MOST_TOGETHER }, (_, index) => `interface ${index}`)];
  for (const use of uses) if (!speakers.has(use)) getSpeaker(use).load();
}

for (const press of ['pointerup', 'keydown']) {
  globalThis.addEventListener?.(press, unlock, { once: true, capture: true, passive: true });
}
