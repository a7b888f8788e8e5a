import { type RoomTvHandle, useRoomTv } from '#core/roomTv.ts';
import type { RoomTelevision } from '../../session/loungeSession.ts';

/** Lets the videos in chats play on the room's television. Gives the function that ends it. */
export function offerTv({ controlVideo, queueAdd }: Pick<RoomTelevision, 'controlVideo' | 'queueAdd'>) {
  const tv: RoomTvHandle = {
    play: (videoId, startSeconds) => controlVideo('load', videoId, startSeconds),
    queue: queueAdd,
  };
  useRoomTv.setState({ tv });
  return () => {
    // The next room may have brought its own already.
    if (useRoomTv.getState().tv === tv) useRoomTv.setState({ tv: null });
  };
}
