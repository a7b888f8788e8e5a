import { create } from 'zustand';
import type { VoiceInvite } from '#contract/voice/calls.ts';
import { command } from '#core/hub/commands.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { together } from '#core/listeners.ts';
import { useVoicePresence } from '#core/people/voicePresence.ts';
import { hearOtherWindows, tellOtherWindows } from '#core/platform/otherWindows.ts';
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

type VoiceUsers = ReturnType<typeof useVoicePresence.getState>['users'];

/** The user is in that channel, on whatever device, or whoever was there and invited them has left. */
function isAnswered({ channelId, from }: VoiceInvite, now: VoiceUsers, before: VoiceUsers = {}): boolean {
  const isIn = (userId: string, users: VoiceUsers) => users[channelId]?.includes(userId) ?? false;
  return isIn(useAuth.getState().user?.id ?? '', now) || (isIn(from.id, before) && !isIn(from.id, now));
}

/** Invitations into voice channels, and the channel that the workspace should open because of one. */
export const useVoiceInvites = create<VoiceInvitesState & VoiceInvitesActions>()((set, get) => ({
  incoming: null,
  pendingJoin: null,

  start: () =>
    together([
      hearHub({
        VoiceInviteReceived(incoming) {
          const { channelId, from } = incoming;
          const isOwn = from.id === useAuth.getState().user?.id;
          if (isOwn || useSettings.getState().mutedChannels.includes(channelId)) return;
          if (!isAnswered(incoming, useVoicePresence.getState().users)) set({ incoming });
        },
      }),
      useVoicePresence.subscribe(({ users }, before) => {
        const { incoming } = get();
        if (incoming && isAnswered(incoming, users, before.users)) set({ incoming: null });
      }),
      hearOtherWindows('inviteDismissed', channelId => {
        if (get().incoming?.channelId === channelId) set({ incoming: null });
      }),
    ]),
  invite: command('InviteToVoice'),
  accept() {
    const { incoming, go, dismiss } = get();
    if (!incoming) return;
    dismiss();
    go(incoming.serverId, incoming.channelId);
  },
  go: (serverId, channelId, activeOnly) =>
    set({ pendingJoin: { serverId, channelId, ...(activeOnly && { activeOnly }) } }),
  dismiss() {
    const { incoming } = get();
    if (incoming) tellOtherWindows('inviteDismissed', incoming.channelId);
    set({ incoming: null });
  },
  clearPending: () => set({ pendingJoin: null }),
}));
