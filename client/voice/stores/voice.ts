import { create } from 'zustand';
import type { VoiceActions, VoiceState } from '../types.ts';
import { IDLE_TALK } from './idleTalk.ts';
import { NOT_JOINED } from './notJoined.ts';

/** The one voice channel that the user is in on this device. */
export const useVoice = create<VoiceState & VoiceActions>()((set, get) => ({
  ...IDLE_TALK,
  channelId: null,
  channelName: null,
  serverId: null,
  roomTheme: 'None',
  notice: null,
  soundUsers: {},
  watchers: {},
  watchRequest: null,

  ...NOT_JOINED,
  start: () => () => undefined,
  join: async () => undefined,
  leave: async () => undefined,
  setRoomTheme: roomTheme => set({ roomTheme }),
  playSound: () => undefined,
  requestWatch: (channelId, userId) => set({ watchRequest: { channelId, userId } }),
  clearWatchRequest: () => set({ watchRequest: null }),
  watchScreen: () => undefined,
  screenStreamForUser(userId) {
    const { peers, screenStreams } = get();
    const connectionId = Object.keys(screenStreams).find(id => peers[id]?.userId === userId);
    return (connectionId && screenStreams[connectionId]) || null;
  },
}));
