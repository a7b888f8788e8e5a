/*
 * Moves a pet along with its owner and writes the pet's world matrix itself. There are two modes:
 * a timed crossing to or from a resting place, and following, in which the pet heads for a goal
 * beside its owner and is pushed out of obstacles. Both work on the same position, heading and
 * speed, so a change of mode continues from where the pet is. Calls between frames set what the
 * pet is after, and the next `update` acts on it.
 */
import { MathUtils, type Object3D, Quaternion, Vector3, type Vector3Like } from 'three';
import { getShortestTurn } from '#rules/rooms/floor.ts';
import { type CharacterPose, getPetScale, type PetRestSpot } from '../body/characterBody.ts';
import type { PetModel, PetStep } from '../body/petModel.ts';
import { createPetHop } from './petHop.ts';
import { moveOutOfObstacles } from './petObstacles.ts';
import { createPetTricks } from './petTricks.ts';

/** Longest time step in seconds, so that a late frame doesn't throw a pet far away. */
export const MAX_STEP = 0.05;
export const UP = new Vector3(0, 1, 0);

/** In metres per second. A little faster than people walk, so that a pet can catch up. */
const RUN_SPEED = 3.4;
/** Pets run to where their owner will be in this many seconds, so that they run beside their owner, not behind. */
const FORESIGHT = 0.5;
/**
 * Distance from the goal, in metres, beyond which a pet is put there at once instead of running.
 */
const TOO_FAR = 6;
/** Top speed of pets that hop, in metres per second. */
const HOP_SPEED = 4.5;
const STUCK_SECONDS = 1.2;

/** Exponential damping: returns the fraction of the remaining distance to cover in a step. */
const getDamping = (rate: number, step: number) => 1 - Math.exp(-rate * step);

type PetMotionOptions = {
  readonly pet: PetModel;
  readonly owner: Object3D;
};

export type PetMoment = {
  readonly pose: CharacterPose;
  readonly step: number;
  /** Seconds since the owner appeared. */
  readonly clock: number;
  /** Height of the owner, in metres. */
  readonly height: number;
};

