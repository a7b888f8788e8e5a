import { create } from 'zustand';
import type { CallActions, CallState } from '../types.ts';
import { IDLE_TALK } from './idleTalk.ts';
import { NOT_JOINED } from './notJoined.ts';

const NO_CALL: CallState = {
  ...IDLE_TALK,
  status: 'idle',
  conversationId: null,
  elsewhere: null,
  other: null,
  video: false,
  showChat: false,
  minimized: false,
  docked: true,
  dockSlot: null,
  peerSeen: false,
  otherLeft: false,
  endNotice: null,
};

/** The one direct call that this device rings, answers or takes part in. */
export const useCall = create<CallState & CallActions>()((set, get) => ({
  ...NO_CALL,
  ...NOT_JOINED,
  start: () => () => undefined,
  startCall: async () => undefined,
  acceptIncoming: async () => undefined,
  declineIncoming: async () => undefined,
  cancelOutgoing: async () => undefined,
  endCall: async () => undefined,
  transferHere: async () => undefined,
  refreshElsewhere: async () => undefined,
  toggleChat: () => set({ showChat: !get().showChat }),
  toggleMinimize: () => set({ minimized: !get().minimized }),
  setDocked: docked => set({ docked, minimized: false }),
  setDockSlot: dockSlot => set({ dockSlot }),
}));
