import { create } from 'zustand';
import type { ChannelUsers } from '#contract/people/presence.ts';

type LoungePresence = {
  /** The users in each voice channel's 3D room, by channel id. Empty rooms have no entry. */
  readonly byChannel: Readonly<Record<string, ReadonlySet<string>>>;
  setPresence(channelId: string, userIds: ReadonlySet<string>): void;
  clearPresence(channelId: string): void;
  setAllPresence(rooms: readonly ChannelUsers[]): void;
};

/** Who is in which 3D room. Updated by the chat hub, and by the room that is open on this device. */
export const useLoungePresence = create<LoungePresence>()((set, get) => ({
  byChannel: {},
  setPresence(channelId, userIds) {
    const { [channelId]: _, ...others } = get().byChannel;
    set({ byChannel: userIds.size > 0 ? { ...others, [channelId]: userIds } : others });
  },
  clearPresence: channelId => get().setPresence(channelId, new Set()),
  setAllPresence(rooms) {
    const occupied = rooms.filter(room => room.userIds.length > 0);
    set({ byChannel: Object.fromEntries(occupied.map(room => [room.channelId, new Set(room.userIds)])) });
  },
}));
