/*
 * Turns the pressed keys into steps of the user's avatar and plays footsteps for the distance
 * covered. On each update, `walk` moves the avatar's live place and returns the metres walked,
 * which `sound` adds up until a stride is complete.
 */
import { WALKING_PACE } from '#characters/body/motion/walking.ts';
import type { RoomAudio } from '../../themes/audio/roomAudio.ts';
import type { RoomCamera } from '../camera/roomCamera.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import type { SceneTheme } from '../surroundings/sceneTheme.ts';
import type { OwnAvatar } from './ownAvatar.ts';
import { getWalkHeading, takeStep } from './walking.ts';

type WalkerOptions = {
  readonly theme: SceneTheme;
  readonly plan: RoomPlan;
  readonly own: OwnAvatar;
  readonly camera: RoomCamera;
  readonly keys: ReadonlySet<string>;
  readonly sounds: Pick<RoomAudio, 'step'>;
  sitOrStand(): void;
};

/** Distance between two footstep sounds, in metres. */
const STRIDE = 1.15;
/** Half the width of the carpet in the middle of a room, in metres. */
const CARPET = 6.5;

export function createWalker({ theme, plan, own, camera, keys, sounds, sitOrStand }: WalkerOptions) {
  const hasCarpet = theme !== 'Campfire' && theme !== 'Plain';
  let sinceStep = 0;
  // Getters, so that every step uses the plan's current obstacles and bounds, even after the room
  // has changed.
  const floor = {
    get obstacles() {
      return plan.obstacles;
    },
    get bounds() {
      return plan.seating.bounds;
    },
  };

  function walk(step: number): number {
    const heading = getWalkHeading(keys, camera.heading());
    const { place } = own;
    // While a seat change waits for the server, walking would move the user away from the
    // requested place.
    if (heading === null || !place || own.isChangingSeat) return 0;
    // A walking key first makes a seated user stand up. Steps follow once the server has agreed.
    if (place.seat !== null) {
      sitOrStand();
      return 0;
    }
    if (camera.view !== 'follow') camera.setView('follow');
    place.heading = heading;
    return takeStep(place, step * WALKING_PACE, floor);
  }
  function sound(walked: number): void {
    const { place } = own;
    // Pushing against a wall covers almost no distance, so it makes no sound and starts a new
    // stride.
    if (walked <= 0.005 || !place) {
      sinceStep = 0;
      return;
    }
    sinceStep += walked;
    if (sinceStep < STRIDE) return;
    // Keeps the remainder, so that the rhythm doesn't depend on the frame rate: 1.17 metres leave
    // 0.02 for the next stride.
    sinceStep %= STRIDE;
    sounds.step(1, hasCarpet && Math.abs(place.x) < CARPET && Math.abs(place.z) < CARPET);
  }
  return {
    update: (step: number) => sound(walk(step)),
  };
}
