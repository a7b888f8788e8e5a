import { create } from 'zustand';
import type { VoiceInvite } from '#contract/voice/calls.ts';
import { command } from '#core/hub/commands.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';

/** A voice channel for the workspace to open. */
export type PendingJoin = {
  readonly serverId: string;
  readonly channelId: string;
  /** Opens the channel only if the user is still in it. */
  readonly activeOnly?: boolean;
};

type VoiceInvitesState = {
  /** The last invite received. */
  readonly incoming: VoiceInvite | null;
  readonly pendingJoin: PendingJoin | null;
};

type VoiceInvitesActions = {
  start(): () => void;
  /** Rejects if the invite could not be sent. */
  invite(channelId: string, userId: string): Promise<void>;
  accept(): void;
  go(serverId: string, channelId: string, activeOnly?: boolean): void;
  dismiss(): void;
  clearPending(): void;
};

/** Invites to voice channels, and the channel that the workspace should open because of one. */
export const useVoiceInvites = create<VoiceInvitesState & VoiceInvitesActions>()((set, get) => ({
  incoming: null,
  pendingJoin: null,

  start: () =>
    subscribeHubEvents({
      VoiceInviteReceived(incoming) {
        const isOwn = incoming.from.id === useAuth.getState().user?.id;
        const isMuted = useSettings.getState().mutedChannels.includes(incoming.channelId);
        if (!isOwn && !isMuted) set({ incoming });
      },
    }),
  invite: command('InviteToVoice'),
  accept() {
    const { incoming, go, dismiss } = get();
    if (!incoming) return;
    dismiss();
    go(incoming.serverId, incoming.channelId);
  },
  go: (serverId, channelId, activeOnly) =>
    set({ pendingJoin: { serverId, channelId, ...(activeOnly && { activeOnly }) } }),
  dismiss: () => set({ incoming: null }),
  clearPending: () => set({ pendingJoin: null }),
}));
