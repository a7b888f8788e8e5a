import type { DenEffectKind } from '#contract/loungeHub.ts';
import type { PropBuilders, PropToolkit } from '../toolkit/propToolkit.ts';
import { confettiCannon } from './confetti/confettiCannon.ts';
import { curiosities } from './curiosities/curiosities.ts';
import { discoFloor } from './discoFloor.ts';
import { fishTank } from './fishTank/fishTank.ts';
import { jukebox } from './jukebox.ts';
import { keepsakes } from './keepsakes/keepsakes.ts';
import { createShowcaseKit, type ShowcaseFamily, type ShowcaseHost } from './showcaseKit.ts';
import { telescope } from './telescope.ts';

/**
 * Pieces that move or answer: built like all furniture (see ../props/propBuilders.ts), with finer surfaces. Whatever turns,
 * moves or changes its surface later is marked with `animated`; its animator gets the clock (see curiosities/lavaLamp.ts). Whatever
 * stands still isn't marked, and is merged.
 */
const FAMILIES: readonly ShowcaseFamily[] = [
  fishTank,
  jukebox,
  confettiCannon,
  discoFloor,
  telescope,
  curiosities,
  keepsakes,
];

/** The pieces of a den that move by themselves or answer to a click. */
export function createShowcaseProps(tools: PropToolkit, host: ShowcaseHost) {
  const showcase = createShowcaseKit(tools, host);
  const families = FAMILIES.map(create => create(showcase));
  return {
    builders: Object.assign({}, ...families.map(family => family.builders)) as PropBuilders,
    setMusicPlaying(on: boolean): void {
      showcase.state.musicOn = on;
    },
    tick(seconds: number, step: number): void {
      for (const animate of showcase.animators) animate(seconds, step);
    },
    drawFrame(step: number): void {
      for (const move of showcase.frames) move(step);
    },
    /** Shows what somebody did with a piece, by its place among the den's items. */
    effect(kind: DenEffectKind, itemIndex: number): void {
      const item = tools.den.items[itemIndex];
      if (item) for (const { effects } of families) effects?.[kind]?.(item);
    },
  };
}

export type ShowcaseProps = ReturnType<typeof createShowcaseProps>;
