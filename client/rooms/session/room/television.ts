import type { RoomVideoEnvelope } from '#contract/loungeHub.ts';
import { ignoreFailure } from '#core/async.ts';
import { Failure } from '#core/requests/failure.ts';
import type { LoungeSessionSetup, RoomTelevision } from '../loungeSession.ts';
import { subscribeRoomEvents } from '../subscribeRoomEvents.ts';
import type { RoomLink } from './link.ts';
import type { RoomState } from './state.ts';

const TV_OFFLINE = 'Reconnect to the lounge before controlling the TV.';
const QUEUE_OFFLINE = 'Reconnect to the lounge before using the TV queue.';

/** A film at a position of at most this many seconds has just started, even if it is the same film as before. */
const JUST_STARTED = 0.5;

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
    if (link.isOver || (room.video && room.video.revision > state.revision)) return;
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
  /**
   * The server only plays the next film if the revision hasn't changed, so a repeated request doesn't skip another film.
   */
  const next = (revision: number) => queue(() => hub.invoke('QueueNext', revision));

  const commands: Commands = {
    async syncVideo() {
      if (!link.isUp() || isUnavailable) return;
      await link.attempt(async () => {
        try {
          const video = await hub.invoke('GetVideo');
          if (video) receiveVideo(video);
        } catch (failure) {
          isUnavailable = failure instanceof Error && /method does not exist/i.test(failure.message);
          throw failure;
        }
      });
    },
    controlVideo(action, videoId = null, seconds = 0) {
      const { connectionId } = hub;
      return link.command(TV_OFFLINE, async () => {
        // After a reconnect, other people may be watching something other than what the user saw when they clicked.
        if (hub.connectionId !== connectionId) throw new Failure('unsent', TV_OFFLINE);
        await hub.invoke('ControlVideo', action, videoId, seconds);
      });
    },
    queueAdd: videoId => queue(() => hub.invoke('QueueAdd', videoId)),
    queueAddMany: videoIds => queue(() => hub.invoke('QueueAddMany', videoIds)),
    queueVote: id => queue(() => hub.invoke('QueueVote', id)),
    queueRemove: id => queue(() => hub.invoke('QueueRemove', id)),
    async queueNext({ videoId, revision }) {
      await next(revision);
      const now = room.video;
      const isOnlyMoved =
        now?.videoId === videoId && now.revision !== revision && now.position > JUST_STARTED;
      if (isOnlyMoved) await next(now.revision);
    },
    videoEnded: ({ revision }) => ignoreFailure(next(revision), 'every page reports the end'),
  };

  return {
    commands,
    /** Call this before joining, because the server may have been updated. */
    joining() {
      isUnavailable = false;
    },
    forget() {
      room.video = null;
      if (link.isOver) return;
      videoChanged?.(null);
      queueChanged?.([]);
    },
  };
}
