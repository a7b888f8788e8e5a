/*
 * Runs a single shot of paper, foil, streamers and a muzzle flash on one shared clock. Firing
 * resets the clock and launches the parts, and updates then move them in short steps until the
 * shot's time is up, when everything is hidden. The objects stay in the scene for the next shot.
 */
import { DoubleSide, MathUtils, type Object3D, Sprite, SpriteMaterial, type Vector3 } from 'three';
import type { ShowcaseKit } from '../showcaseKit.ts';
import { SHOT_SECONDS } from './flight.ts';
import { createPieces, FOIL, PAPER } from './pieces.ts';
import { createStreamers } from './streamers.ts';

/** Longest time step for the flight, in seconds. */
const MAX_STEP_SECONDS = 0.05;

/**
 * Creates one shot: everything that a cannon throws into the room at once. It can be fired again after it has disappeared.
 */
export function createConfettiBurst(showcase: ShowcaseKit) {
  const { cachedMaterial, root, standard, surface, track } = showcase;
  const paper = cachedMaterial('confetti', () => surface({ side: DoubleSide, roughness: 0.7 }, 0));
  const foil = cachedMaterial('foil confetti', () =>
    standard('#ffffff', { side: DoubleSide, metalness: 0.9, roughness: 0.22, envMapIntensity: 1.4 }),
  );
  const parts = [createPieces(showcase, PAPER, paper), createPieces(showcase, FOIL, foil)];
  const streamers = createStreamers(showcase);
  const flash = new Sprite(
    track(new SpriteMaterial({ map: showcase.softDot(), color: '#fff6e8', depthWrite: false })),
  );
  // Keeps the flash from being hit by raycasts.
  flash.raycast = () => undefined;
  root.add(flash);
  const drawn: readonly Object3D[] = [...parts.map(({ shapes }) => shapes), streamers.mesh, flash];
  // Starts at the end, so a new burst counts as over until it is fired.
  let seconds = SHOT_SECONDS;

  function advance(step: number): void {
    seconds += step;
    for (const part of parts) part.advance(step, seconds);
    streamers.advance(step, seconds);
    flash.scale.setScalar(0.12 + 1.1 * seconds);
    flash.material.opacity = 0.85 - 2.2 * seconds;
    for (const part of drawn) part.visible = seconds < SHOT_SECONDS;
    // Must follow the loop, which would show the flash for the whole shot. Its opacity reaches
    // zero after about 0.39 seconds.
    flash.visible = flash.material.opacity > 0;
  }

  return {
    isOver: () => seconds >= SHOT_SECONDS,
    fire(from: Vector3, aim: Vector3): void {
      seconds = 0;
      for (const part of [...parts, streamers]) part.fire(from, aim);
      flash.position.copy(from).addScaledVector(aim, 0.1);
      // Puts every part in its starting state at once, without waiting for the next frame.
      advance(0);
    },
    update(passed: number): void {
      // Splits long frames: 0.12 seconds become steps of 0.05, 0.05 and 0.02. Time left after the
      // shot ends is dropped.
      for (let left = passed; left > 0 && seconds < SHOT_SECONDS; left -= MAX_STEP_SECONDS)
        advance(MathUtils.clamp(left, 0, MAX_STEP_SECONDS));
    },
  };
}

export type ConfettiBurst = ReturnType<typeof createConfettiBurst>;
