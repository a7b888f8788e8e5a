import type { RoomAvatar } from '#contract/loungeHub.ts';
import { createQueue, ignoreFailure } from '#core/async.ts';
import { reuseIfEqual } from '#core/records/equalRecords.ts';
import { clampTo, getShortestTurn, LARGEST_FLOOR } from '#rules/rooms/floor.ts';
import type { AvatarPosition, LoungeSessionSetup, RoomPeople } from '../loungeSession.ts';
import { addReport, isSamePosition } from '../motion.ts';
import { subscribeRoomEvents } from '../subscribeRoomEvents.ts';
import type { RoomLink } from './link.ts';
import { getReportOffset, type ReportDelay, updateReportDelay } from './reportDelay.ts';
import type { RoomState } from './state.ts';

/** Slightly less than 100 ms, because frames don't arrive at even intervals. */
const REPORT_EVERY_MS = 100 - 4;
const REST_REPORT_MS = 1_000;

/** Added to the recent delay of a person's reports to get their interpolation delay. */
const SPARE_MS = 20;

const EMOTE_MS = 1_800;
const REACTION_MS = 1_400;
const TREAT_MS = 2_200;

const isReported = (place: AvatarPosition, last: RoomAvatar): boolean =>
  place.seat === last.seat &&
  Math.hypot(place.x - last.x, place.z - last.z) < 0.02 &&
  Math.abs(place.heading - last.heading) < 0.02;

/** Clamps a person's position to the floor, because other clients can report any position. */
const onFloor = (avatar: RoomAvatar): RoomAvatar => ({
  ...avatar,
  x: clampTo(avatar.x, LARGEST_FLOOR.x),
  z: clampTo(avatar.z, LARGEST_FLOOR.z),
  heading: getShortestTurn(avatar.heading),
  // Some servers leave out empty fields.
  seat: avatar.seat ?? null,
});

type Commands = Omit<RoomPeople, keyof RoomState>;

