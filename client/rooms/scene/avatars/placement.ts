import { type Group, MathUtils, Vector3 } from 'three';
import { clampTo } from '#rules/rooms/floor.ts';
import type { AvatarPosition, LoungeSession } from '../../session/loungeSession.ts';
import { lerpAngle, motionSpeed, sampleMotion } from '../../session/motion.ts';
import { createPlayback, USUAL_DELAY_MS } from '../../session/playback.ts';
import { createSmoothFollow } from '../movement/smoothFollow.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';

const WALKS_ABOVE = 0.35;
/** The user's own avatar counts as walking above this speed, in metres per second. */
const MOVES_ABOVE = 0.12;
const WALK_ENDS_MS = 180;
/**
 * How quickly bodies follow a person's position and direction. Higher values are faster, but make
 * people start and stop abruptly.
 */
const TRAILING = 24;
/** How long it takes to move onto or off a seat, and how quickly people turn at the start of that movement. */
const SEATING_MS = 450;
const SEATING = 8;
/** If an avatar wasn't updated for longer than this, it jumps to its current position. */
const UNSEEN_MS = 500;

type PlacementOptions = {
  readonly session: Pick<LoungeSession, 'motion' | 'motionDelays'>;
  readonly plan: Pick<RoomPlan, 'seating'>;
  readonly connectionId: string;
  readonly group: Pick<Group, 'position' | 'rotation'>;
};

/** `step` is the time since the last frame in seconds, `now` the page's monotonic clock in milliseconds. */
type Frame = { readonly step: number; readonly now: number };

/** Moves a person's body to the position where they stand, walk or sit. */
export function createPlacement({ session, plan, connectionId, group }: PlacementOptions) {
  const playback = createPlayback();
  const trail = createSmoothFollow(TRAILING);
  let drawnAt = Number.NEGATIVE_INFINITY;
  let walkingUntil = 0;
  const smoothed = new Vector3();
  /**
   * The person's offset from their new position when they started to sit down or get up, and the time when they started.
   */
  const toSeat = new Vector3();
  let seatedAt = Number.NEGATIVE_INFINITY;
  const state = {
    seat: null as number | null,
    isWalking: false,
    /** Speed across the floor, in metres per second. */
    pace: 0,
  };

  /** Sets the point that the body follows. Returns the direction that the person faces there. */
  function aim(spot: AvatarPosition, seat: number | null): number {
    const { seating } = plan;
    const [x, z] = seating.seats[seat ?? -1] ?? [
      clampTo(spot.x, seating.bounds.x),
      clampTo(spot.z, seating.bounds.z),
    ];
    const facing = seat === null ? spot.heading : seating.heading(seat);
    const ahead = seat === null ? 0 : seating.ahead(seat);
    const { to } = trail;
    to.set(x + Math.sin(facing) * ahead, 0, z + Math.cos(facing) * ahead);
    to.y = seat === null ? seating.ground(to.x, to.z) : seating.height(seat);
    return facing;
  }

  /** Moves and turns the body towards the point that `aim` has set, and updates its pace. */
  function follow(seat: number | null, facing: number, { step, now }: Frame): void {
    const { position, rotation } = group;
    const { x: wasX, z: wasZ } = position;
    const isSeen = now - drawnAt < UNSEEN_MS;
    if (isSeen && seat === state.seat) trail.moveFollower(smoothed, step);
    else {
      // Moves the person only horizontally, because the body itself moves down onto the seat and up from it.
      seatedAt = isSeen ? now : Number.NEGATIVE_INFINITY;
      toSeat.subVectors(position, trail.to).setY(0);
      smoothed.copy(trail.to);
      trail.start();
    }
    const left = 1 - MathUtils.smoothstep(now - seatedAt, 0, SEATING_MS);
    position.copy(smoothed).addScaledVector(toSeat, left);
    const turned = isSeen ? 1 - Math.exp(-MathUtils.lerp(TRAILING, SEATING, left) * step) : 1;
    rotation.y = lerpAngle(rotation.y, facing, turned);
    state.pace = isSeen ? Math.hypot(position.x - wasX, position.z - wasZ) / Math.max(step, 0.001) : 0;
    state.seat = seat;
    drawnAt = now;
  }

  return {
    state: state as Readonly<typeof state>,
    /** `source` is the position known to the server or, for the user's own avatar, to the scene. */
    update(source: AvatarPosition, isOwn: boolean, frame: Frame): void {
      const { now } = frame;
      const samples = isOwn ? undefined : session.motion.get(connectionId);
      const time = samples
        ? playback(samples, session.motionDelays.get(connectionId) ?? USUAL_DELAY_MS, now)
        : 0;
      const spot = (samples && sampleMotion(samples, time)) ?? source;
      // After the room has changed, a person's seat may no longer exist.
      const seat = spot.seat !== null && plan.seating.seats[spot.seat] ? spot.seat : null;
      follow(seat, aim(spot, seat), frame);

      const isMoving = samples ? motionSpeed(samples, time) > WALKS_ABOVE : state.pace > MOVES_ABOVE;
      if (isMoving) walkingUntil = now + WALK_ENDS_MS;
      state.isWalking = now < walkingUntil;
    },
  };
}
