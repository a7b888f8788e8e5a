import { create } from 'zustand';
import type { VoiceInvite } from '#contract/talk/calls.ts';
import { command } from '#core/hub/commands.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';

/** A voice channel that the workspace should open. */
export type PendingJoin = {
  readonly serverId: string;
  readonly channelId: string;
  /** Only when the user is still in it. */
  readonly activeOnly?: boolean;
};

export type VoiceInvitesState = {
  /** The last one received. */
  readonly incoming: VoiceInvite | null;
  readonly pendingJoin: PendingJoin | null;
};

export type VoiceInvitesActions = {
  start(): () => void;
  /** The failure reaches the caller. */
  invite(channelId: string, userId: string): Promise<void>;
  accept(): void;
  go(serverId: string, channelId: string, activeOnly?: boolean): void;
  dismiss(): void;
  clearPending(): void;
};

/** Invitations into voice channels, and the channel that the workspace should open because of one. */
export const useVoiceInvites = create<VoiceInvitesState & VoiceInvitesActions>()((set, get) => ({
  incoming: null,
  pendingJoin: null,

  start: () =>
    hearHub({
      VoiceInviteReceived(incoming) {
        const isOwn = incoming.from.id === useAuth.getState().user?.id;
        if (!isOwn && !useSettings.getState().mutedChannels.includes(incoming.channelId)) set({ incoming });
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
