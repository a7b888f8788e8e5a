/*
 * Adds short-lived spans to the stage, animates them upwards and removes them again. The emote
 * selects the set of symbols, and with reduced motion nothing is added.
 */
import type { EmoteId } from '#contract/loungeHub.ts';
import { isReducedMotion } from '#core/settings/motion.ts';

const PARTY = ['🎉', '✨', '⭐', '🎊'];
const SYMBOLS: Partial<Record<EmoteId, readonly string[]>> = {
  cheer: PARTY,
  spin: PARTY,
  dance: ['🎵', '🎶', '✨'],
};
const HEARTS = ['💖', '✨', '⭐'];

const PARTICLES = 12;
const SHOWN_MS = 1_400;

/** Makes a few emoji fly up from the mascot. */
export function emoteBurst(stage: HTMLElement | null, emote: EmoteId): void {
  if (!stage || isReducedMotion()) return;
  const symbols = SYMBOLS[emote] ?? HEARTS;
  for (let particle = 0; particle < PARTICLES; particle += 1) {
    const particleElement = document.createElement('span');
    // Takes the symbols in turn: 12 particles show each of four symbols three times.
    particleElement.textContent = symbols[particle % symbols.length] ?? '';
    particleElement.ariaHidden = 'true';
    particleElement.style.cssText = 'position:absolute;left:50%;top:40%;pointer-events:none;font-size:20px';
    const x = (Math.random() - 0.5) * 220;
    // Negative is up, so a particle rises by 60 to 180 px.
    const y = -60 - Math.random() * 120;
    const turn = (Math.random() - 0.5) * 120;
    stage.append(particleElement);
    particleElement.animate(
      [
        { transform: 'scale(.4)', opacity: 0 },
        { opacity: 1, offset: 0.2 },
        { transform: `translate(${x}px, ${y}px) rotate(${turn}deg)`, opacity: 0 },
      ],
      { duration: SHOWN_MS - PARTICLES * 18, delay: particle * 18, easing: 'ease-out', fill: 'both' },
    );
    // The last particle starts after 11 * 18 = 198 ms and runs for 1400 - 216 = 1184 ms. It ends
    // at 1382 ms, just before its removal.
    setTimeout(() => particleElement.remove(), SHOWN_MS);
  }
}
