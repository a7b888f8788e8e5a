import type { Group } from 'three';
import type { LoungeSession, Place } from '../../session/loungeSession.ts';
import {
  createPlayback,
  lerpAngle,
  motionSpeed,
  sampleMotion,
  USUAL_DELAY_MS,
} from '../../session/motion.ts';
import { createTrail } from '../movement/trail.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';

const WALKS_ABOVE = 0.35;
/** Of the own avatar and of people who sit down, metres a second. */
const MOVES_ABOVE = 0.12;
const WALK_ENDS_MS = 180;
/** How quickly bodies come after where somebody is, and turn: nobody sets off or stops from one frame to the next. */
const TRAILING = 24;
/** The same for those who sit down or get up, and how long that takes them. */
const SEATING = 10;
const SEATING_MS = 500;
/** Nobody saw the way that was made in a longer pause. */
const UNSEEN_MS = 500;

type PlacementOptions = {
  readonly session: Pick<LoungeSession, 'motion' | 'motionDelays'>;
  readonly plan: Pick<RoomPlan, 'seating'>;
  readonly connectionId: string;
  /** What is put there. */
  readonly group: Pick<Group, 'position' | 'rotation'>;
};

/** Puts somebody where they stand, walk or sit. */
export function createPlacement({ session, plan, connectionId, group }: PlacementOptions) {
  const playback = createPlayback();
  const trail = createTrail();
  let drawnAt = Number.NEGATIVE_INFINITY;
  let walkingUntil = 0;
  let seatingUntil = 0;
  const how = {
    /** The seat that they are drawn on. */
    seat: null as number | null,
    isWalking: false,
    /** Over the floor, metres a second. */
    pace: 0,
  };

  return {
    how: how as Readonly<typeof how>,
    /** `source` is where the server or, for the user, the scene has them. */
    update(
      source: Place,
      isOwn: boolean,
      { step, now }: { readonly step: number; readonly now: number },
    ): void {
      const { seating } = plan;
      const samples = isOwn ? undefined : session.motion.get(connectionId);
      const time = samples
        ? playback(samples, session.motionDelays.get(connectionId) ?? USUAL_DELAY_MS, now)
        : 0;
      const spot = (samples && sampleMotion(samples, time)) ?? source;
      // After a change of the room somebody may sit where no seat is.
      const seat = spot.seat !== null && seating.seats[spot.seat] ? spot.seat : null;
      const [x, z] = seating.seats[seat ?? -1] ?? [spot.x, spot.z];
      const facing = seat === null ? spot.heading : seating.heading(seat);
      const ahead = seat === null ? 0 : seating.ahead(seat);
      const { to } = trail;
      to.set(x + Math.sin(facing) * ahead, 0, z + Math.cos(facing) * ahead);
      to.y = seat === null ? seating.ground(to.x, to.z) : seating.height(seat);

      const { position, rotation } = group;
      const { x: wasX, z: wasZ } = position;
      how.pace = 0;
      if (now - drawnAt < UNSEEN_MS) {
        const isNewSeat = seat !== how.seat;
        if (isNewSeat) seatingUntil = now + SEATING_MS;
        const rate = now < seatingUntil ? SEATING : TRAILING;
        trail.bring(position, step, rate);
        // The body sits down and gets up by itself.
        if (isNewSeat) position.y = to.y;
        rotation.y = lerpAngle(rotation.y, facing, 1 - Math.exp(-rate * step));
        how.pace = Math.hypot(position.x - wasX, position.z - wasZ) / Math.max(step, 0.001);
      } else {
        position.copy(to);
        trail.start();
        rotation.y = facing;
      }
      drawnAt = now;
      how.seat = seat;

      const isMoving = samples ? motionSpeed(samples, time) > WALKS_ABOVE : how.pace > MOVES_ABOVE;
      if (isMoving) walkingUntil = now + WALK_ENDS_MS;
      how.isWalking = now < walkingUntil;
    },
  };
}