export function createRoomPeople(
  link: RoomLink,
  room: RoomState,
  { count }: Pick<LoungeSessionSetup, 'count'>,
) {
  const { hub } = link;
  const { avatars, motion, motionDelays, emotes, reactions, petFx, petTricks, petFollows } = room;
  const reportDelays = new Map<string, ReportDelay>();
  const activities = [emotes, reactions, petFx, petTricks, petFollows];
  /** The id of the newest emote or treat. Each new one gets the next id. */
  let newestId = 0;
  let lastSent = Number.NEGATIVE_INFINITY;
  /** The position that the server confirmed last. */
  let lastPosition: RoomAvatar | null = null;
  const flags = { usingTablet: false, decorating: false };
  const enqueue = createQueue();

  function track({ connectionId, sentAt, x, z, heading, seat }: RoomAvatar) {
    const now = performance.now();
    const previous = reportDelays.get(connectionId);
    const sent = Number.isFinite(sentAt) ? sentAt : now;
    const offset = getReportOffset(previous, now - sent);
    const samples = motion.get(connectionId) ?? [];
    motion.set(connectionId, samples);
    const knownUntil = addReport(samples, { t: sent + offset, x, z, heading, seat });
    const next = updateReportDelay(previous, { now, offset, age: now - knownUntil });
    reportDelays.set(connectionId, next);
    motionDelays.set(connectionId, next.most + SPARE_MS);
  }

  /**
   * Updates a person. Returns true if something other than the position has changed. Positions don't count, because the
   * frame loop reads them by itself.
   */
  function updateAvatar(reported: RoomAvatar): boolean {
    const avatar = onFloor(reported);
    const before = avatars.get(avatar.connectionId);
    const appearance = reuseIfEqual(before?.appearance ?? null, avatar.appearance);
    avatars.set(avatar.connectionId, { ...avatar, appearance });
    if (!before) setFirstPosition(avatar);
    // The server also sends the last position again when only the appearance or the tablet has changed.
    else if (before.sentAt !== avatar.sentAt || !isSamePosition(before, avatar)) track(avatar);
    return (
      before?.appearance !== appearance ||
      before?.usingTablet !== avatar.usingTablet ||
      before?.decorating !== avatar.decorating
    );
  }

  /** Sets a person's first position. Its time is unknown, so they count as always having been there. */
  function setFirstPosition({ connectionId, x, z, heading, seat }: RoomAvatar) {
    motion.set(connectionId, [{ t: 0, x, z, heading, seat }]);
  }

  function replaceAvatars(here: readonly RoomAvatar[]) {
    avatars.clear();
    motion.clear();
    for (const avatar of here.map(onFloor)) {
      avatars.set(avatar.connectionId, avatar);
      setFirstPosition(avatar);
    }
    for (const id of reportDelays.keys()) if (!avatars.has(id)) forgetMotion(id);
    lastPosition = null;
  }

  function forgetMotion(connectionId: string) {
    for (const map of [motion, motionDelays, reportDelays]) map.delete(connectionId);
  }

  const createTemporary = (lifeMs: number) => {
    newestId += 1;
    return { id: newestId, expiresAt: performance.now() + lifeMs };
  };

  subscribeRoomEvents(hub, {
    RoomLayout(layout) {
      if (link.isOver) return;
      replaceAvatars(layout);
      room.layoutVersion += 1;
      count(avatars.size);
    },
    AvatarChanged(avatar) {
      if (link.isOver) return;
      if (updateAvatar(avatar)) count(avatars.size);
    },
    AvatarLeft(connectionId) {
      if (link.isOver) return;
      for (const map of [avatars, ...activities]) map.delete(connectionId);
      forgetMotion(connectionId);
      count(avatars.size);
    },
    RoomEmote: event => emotes.set(event.connectionId, { ...event, ...createTemporary(EMOTE_MS) }),
    RoomReaction: event => reactions.set(event.connectionId, { ...event, ...createTemporary(REACTION_MS) }),
    PetAction: ({ connectionId, kind }) =>
      petFx.set(connectionId, { emoji: kind === 'feed' ? '🍖' : '💗', ...createTemporary(TREAT_MS) }),
    PetTrick: ({ connectionId, kind }) => petTricks.set(connectionId, { id: createTemporary(0).id, kind }),
    PetFollow: event => petFollows.set(event.connectionId, event.userId),
  });

  /** Sends a flag after all earlier ones have been sent, and updates the user's own avatar. */
  const sendFlag = (flag: keyof typeof flags, on: boolean, send: () => Promise<void>) =>
    enqueue(async () => {
      if (!link.isUp() || !room.self) return;
      await send();
      const { self } = room;
      if (self) avatars.set(self.connectionId, { ...self, [flag]: on });
    });

  /** Does nothing while there is no connection. */
  const sendRequest = async (ask: () => Promise<void>) => {
    if (link.isUp()) await link.attempt(ask);
  };

  const commands: Commands = {
    async move({ x, z, heading, seat }, now = performance.now()) {
      const passed = now - lastSent;
      if (passed < REPORT_EVERY_MS || !link.isUp()) return undefined;
      const isResting = lastPosition !== null && isReported({ x, z, heading, seat }, lastPosition);
      if (isResting && passed < REST_REPORT_MS) return undefined;
      lastSent = now;
      const { layoutVersion } = room;
      const answer = await link.attempt(() => hub.invoke('MoveAt', x, z, heading, seat, now));
      if (link.isOver || layoutVersion !== room.layoutVersion) return undefined;
      if (!answer) return null;
      lastPosition = { ...answer, seat: answer.seat ?? null };
      avatars.set(answer.connectionId, lastPosition);
      return lastPosition;
    },

    async setTablet(on) {
      flags.usingTablet = on;
      await link.attempt(() => sendFlag('usingTablet', on, () => hub.invoke('SetTablet', on)));
    },
    setDecorating(on) {
      flags.decorating = on;
      const sent = sendFlag('decorating', on, () => hub.invoke('SetDecorating', on));
      return ignoreFailure(sent, 'the others only miss a word above the owner');
    },
    emote: emote => sendRequest(() => hub.invoke('Emote', emote)),
    react: emoji => sendRequest(() => hub.invoke('React', emoji)),
    petAction: (targetUserId, kind) => sendRequest(() => hub.invoke('PetAction', targetUserId, kind)),
    petTrick: kind => sendRequest(() => hub.invoke('PetTrick', kind)),
    petFollow: id => sendRequest(() => hub.invoke('PetFollow', id)),
    removeFromRoom: id => link.attempt(() => hub.invoke('RemoveFromRoom', id)),
  };

  return {
    commands,
    /** Shows the people listed in the response to a join. */
    joined(here: readonly RoomAvatar[]) {
      replaceAvatars(here);
      count(avatars.size);
    },
    /** Call this after every join. Sends whether the user is looking at their tablet or decorating. */
    async sendFlags() {
      await commands.setTablet(flags.usingTablet);
      if (flags.decorating) await commands.setDecorating(true);
    },
    forget() {
      for (const map of [avatars, ...activities]) map.clear();
      if (!link.isOver) count(0);
    },
  };
}
