import { create } from 'zustand';

/** The TV of the open 3D room. Both methods reject with an error message if the room refuses the video. */
export type RoomTvHandle = {
  play(videoId: string, startSeconds: number): Promise<void>;
  queue(videoId: string): Promise<void>;
};

/** Set by the 3D room while it is open. */
export const useRoomTv = create<{ readonly tv: RoomTvHandle | null }>()(() => ({ tv: null }));
