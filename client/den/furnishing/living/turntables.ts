/*
 * Moves the arms, lights and records of the den's turntables. Switching music sets arm and light
 * at once, while update turns the records frame by frame.
 */
import type { PropToolkit } from '../toolkit/propToolkit.ts';

const PLAYING = { arm: 0.436, led: 2.2 };
const RESTING = { arm: -0.35, led: 0 };
/** 33⅓ turns per minute, in radians per second. */
const SPEED = 3.5;

export function createTurntables({ turntables }: PropToolkit, isStill: boolean) {
  let isPlaying = false;
  return {
    setPlaying(on: boolean): void {
      isPlaying = on;
      const { arm, led } = on ? PLAYING : RESTING;
      for (const table of turntables) {
        table.arm.rotation.y = arm;
        table.led.emissiveIntensity = led;
      }
    },
    update(step: number): void {
      // Scaling by the seconds passed keeps the speed independent of the frame rate.
      if (isPlaying && !isStill) for (const { spin } of turntables) spin.rotation.y -= SPEED * step;
    },
  };
}
