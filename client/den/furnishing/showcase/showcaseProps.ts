import type { DenEffectKind } from '#contract/loungeHub.ts';
import type { DenItem } from '#contract/places/denLayout.ts';
import type { PropBuilders, PropToolkit } from '../toolkit/propToolkit.ts';
import { createConfettiCannons } from './confetti/confettiCannon.ts';
import { figTree } from './curiosities/figTree.ts';
import { grandfatherClock } from './curiosities/grandfatherClock.ts';
import { lavaLamp } from './curiosities/lavaLamp.ts';
import { mailbox } from './curiosities/mailbox.ts';
import { photoBooth } from './curiosities/photoBooth.ts';
import { starProjector } from './curiosities/starProjector.ts';
import { discoFloor } from './discoFloor.ts';
import { createFishTanks } from './fishTank/fishTank.ts';
import { jukebox } from './jukebox.ts';
import { createShowcaseKit, type ShowcaseHost } from './showcaseKit.ts';
import { telescope } from './telescope.ts';

/**
 * The pieces of a den that move or respond to clicks. They are built like all furniture (see ../props/propBuilders.ts),
 * with finer materials. Mark parts that move, turn or change their material with `animated`, and add an animator, which
 * receives the shared clock (see curiosities/lavaLamp.ts). Unmarked parts are merged.
 */
export function createShowcaseProps(tools: PropToolkit, host: ShowcaseHost) {
  const showcase = createShowcaseKit(tools, host);
  const fishTanks = createFishTanks(showcase);
  const confettiCannons = createConfettiCannons(showcase);
  const builders: PropBuilders = {
    fishTank: fishTanks.build,
    jukebox: jukebox(showcase),
    confettiCannon: confettiCannons.build,
    discoFloor: discoFloor(showcase),
    telescope: telescope(showcase),
    lavaLamp: lavaLamp(showcase),
    planetarium: starProjector(showcase),
    grandfatherClock: grandfatherClock(showcase),
    mailbox: mailbox(showcase),
    photoBooth: photoBooth(showcase),
    figTree: figTree(showcase),
  };
  /** Effects receive the same item object as the builders, which use it as a key. */
  const effects: Readonly<Record<DenEffectKind, (item: DenItem) => void>> = {
    feed: fishTanks.feed,
    confetti: confettiCannons.fire,
  };
  return {
    builders,
    setMusicPlaying(on: boolean): void {
      showcase.state.musicOn = on;
    },
    tick(seconds: number, step: number): void {
      for (const animate of showcase.animators) animate(seconds, step);
    },
    drawFrame(step: number): void {
      for (const move of showcase.frames) move(step);
    },
    /** Shows what someone did with a piece. `itemIndex` is its index among the den's items. */
    effect(kind: DenEffectKind, itemIndex: number): void {
      const item = tools.den.items[itemIndex];
      // Newer servers may send other kinds.
      if (item) effects[kind]?.(item);
    },
  };
}

export type ShowcaseProps = ReturnType<typeof createShowcaseProps>;
