import { create } from 'zustand';
import type { ChannelUsers } from '#contract/people/presence.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { useLoungePresence } from './loungePresence.ts';

type UsersByChannel = Readonly<Record<string, readonly string[]>>;

type VoicePresence = {
  /** The users in each voice channel, by channel id. */
  readonly users: UsersByChannel;
  /** The users who share their screen in each voice channel, by channel id. */
  readonly sharers: UsersByChannel;
  start(): () => void;
};

const byChannel = (channels: readonly ChannelUsers[]): UsersByChannel =>
  Object.fromEntries(channels.map(({ channelId, userIds }) => [channelId, userIds]));

/** True if the person is in the channel, on any device. */
export const isInVoice = (
  { users }: Pick<VoicePresence, 'users'>,
  { channelId, userId }: { readonly channelId: string; readonly userId: string },
): boolean => users[channelId]?.includes(userId) ?? false;

/** Who is in which voice channel, even if the user isn't in one. Also updates who is in the 3D rooms. */
export const useVoicePresence = create<VoicePresence>()((set, get) => ({
  users: {},
  sharers: {},
  start: () =>
    subscribeHubEvents({
      VoicePresenceState: channels => set({ users: byChannel(channels) }),
      VoicePresenceChanged: ({ channelId, userIds }) =>
        set({ users: { ...get().users, [channelId]: userIds } }),
      ScreenShareState: channels => set({ sharers: byChannel(channels) }),
      ScreenShareChanged: ({ channelId, userIds }) =>
        set({ sharers: { ...get().sharers, [channelId]: userIds } }),
      LoungePresenceState: useLoungePresence.getState().setAllPresence,
      LoungePresenceChanged: ({ channelId, userIds }) =>
        useLoungePresence.getState().setPresence(channelId, new Set(userIds)),
    }),
}));
