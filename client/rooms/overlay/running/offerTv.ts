import { type RoomTvHandle, useRoomTv } from '#core/navigation/roomTv.ts';
import type { RoomTelevision } from '../../session/loungeSession.ts';

/** Lets users play videos from chats on the room's TV. Returns a function that unregisters the TV. */
export function offerTv({ controlVideo, queueAdd }: Pick<RoomTelevision, 'controlVideo' | 'queueAdd'>) {
  const tv: RoomTvHandle = {
    play: (videoId, startSeconds) => controlVideo('load', videoId, startSeconds),
    queue: queueAdd,
  };
  useRoomTv.setState({ tv });
  return () => {
    // The next room may already have registered its own TV.
    if (useRoomTv.getState().tv === tv) useRoomTv.setState({ tv: null });
  };
}
