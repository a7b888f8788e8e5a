/*
 * Keeps the room's current film in step with the server and sends the commands for the film and
 * its queue. Films arrive as events or as the answer to `syncVideo`, and both go through
 * `receiveVideo`, which writes `room.video` before it tells the page. Queue items are passed on
 * without being stored in the room. Call `joining` before each join and `forget` when the film no
 * longer holds.
 */
import type { RoomVideoEnvelope } from '#contract/loungeHub.ts';
import type { LoungeSessionSetup, RoomTelevision } from '../loungeSession.ts';
import { subscribeRoomEvents } from '../subscribeRoomEvents.ts';
import type { RoomLink } from './link.ts';
import type { RoomState } from './state.ts';

const TV_OFFLINE = 'Reconnect to the lounge before controlling the TV.';
const QUEUE_OFFLINE = 'Reconnect to the lounge before using the TV queue.';

type Commands = Omit<RoomTelevision, keyof RoomState>;

/** The film on the room's television, and the queue. */
export function createRoomTelevision(
  link: RoomLink,
  room: RoomState,
  { videoChanged, queueChanged }: Pick<LoungeSessionSetup, 'videoChanged' | 'queueChanged'>,
) {
  const { hub } = link;
  /** True if the server is too old to send the current film. The page doesn't request it again. */
  let isUnavailable = false;

  function receiveVideo({ state, serverTime }: RoomVideoEnvelope) {
    // An answer to `GetVideo` can come after a newer event, so a lower revision is dropped. An
    // equal one is accepted and renews the position.
    if (link.isOver || (room.video && room.video.revision > state.revision)) return;
    // Both times are the server's, so an inaccurate local clock does no harm. A film at 10 s,
    // updated 4 s before `serverTime`, is stored at 14 s; a paused one stays at 10 s.
    const elapsedMs = state.playing ? Math.max(0, Date.parse(serverTime) - Date.parse(state.updatedAt)) : 0;
    room.video = {
      ...state,
      position: state.position + elapsedMs / 1000,
      receivedAt: performance.now(),
    };
    videoChanged?.(room.video);
  }

  subscribeRoomEvents(hub, {
    RoomVideo: receiveVideo,
    RoomQueue(items) {
      if (!link.isOver) queueChanged?.(items);
    },
  });

  const queue = (ask: () => Promise<void>) => link.command(QUEUE_OFFLINE, ask);

  const commands: Commands = {
    async syncVideo() {
      if (!link.isUp() || isUnavailable) return;
      await link.attempt(async () => {
        try {
          const video = await hub.invoke('GetVideo');
          if (video) receiveVideo(video);
        } catch (failure) {
          // Only a missing method stops later requests; after other failures the next call asks
          // again. Rethrowing lets `link.attempt` see the failure.
          isUnavailable = failure instanceof Error && /method does not exist/i.test(failure.message);
          throw failure;
        }
      });
    },
    controlVideo: (action, videoId = null, seconds = 0) =>
      link.command(TV_OFFLINE, () => hub.invoke('ControlVideo', action, videoId, seconds)),
    queueAdd: videoId => queue(() => hub.invoke('QueueAdd', videoId)),
    queueAddMany: videoIds => queue(() => hub.invoke('QueueAddMany', videoIds)),
    queueVote: id => queue(() => hub.invoke('QueueVote', id)),
    queueRemove: id => queue(() => hub.invoke('QueueRemove', id)),
    queueNext: (endedRevision = null) => queue(() => hub.invoke('QueueNext', endedRevision)),
  };

  return {
    commands,
    /** Call this before joining, because the server may have been updated. */
    joining() {
      isUnavailable = false;
    },
    // Clearing the film also clears its revision, so the next one is accepted whatever its number.
    // The page is told only while the link isn't over.
    forget() {
      room.video = null;
      if (link.isOver) return;
      videoChanged?.(null);
      queueChanged?.([]);
    },
  };
}
