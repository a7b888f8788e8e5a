import { create } from 'zustand';
import type { ChannelUsers } from '#contract/people/presence.ts';
import { once } from '../async.ts';
import { getHub } from '../hub/chatHub.ts';

type UsersByChannel = Readonly<Record<string, readonly string[]>>;

type VoicePresence = {
  /** Voice channel id → the users in it. */
  readonly users: UsersByChannel;
  /** Voice channel id → those who share their screen there. */
  readonly sharers: UsersByChannel;
};

/** Who is in which voice channel, whether or not the user is in one. */
export const useVoicePresence = create<VoicePresence>()(() => ({ users: {}, sharers: {} }));

const byChannel = (channels: readonly ChannelUsers[]): UsersByChannel =>
  Object.fromEntries(channels.map(({ channelId, userIds }) => [channelId, userIds]));

export const hearVoicePresence = once(() => {
  const hub = getHub();
  const { getState, setState } = useVoicePresence;
  hub.on('VoicePresenceState', channels => setState({ users: byChannel(channels) }));
  hub.on('VoicePresenceChanged', ({ channelId, userIds }) =>
    setState({ users: { ...getState().users, [channelId]: userIds } }),
  );
  hub.on('ScreenShareState', channels => setState({ sharers: byChannel(channels) }));
  hub.on('ScreenShareChanged', ({ channelId, userIds }) =>
    setState({ sharers: { ...getState().sharers, [channelId]: userIds } }),
  );
});
