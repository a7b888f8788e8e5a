import type { RoomAvatar } from '#contract/loungeHub.ts';
import { ignoreFailure, inTurn } from '#core/async.ts';
import { keepEqual } from '#core/records/sameRecords.ts';
import { clampTo, LARGEST_FLOOR, shortestTurn } from '#rules/rooms/floor.ts';
import { hearRoom } from '../hearRoom.ts';
import type { LoungeSessionSetup, Place, RoomPeople } from '../loungeSession.ts';
import { addReport } from '../motion.ts';
import type { RoomLink } from './link.ts';
import { followLine, offsetOf, type ReportLine } from './reportLine.ts';
import type { RoomState } from './state.ts';

/** Frames do not come at even times: a little early is on time. */
const REPORT_EVERY_MS = 100 - 4;
const REST_REPORT_MS = 1_000;

/** On top of what a line needed lately. */
const SPARE_MS = 20;

const EMOTE_MS = 1_800;
const REACTION_MS = 1_400;
const TREAT_MS = 2_200;

/** Whether a place is the one that was reported last. */
const isSamePlace = (place: Place, last: RoomAvatar): boolean =>
  place.seat === last.seat &&
  Math.hypot(place.x - last.x, place.z - last.z) < 0.02 &&
  Math.abs(place.heading - last.heading) < 0.02;

/** Somebody where they can be: what their client reports may be anything. */
const onFloor = (avatar: RoomAvatar): RoomAvatar => ({
  ...avatar,
  x: clampTo(avatar.x, LARGEST_FLOOR.x),
  z: clampTo(avatar.z, LARGEST_FLOOR.z),
  heading: shortestTurn(avatar.heading),
});

type Commands = Omit<RoomPeople, keyof RoomState>;