export function createPetMotion({ pet, owner }: PetMotionOptions) {
  const at = new Vector3();
  let heading = 0;
  let isPlaced = false;
  let speed = 0;
  let stuck = 0;
  const hop = createPetHop();
  const gait = { moving: false, running: false };
  // Reused in each frame, so both modes must set or clear what the other one may have left in it.
  const how: { -readonly [Key in keyof PetStep]: PetStep[Key] } = { moving: false };

  const tricks = createPetTricks();
  let isFollowing = false;
  const followed = new Vector3();

  // `rest` and `exit` are not set at the same time: the first holds while the pet goes to a place
  // or stays there, the second while it comes down.
  let rest: PetRestSpot | null = null;
  let exit: Vector3Like | null = null;
  const from = new Vector3();
  let crossingSeconds = 0;
  let hops = false;

  const feet = new Vector3();
  const lastFeet = new Vector3();
  /** Velocity of the owner, in metres per second. */
  const drift = new Vector3();
  const goal = new Vector3();
  const before = new Vector3();
  const shown = new Vector3();
  const size = new Vector3();
  const turn = new Quaternion();
  const seen = { at: shown, turn, size };

  const flatDistance = (a: Vector3Like, b: Vector3Like) => Math.hypot(a.x - b.x, a.z - b.z);

  function updatePet(step: number, moving: boolean, running: boolean, ground?: number): void {
    how.moving = moving;
    how.running = running;
    how.speed = ground;
    how.pose = undefined;
    how.hop = pet.realistic ? undefined : hop.state;
    pet.update(step, how);
  }

  function startCrossing(): void {
    from.copy(at);
    crossingSeconds = 0;
  }

  /** Moves to a resting place, or down from one. */
  function cross({ step, clock, height }: PetMoment, target: Vector3Like): void {
    const passed = Math.min(step, MAX_STEP);
    crossingSeconds += passed;
    // Takes half a second per metre, but at least 0.75 seconds: 4 m take 2 seconds, 1 m takes
    // 0.75.
    const share = Math.min(1, crossingSeconds / Math.max(0.75, from.distanceTo(target) / 2));
    at.lerpVectors(from, goal.copy(target), MathUtils.smoothstep(share, 0, 1));
    // The sine is 0 at both ends, so the leap starts and lands on the path without a jolt.
    if (hops) at.y += 0.55 * Math.sin(Math.PI * share);
    const wanted = rest ? rest.heading : Math.atan2(target.x - from.x, target.z - from.z);
    heading += getShortestTurn(wanted - heading) * Math.min(1, 6 * passed);
    turn.setFromAxisAngle(UP, heading);
    pet.object.matrixWorld.compose(at, turn, size.setScalar(getPetScale(height)));

    const isThere = share === 1;
    how.moving = !isThere;
    how.running = false;
    how.speed = isThere ? 0 : 0.35;
    how.pose = isThere ? rest?.pose : undefined;
    hop.update(clock, true, 0.6);
    how.hop = isThere || hops || pet.realistic ? undefined : hop.state;
    pet.update(passed, how);
    // Makes the next update follow the owner again. If `rest` is set instead, it remains the
    // target and the pet holds its pose there.
    if (isThere) exit = null;
    speed = 0;
    gait.moving = gait.running = false;
  }

  function findGoal(pose: CharacterPose, height: number, scale: number): void {
    if (isFollowing) goal.set(followed.x + 0.5 * scale, followed.y, followed.z + 0.5 * scale);
    else {
      // With a scale of 1 and an owner who faces +z, this is 0.55 m towards +x and 0.35 m behind
      // the owner.
      goal
        .set(0.55 * scale, 0, -0.35 * scale)
        .applyAxisAngle(UP, getOwnerYaw())
        .add(feet);
      if (pose === 'sit') goal.y -= 0.3 * height;
    }
    moveOutOfObstacles(goal);
    // A sitting pet gets its own position as the goal, so it doesn't run after its owner.
    if (isPlaced && tricks.isSitting) goal.copy(at);
  }

  function trackOwner(step: number): void {
    if (step > 0) {
      // Blends the latest velocity into the old one. In a step of 0.05 seconds, the new value
      // counts for 1 - exp(-0.4), about a third. The check above keeps a step of 0 from dividing
      // by zero.
      const share = getDamping(8, step) / step;
      drift
        .multiplyScalar(1 - share * step)
        .addScaledVector(feet, share)
        .addScaledVector(lastFeet, -share);
      // Ignore jumps: an owner who was moved elsewhere hasn't run there.
      drift.setY(0).clampLength(0, isPlaced && !isFollowing && !tricks.isSitting ? RUN_SPEED : 0);
    }
    lastFeet.copy(feet);
  }

  // Uses `shown` as scratch space, so call it before `follow` fills that with the pet's position.
  function getOwnerYaw(): number {
    owner.getWorldDirection(shown);
    return Math.atan2(shown.x, shown.z);
  }

  /** Moves a pet with real legs: it turns, speeds up, and slows down before it arrives. */
  function walk(step: number, scale: number): void {
    const passed = Math.min(step, MAX_STEP);
    const distance = flatDistance(at, goal);
    // Starting and stopping have separate limits. Between them the gait stays as it was, so it
    // doesn't flicker when the distance hovers around one value.
    if (distance > 0.2 * scale) gait.moving = true;
    if (distance < 0.045 * scale) gait.moving = false;
    if (distance > 0.9 * scale) gait.running = true;
    if (distance < 0.5 * scale) gait.running = false;

    const off = getShortestTurn(Math.atan2(goal.x - at.x, goal.z - at.z) - heading);
    // Turns by at most 5 radians per second, which is 0.25 in the longest step.
    if (gait.moving) heading += Math.max(-5 * passed, Math.min(5 * passed, off));
    const left = Math.max(0, distance - 0.025 * scale);
    const fastest = Math.min(gait.running ? RUN_SPEED : 0.55 * scale, left / FORESIGHT);
    // The cosine slows a pet that isn't facing its goal: half speed at 60 degrees, none from 90
    // degrees on, so it turns first.
    const wanted = gait.moving ? fastest * Math.max(0, Math.cos(off)) : 0;
    speed += (wanted - speed) * getDamping(7, passed);
    // Never longer than what is left, so the pet can't overshoot. A stride above 0 also means that
    // `distance` isn't 0 in the division below.
    const stride = Math.min(left, speed * passed);
    if (stride > 0) stepTowardsGoal(stride / distance);
    const ground = passed > 0 ? stride / passed : 0;
    updatePet(passed, ground > 0.025 * scale, gait.running, ground / scale);
  }

  /** Moves a pet that was made in code and can't take steps. */
  function scurry(step: number, clock: number): void {
    const distance = flatDistance(at, goal);
    const moving = distance > 0.08;
    const towards = moving ? goal : feet;
    const off = getShortestTurn(Math.atan2(towards.x - at.x, towards.z - at.z) - heading);
    heading += off * Math.min(1, (moving ? 8 : 3) * step);
    // Near the goal, the wanted speed falls with the distance: 1 m away it is 2 m/s, and beyond
    // 2.25 m it is capped.
    speed += ((moving ? Math.min(HOP_SPEED, distance / FORESIGHT) : 0) - speed) * getDamping(7, step);
    if (moving) stepTowardsGoal(Math.min(distance, step * speed) / distance);
    hop.update(clock, moving);
    updatePet(step, moving, distance > 1.5);
  }

  function stepTowardsGoal(share: number): void {
    at.x += (goal.x - at.x) * share;
    at.z += (goal.z - at.z) * share;
  }

  function keepClear(scale: number): void {
    const distance = flatDistance(at, feet);
    const least = 0.42 * scale;
    if (distance >= least) return;
    // A pet right on its owner's position has no direction to be pushed in, so it goes towards +x.
    const [x, z] = distance > 0.001 ? [(at.x - feet.x) / distance, (at.z - feet.z) / distance] : [1, 0];
    at.x = feet.x + x * least;
    at.z = feet.z + z * least;
  }

  function follow({ pose, step, clock, height }: PetMoment): void {
    const scale = getPetScale(height);
    owner.getWorldPosition(feet);
    tricks.update(clock);
    findGoal(pose, height, scale);
    trackOwner(step);
    if (!isPlaced) {
      // Set only after `trackOwner` has run. Until then the owner's velocity is held at 0, because
      // the first position has no earlier one to compare with.
      isPlaced = true;
      at.copy(goal);
      heading = Math.atan2(feet.x - at.x, feet.z - at.z);
    }
    if (stuck > STUCK_SECONDS || flatDistance(at, goal) > TOO_FAR) {
      at.copy(goal);
      stuck = 0;
      speed = 0;
    }
    before.copy(at);
    // Comes after the check for distance, so running ahead doesn't count as being too far. An
    // owner at 3 m/s moves the goal 1.5 m ahead.
    goal.addScaledVector(drift, FORESIGHT);
    if (pet.realistic) walk(step, scale);
    else scurry(step, clock);
    keepClear(scale);
    moveOutOfObstacles(at);
    // Far from the goal, yet slower than 0.15 m/s after all pushes: something is in the way. The
    // time adds up until the pet is put at its goal, and one freer frame resets it.
    const isHeldBack = flatDistance(at, goal) > 0.9 * scale && flatDistance(at, before) < 0.15 * step;
    stuck = isHeldBack ? stuck + step : 0;
    at.y += (goal.y - at.y) * Math.min(1, 6 * step);

    // Tricks change this copy, so a roll or spin doesn't shift the position that the next frame
    // starts from.
    shown.copy(at);
    turn.setFromAxisAngle(UP, heading);
    size.setScalar(scale);
    tricks.show(seen, clock, scale);
    pet.object.matrixWorld.compose(shown, turn, size);
  }

  return {
    update(moment: PetMoment): void {
      owner.updateWorldMatrix(true, false);
      const target = rest ?? exit;
      if (target) cross(moment, target);
      else follow(moment);
    },
    trick: tricks.start,
    follow(position: Vector3Like | null): void {
      isFollowing = position !== null;
      if (position) followed.copy(position);
    },
    rest(spot: PetRestSpot | null): void {
      if (spot) {
        // The resting place moves a little while the owner settles down. The pet is already on its way there.
        if (
          rest &&
          rest.pose === spot.pose &&
          Math.hypot(rest.x - spot.x, rest.y - spot.y, rest.z - spot.z) < 0.1
        ) {
          // Changes only the target. Restarting the crossing for each small move would keep the
          // pet from arriving.
          rest = { ...spot };
          return;
        }
        if (!isPlaced) {
          isPlaced = true;
          owner.getWorldPosition(at).setY(0);
        }
        startCrossing();
        hops = Math.abs(spot.y - at.y) > 0.15;
        exit = null;
        rest = { ...spot };
      } else {
        // Only a pet that is off the floor needs a way down. From lower places it simply starts
        // following.
        if (rest?.exit && at.y > 0.2) {
          startCrossing();
          hops = true;
          exit = { ...rest.exit };
        }
        rest = null;
      }
    },
  };
}
