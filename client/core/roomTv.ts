import { create } from 'zustand';
import type { Submission } from './requests/makeOnce.ts';

/** The television of the open 3D room. Both fail with a text for the user when the room does not take the video. */
export type RoomTvHandle = {
  play(videoId: string, startSeconds: number): Promise<void>;
  queue(written: Submission, videoId: string): Promise<void>;
};

/** Set by the 3D room while it is open. */
export const useRoomTv = create<{ readonly tv: RoomTvHandle | null }>()(() => ({ tv: null }));

/** What the television plays: `position` in seconds as it was at `receivedAt`, on the page's monotonic clock. */
type Playback = { readonly position: number; readonly playing: boolean; readonly receivedAt: number };

/** Where in the video the television is now. */
export const extrapolatedPosition = ({ position, playing, receivedAt }: Playback): number =>
  playing ? position + Math.max(0, performance.now() - receivedAt) / 1000 : position;