/** Who is in the room, where, and what they do. */
export function createRoomPeople(
  link: RoomLink,
  room: RoomState,
  { count }: Pick<LoungeSessionSetup, 'count'>,
) {
  const { hub } = link;
  const { avatars, motion, motionDelays, clockOffsets, emotes, reactions, petFx, petTricks, petFollows } =
    room;
  const lines = new Map<string, ReportLine>();
  const doings = [emotes, reactions, petFx, petTricks, petFollows];
  /** Tells a new emote or treat from the one before it. */
  let newestId = 0;
  let lastSent = Number.NEGATIVE_INFINITY;
  /** As the server last confirmed it. */
  let lastPosition: RoomAvatar | null = null;
  /** Who has gone since the connection began. */
  const gone = new Set<string>();
  const flags = { usingTablet: false, decorating: false };
  const flagUpdate = inTurn();

  /** Somebody has reported where they are. */
  function track({ connectionId, sentAt, x, z, heading, seat }: RoomAvatar) {
    const now = performance.now();
    const line = lines.get(connectionId);
    const sent = Number.isFinite(sentAt) ? sentAt : now;
    const offset = offsetOf(line, now - sent);
    const samples = motion.get(connectionId) ?? [];
    motion.set(connectionId, samples);
    const known = addReport(samples, { t: sent + offset, x, z, heading, seat });
    const next = followLine(line, { now, offset, age: now - known });
    lines.set(connectionId, next);
    clockOffsets.set(connectionId, offset);
    motionDelays.set(connectionId, next.most + SPARE_MS);
  }

  /** Whether more than the place is new: places change many times a second, and the frame loop reads them by itself. */
  function take(reported: RoomAvatar): boolean {
    const avatar = onFloor(reported);
    const before = avatars.get(avatar.connectionId);
    const appearance = keepEqual(before?.appearance ?? null, avatar.appearance);
    avatars.set(avatar.connectionId, { ...avatar, appearance });
    if (!before) place(avatar);
    // A new look or a tablet comes with the last report once more.
    else if (before.sentAt !== avatar.sentAt) track(avatar);
    return (
      before?.appearance !== appearance ||
      before?.usingTablet !== avatar.usingTablet ||
      before?.decorating !== avatar.decorating
    );
  }

  /** How long ago somebody reported where we find them is not known: they have always been there. */
  function place({ connectionId, x, z, heading, seat }: RoomAvatar) {
    motion.set(connectionId, [{ t: 0, x, z, heading, seat }]);
  }

  function takeAll(here: readonly RoomAvatar[]) {
    avatars.clear();
    motion.clear();
    for (const avatar of here.map(onFloor)) {
      avatars.set(avatar.connectionId, avatar);
      place(avatar);
    }
    for (const id of lines.keys()) if (!avatars.has(id)) forgetMotion(id);
    lastPosition = null;
  }

  function forgetMotion(connectionId: string) {
    for (const map of [motion, motionDelays, lines, clockOffsets]) map.delete(connectionId);
  }

  const passing = (lifeMs: number) => {
    newestId += 1;
    return { id: newestId, expiresAt: performance.now() + lifeMs };
  };

  hearRoom(hub, {
    RoomLayout(layout) {
      if (link.isOver) return;
      takeAll(layout);
      room.layoutVersion += 1;
      count(avatars.size);
    },
    AvatarChanged(avatar) {
      if (link.isOver) return;
      gone.delete(avatar.connectionId);
      if (take(avatar)) count(avatars.size);
    },
    AvatarLeft(connectionId) {
      if (link.isOver) return;
      for (const map of [avatars, ...doings]) map.delete(connectionId);
      gone.add(connectionId);
      forgetMotion(connectionId);
      count(avatars.size);
    },
    RoomEmote: event => emotes.set(event.connectionId, { ...event, ...passing(EMOTE_MS) }),
    RoomReaction: event => reactions.set(event.connectionId, { ...event, ...passing(REACTION_MS) }),
    PetAction: ({ connectionId, kind }) =>
      petFx.set(connectionId, { emoji: kind === 'feed' ? '🍖' : '💗', ...passing(TREAT_MS) }),
    PetTrick: ({ connectionId, kind }) => petTricks.set(connectionId, { id: passing(0).id, kind }),
    PetFollow: event => petFollows.set(event.connectionId, event.userId),
  });

  /** Sends a flag in the order in which they were set, and shows it on the own avatar. */
  const sendFlag = (flag: keyof typeof flags, on: boolean, send: () => Promise<void>) =>
    flagUpdate(async () => {
      if (!link.isUp() || !room.self) return;
      await send();
      const { self } = room;
      if (self) avatars.set(self.connectionId, { ...self, [flag]: on });
    });

  /** Asks for something only while there is a connection. */
  const tell = async (ask: () => Promise<void>) => {
    await link.checked;
    if (link.isUp()) await link.attempt(ask);
  };

  const commands: Commands = {
    async move({ x, z, heading, seat }, now = performance.now()) {
      const passed = now - lastSent;
      // A room that could not be joined knows of no place.
      if (passed < REPORT_EVERY_MS || !link.isUp() || !room.self) return undefined;
      const isResting = lastPosition !== null && isSamePlace({ x, z, heading, seat }, lastPosition);
      if (isResting && passed < REST_REPORT_MS) return undefined;
      lastSent = now;
      const { layoutVersion } = room;
      const answer = await link.attempt(() => hub.invoke('MoveAt', x, z, heading, seat, now));
      if (link.isOver || layoutVersion !== room.layoutVersion) return undefined;
      if (!answer) return null;
      avatars.set(answer.connectionId, answer);
      lastPosition = answer;
      return answer;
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
    emote: emote => tell(() => hub.invoke('Emote', emote)),
    react: emoji => tell(() => hub.invoke('React', emoji)),
    petAction: (targetUserId, kind) => tell(() => hub.invoke('PetAction', targetUserId, kind)),
    petTrick: kind => tell(() => hub.invoke('PetTrick', kind)),
    petFollow: id => tell(() => hub.invoke('PetFollow', id)),
    async removeFromRoom(id) {
      await link.checked;
      await link.attempt(() => hub.invoke('RemoveFromRoom', id));
    },
  };

  return {
    commands,
    /** Takes the room as the join found it. What was heard of somebody since this connection began is newer, or follows. */
    joined(found: readonly RoomAvatar[]) {
      const missed = found.filter(({ connectionId: id }) => !avatars.has(id) && !gone.has(id));
      takeAll([...avatars.values(), ...missed]);
      count(avatars.size);
    },
    /** Tells a room that was joined again what the user is doing. */
    async sendFlags() {
      await commands.setTablet(flags.usingTablet);
      if (flags.decorating) await commands.setDecorating(true);
    },
    forget() {
      for (const known of [avatars, gone, ...doings]) known.clear();
      if (!link.isOver) count(0);
    },
  };
}
