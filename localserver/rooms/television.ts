/*
 * Keeps the TV of a room in step for the people in it, with a queue of videos they vote on. The
 * state lives in the `video` and `queue` fields of the room, which are replaced and then sent to
 * the room, never edited in place. Client calls reach it through the methods at the end, which
 * look up the caller's room first. Each change to the video raises its revision, which tells an
 * outdated report from a current one.
 */
import { randomUUID } from 'node:crypto';
import type { RoomVideoEnvelope, RoomVideoState, VideoAction } from '#contract/loungeHub.ts';
import { type Check, list, number, oneOf, orNull, text } from '#rules/checks.ts';
import { opaqueId, Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { getVisit, roomMethod } from './methods.ts';
import type { Room } from './room.ts';

/**
 * Accepts exactly 11 letters, digits, underscores or hyphens, so a complete link is refused and
 * has to be reduced to its id before the call.
 */
const videoIdCheck: Check<string> = (value, name) => {
  const id = text(20)(value, name);
  if (!/^[\w-]{11}$/.test(id)) throw new Refusal(400, "That isn't a YouTube video.");
  return id;
};

/** Returns the state of the TV with the server's time. Clients need both to calculate the position in the video. */
export const getVideo = ({ video: state }: Room): RoomVideoEnvelope => ({
  state,
  serverTime: new Date().toISOString(),
});

/**
 * The stored position belongs to the moment in `updatedAt`. A video saved at 40 seconds and
 * playing for 5 seconds since then is at 45, while a paused one stays at 40.
 */
const getVideoPosition = ({ position, playing, updatedAt }: RoomVideoState): number =>
  playing ? position + (Date.now() - Date.parse(updatedAt)) / 1000 : position;

function changeVideo(database: Database, room: Room, change: Partial<RoomVideoState>) {
  const updatedAt = new Date().toISOString();
  const revision = room.video.revision + 1;
  // The order matters. The current position is worked out from the old state, because a new
  // `updatedAt` with the old position would make the video jump back. `change` comes next so that
  // a load or seek can set its own position, and the time and revision come last so that it can't
  // override them.
  room.video = { ...room.video, position: getVideoPosition(room.video), ...change, updatedAt, revision };
  database.lounge.sendToRoom(room.id, 'RoomVideo', getVideo(room));
}

/**
 * A `videoId` of null turns the TV off: nothing plays and the position returns to 0.
 */
const load = (database: Database, room: Room, videoId: string | null, position = 0) =>
  changeVideo(database, room, { videoId, playing: videoId !== null, position });

function changeQueue(database: Database, room: Room, queue: Room['queue']) {
  room.queue = queue;
  database.lounge.sendToRoom(room.id, 'RoomQueue', queue);
}

/** Plays the video with the most votes. If several have the same number, plays the one that was added first. */
function playNext(database: Database, room: Room, queue = room.queue) {
  // The `>=` keeps the earlier item on a tie, which relies on new videos being appended at the
  // end. With 1, 2 and 2 votes, the second item wins.
  const next = queue.reduce<Room['queue'][number] | undefined>(
    (best, item) => (best && best.voterIds.length >= item.voterIds.length ? best : item),
    undefined,
  );
  // An empty queue turns the TV off. The queue is then not sent, as nothing was taken from it.
  load(database, room, next?.videoId ?? null);
  if (next)
    changeQueue(
      database,
      room,
      queue.filter(item => item !== next),
    );
}

/** If the TV is off, starts the next video immediately, because clients only ask for it while something is playing. */
function addToQueue(database: Database, room: Room, userId: string, videoIds: readonly string[]) {
  // Each entry gets its own id, so the same video can be queued twice and voted on separately.
  // Adding a video doesn't count as a vote for it.
  const added = videoIds.map(videoId => ({ id: randomUUID(), videoId, addedBy: userId, voterIds: [] }));
  const queue = [...room.queue, ...added];
  // Stopping the TV keeps the queue, so a waiting video can start here instead of the one just
  // added.
  if (room.video.videoId === null) playNext(database, room, queue);
  else changeQueue(database, room, queue);
}

function control(database: Database, room: Room, action: Exclude<VideoAction, 'load'>, seconds: number) {
  if (room.video.videoId === null) return;
  if (action === 'play' || action === 'pause') changeVideo(database, room, { playing: action === 'play' });
  else if (action === 'stop') load(database, room, null);
  else changeVideo(database, room, { position: Math.max(0, getVideoPosition(room.video) + seconds) });
}

export const televisionMethods = {
  GetVideo: roomMethod([], caller => getVideo(getVisit(caller).room)),

  ControlVideo: roomMethod(
    [oneOf('load', 'play', 'pause', 'stop', 'seek'), orNull(videoIdCheck), number],
    (caller, action, videoId, seconds) => {
      const { room } = getVisit(caller);
      if (action !== 'load') control(caller.database, room, action, seconds);
      else if (videoId === null) throw new Refusal(400, 'Enter a YouTube link.');
      else load(caller.database, room, videoId, Math.max(0, seconds));
    },
  ),

  QueueAdd: roomMethod([videoIdCheck], (caller, videoId) =>
    addToQueue(caller.database, getVisit(caller).room, caller.user.id, [videoId]),
  ),

  QueueAddMany: roomMethod([list(videoIdCheck, 200)], (caller, videoIds) =>
    addToQueue(caller.database, getVisit(caller).room, caller.user.id, videoIds),
  ),

  QueueVote: roomMethod([opaqueId], (caller, id) => {
    const { room } = getVisit(caller);
    const userId = caller.user.id;
    // A second vote by the same person takes the first one back, so nobody counts twice.
    const vote = (voterIds: readonly string[]) =>
      voterIds.includes(userId) ? voterIds.filter(voter => voter !== userId) : [...voterIds, userId];
    changeQueue(
      caller.database,
      room,
      room.queue.map(item => (item.id === id ? { ...item, voterIds: vote(item.voterIds) } : item)),
    );
  }),

  QueueRemove: roomMethod([opaqueId], (caller, id) => {
    const { room } = getVisit(caller);
    const item = room.queue.find(one => one.id === id);
    // The video may have been removed or started playing since the client last saw the queue, so a
    // missing id is no error.
    if (!item) return;
    if (item.addedBy !== caller.user.id)
      throw new Refusal(403, 'Only the person who added a video can remove it.');
    changeQueue(
      caller.database,
      room,
      room.queue.filter(one => one !== item),
    );
  }),

  // Every client reports the end of a video. Only the first report counts.
  QueueNext: roomMethod([orNull(number)], (caller, expectedRevision) => {
    const { room } = getVisit(caller);
    // If two clients report the end of revision 7, the first report starts the next video as
    // revision 8 and the second no longer matches. Without this check, the second would skip a
    // video. Null skips the check and moves on at once.
    if (expectedRevision === null || expectedRevision === room.video.revision)
      playNext(caller.database, room);
  }),
};
