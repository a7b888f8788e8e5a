import { create } from 'zustand';
import type { VoiceInvite } from '#contract/voice/calls.ts';
import { debounce } from '#core/async.ts';
import { command } from '#core/hub/commands.ts';
import { hearHub } from '#core/hub/hearHub.ts';
import { together } from '#core/listeners.ts';
import { isInVoice, useVoicePresence } from '#core/people/voicePresence.ts';
import { hearOtherWindows, tellOtherWindows } from '#core/platform/otherWindows.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';
import { isListedIn } from './voice.ts';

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

/** The sender of the invite sits there themselves. One can invite from outside, too. */
const isInviterThere = ({ channelId, from }: VoiceInvite, presence = useVoicePresence.getState()) =>
  isInVoice(presence, { channelId, userId: from.id });

/** Somebody whose connection was lost is listed as gone, and mostly back within this time. */
const COMES_BACK_MS = 3_000;

/** Invitations into voice channels, and the channel that the workspace should open because of one. */
export const useVoiceInvites = create<VoiceInvitesState & VoiceInvitesActions>()((set, get) => ({
  incoming: null,
  pendingJoin: null,

  start() {
    const endUnlessBack = debounce((invite: VoiceInvite) => {
      if (get().incoming === invite && !isInviterThere(invite)) set({ incoming: null });
    }, COMES_BACK_MS);
    return together([
      endUnlessBack.cancel,
      hearHub({
        VoiceInviteReceived(incoming) {
          const { channelId, from } = incoming;
          const isOwn = from.id === useAuth.getState().user?.id;
          if (isOwn || useSettings.getState().mutedChannels.includes(channelId)) return;
          if (!isListedIn(channelId)) set({ incoming });
        },
      }),
      useVoicePresence.subscribe((now, before) => {
        const { incoming } = get();
        if (!incoming) return;
        if (isListedIn(incoming.channelId)) set({ incoming: null });
        else if (isInviterThere(incoming, before) && !isInviterThere(incoming, now)) endUnlessBack(incoming);
      }),
      hearOtherWindows('inviteDismissed', channelId => {
        if (get().incoming?.channelId === channelId) set({ incoming: null });
      }),
    ]);
  },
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
