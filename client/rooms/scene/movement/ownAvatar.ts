import type { AvatarPosition, LoungeSession } from '../../session/loungeSession.ts';
import type { RoomAudio } from '../../themes/audio/roomAudio.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import { findNearestFreeSeat, findStandUpSpot, isSeatInReach } from './seatChoice.ts';

type OwnAvatarOptions = {
  readonly session: Pick<LoungeSession, 'self' | 'avatars' | 'layoutVersion' | 'move'>;
  readonly plan: RoomPlan;
  readonly sounds: Pick<RoomAudio, 'sit' | 'stand'>;
  readonly onStatus: (text: string) => void;
};

type OwnPosition = { -readonly [Key in keyof AvatarPosition]: AvatarPosition[Key] };

const NO_WAY_OUT =
  'There is no clear space around this seat. Move the furniture around it, then try standing again.';
/**
 * If the server refuses a step, and its position for the user is more than this many metres away,
 * the user moves back there.
 */
const REFUSED_AT = 1.5;

/**
 * The user's own avatar, which is moved by the scene. Steps are sent to the server, and its response is ignored unless it
 * is a refusal, because the user has already moved on. Sitting down and standing up wait for the server's response.
 */
export function createOwnAvatar({ session, plan, sounds, onStatus }: OwnAvatarOptions) {
  let place: OwnPosition | null = null;
  let connectionId: string | undefined;
  let layoutVersion = -1;
  /** The requested position while the server hasn't confirmed yet that the user sits down or stands up. */
  let change: AvatarPosition | null = null;
  const taken = new Set<number>();

  function setPosition({ x, z, heading, seat }: AvatarPosition): void {
    place = { x, z, heading, seat };
  }
  const others = () => [...session.avatars.values()].filter(avatar => avatar.connectionId !== connectionId);

  async function send(here: AvatarPosition, now: number): Promise<void> {
    const sent = change;
    const answer = await session.move(sent ?? here, now);
    if (answer === undefined || change !== sent || !place) return;
    if (sent) {
      change = null;
      if (!answer) return;
      setPosition(answer);
      if (sent.seat === null) sounds.stand();
      else sounds.sit();
      return;
    }
    const { self } = session;
    if (!answer && self && Math.hypot(self.x - place.x, self.z - place.z) > REFUSED_AT) setPosition(self);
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
    /** The seats that are taken by other people. */
    taken: taken as ReadonlySet<number>,
    /**
     * Applies the server's data, such as the seats that are taken. Returns true if the avatar has
     * jumped to another position.
     */
    follow(): boolean {
      taken.clear();
      const { self } = session;
      for (const avatar of session.avatars.values())
        if (avatar.seat !== null && avatar.connectionId !== self?.connectionId) taken.add(avatar.seat);
      if (!self) {
        place = change = null;
        return false;
      }
      const isNew = !place || connectionId !== self.connectionId || layoutVersion !== session.layoutVersion;
      if (isNew) {
        setPosition(self);
        change = null;
        ({ connectionId } = self);
        ({ layoutVersion } = session);
      }
      // The seat may no longer exist, because the room's theme has changed or a den's sofa has been removed.
      if (place && place.seat !== null && !plan.seating.seats[place.seat]) place.seat = null;
      return isNew;
    },
    /** Sits down on the given seat or on the nearest one, or stands up. */
    sitOrStand(seat?: number): void {
      if (!place || change) return;
      const { seating } = plan;
      if (place.seat !== null) {
        const heading = seating.heading(place.seat);
        const spot = findStandUpSpot(plan, place.seat, others());
        if (spot) change = { x: spot.x, z: spot.z, heading, seat: null };
        else onStatus(NO_WAY_OUT);
        return;
      }
      const chosen = seat ?? findNearestFreeSeat(seating, place, taken);
      const point = chosen === null ? undefined : seating.seats[chosen];
      if (chosen === null || !point || taken.has(chosen) || !isSeatInReach(seating, chosen, place)) return;
      change = { x: point[0], z: point[1], heading: seating.heading(chosen), seat: chosen };
    },
    /** Call this once per frame. The session decides when to send the position. */
    report(now: number): void {
      if (place) void send(place, now);
    },
  };
}

export type OwnAvatar = ReturnType<typeof createOwnAvatar>;
