import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { LoungeSession, Place } from '../../session/loungeSession.ts';
import type { RoomAudio } from '../../themes/audio/roomAudio.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import { isSeatInReach, nearestFreeSeat, standUpSpot } from './seatChoice.ts';

type OwnAvatarOptions = {
  readonly session: Pick<LoungeSession, 'self' | 'avatars' | 'layoutVersion' | 'move'>;
  readonly plan: RoomPlan;
  readonly sounds: Pick<RoomAudio, 'sit' | 'stand'>;
  readonly onStatus: (text: string) => void;
};

/** Where the user is. */
type OwnPlace = { -readonly [Key in keyof Place]: Place[Key] };

const NO_WAY_OUT =
  'There is no clear space around this seat. Move the furniture around it, then try standing again.';
/** Farther away than this from where the server has them, they were not let through. */
const REFUSED_AT = 1.5;
/** Moving further than this counts as walking. */
const STEP = 0.02;

/** Whether somebody who was away for a moment is back where they were: the last steps may not have been told. */
const isSamePlace = (before: Place, now: Place): boolean =>
  before.seat === now.seat &&
  Math.hypot(before.x - now.x, before.z - now.z) < 0.6 &&
  (now.seat === null || Math.cos(before.heading - now.heading) > 0.99);

/**
 * The user's own avatar as the scene moves it: the server is told, and hears of seats before they are taken. What it
 * says about the avatar's steps is old news, and is not followed.
 */
export function createOwnAvatar({ session, plan, sounds, onStatus }: OwnAvatarOptions) {
  let place: OwnPlace | null = null;
  /** Where the user was when the connection broke. */
  let leftAt: OwnPlace | null = null;
  let connectionId: string | undefined;
  let layoutVersion = -1;
  /** Sitting down or getting up, until the server has agreed. */
  let change: Place | null = null;
  /** Where the user sits on a seat that the room on screen lacks. */
  let unseatedAt: FloorPoint | null = null;
  const taken = new Set<number>();

  function take({ x, z, heading, seat }: Place): void {
    place = { x, z, heading, seat };
  }
  const others = () => [...session.avatars.values()].filter(avatar => avatar.connectionId !== connectionId);

  async function send(here: Place, now: number): Promise<void> {
    const sent = change;
    const answer = await session.move(sent ?? here, now);
    if (answer === undefined || change !== sent || !place) return;
    if (sent) {
      change = null;
      if (!answer) return;
      take(answer);
      if (sent.seat === null) sounds.stand();
      else sounds.sit();
      return;
    }
    const { self } = session;
    if (!answer && self && Math.hypot(self.x - place.x, self.z - place.z) > REFUSED_AT) take(self);
  }

  return {
    /** Null until the user is in the room. */
    get place() {
      return place;
    },
    get isSeated() {
      return place !== null && place.seat !== null;
    },
    get isChangingSeat() {
      return change !== null;
    },
    get isGettingUp() {
      return change !== null && change.seat === null;
    },
    /** The seats of all others. */
    taken: taken as ReadonlySet<number>,
    /** Takes over what only the server knows. Answers true when the avatar has come from elsewhere. */
    follow(): boolean {
      taken.clear();
      const { self } = session;
      for (const avatar of session.avatars.values())
        if (avatar.seat !== null && avatar.connectionId !== self?.connectionId) taken.add(avatar.seat);
      if (!self) {
        leftAt = place ?? leftAt;
        place = change = null;
        connectionId = undefined;
        return false;
      }
      const isNew = !place || connectionId !== self.connectionId || layoutVersion !== session.layoutVersion;
      const isBack = !place && leftAt !== null && isSamePlace(leftAt, self);
      if (isNew) {
        take(self);
        leftAt = null;
        change = unseatedAt = null;
        ({ connectionId } = self);
        ({ layoutVersion } = session);
      }
      // The room may have been given another theme, or the den another sofa.
      if (place && place.seat !== null && !plan.seating.seats[place.seat]) {
        unseatedAt = { x: place.x, z: place.z };
        place.seat = null;
      }
      return isNew && !isBack;
    },
    /** Sits on that seat or on the nearest, or gets up. */
    sitOrStand(seat?: number): void {
      if (!place || change) return;
      const { seating } = plan;
      if (place.seat !== null) {
        const heading = seating.heading(place.seat);
        const spot = standUpSpot(plan, place.seat, others());
        if (spot) change = { x: spot.x, z: spot.z, heading, seat: null };
        else onStatus(NO_WAY_OUT);
        return;
      }
      const chosen = seat ?? nearestFreeSeat(seating, place, taken);
      const point = chosen === null ? undefined : seating.seats[chosen];
      if (chosen === null || !point || taken.has(chosen) || !isSeatInReach(seating, chosen, place)) return;
      change = { x: point[0], z: point[1], heading: seating.heading(chosen), seat: chosen };
    },
    /** Once a frame: the session knows when it is time. */
    report(now: number): void {
      if (!place) return;
      // The new room and its seats come one after the other, in any order. Reporting that one stands would give up the
      // seat.
      if (unseatedAt && !change && Math.hypot(place.x - unseatedAt.x, place.z - unseatedAt.z) < STEP) return;
      unseatedAt = null;
      void send(place, now);
    },
  };
}

export type OwnAvatar = ReturnType<typeof createOwnAvatar>;
