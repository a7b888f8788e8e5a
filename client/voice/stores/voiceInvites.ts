import { create } from 'zustand';
import type { VoiceInvite } from '#contract/voice/calls.ts';
import { debounce } from '#core/async.ts';
import { command } from '#core/hub/commands.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { combineStops } from '#core/listeners.ts';
import { isInVoice, useVoicePresence } from '#core/people/voicePresence.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';
import { isListedIn } from './voice.ts';

/** A voice channel for the workspace to open. */
export type PendingJoin = {
  readonly serverId: string;
  readonly channelId: string;
  /** Opens the channel only if the user is still in it. */
  readonly activeOnly?: boolean;
};

export type VoiceInvitesState = {
  /** The last invite received. */
  readonly incoming: VoiceInvite | null;
  readonly pendingJoin: PendingJoin | null;
};

export type VoiceInvitesActions = {
  start(): () => void;
  /** Rejects if the invite could not be sent. */
  invite(channelId: string, userId: string): Promise<void>;
  accept(): void;
  go(serverId: string, channelId: string, activeOnly?: boolean): void;
  dismiss(): void;
  clearPending(): void;
};

/** True if the sender is in the channel. People can also invite from outside it. */
const isInviterThere = ({ channelId, from }: VoiceInvite, presence = useVoicePresence.getState()) =>
  isInVoice(presence, { channelId, userId: from.id });

/**
 * How long an invite stays after its sender disappears from the channel. Most people who lose their
 * connection are back by then.
 */
const MAX_RETURN_MS = 3_000;

/** Invites to voice channels, and the channel that the workspace should open because of one. */
export const useVoiceInvites = create<VoiceInvitesState & VoiceInvitesActions>()((set, get) => ({
  incoming: null,
  pendingJoin: null,

  start() {
    const endUnlessBack = debounce((invite: VoiceInvite) => {
      if (get().incoming === invite && !isInviterThere(invite)) set({ incoming: null });
    }, MAX_RETURN_MS);
    return combineStops([
      endUnlessBack.cancel,
      subscribeHubEvents({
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
  dismiss: () => set({ incoming: null }),
  clearPending: () => set({ pendingJoin: null }),
}));
