/*
 * Writes what the hub reports about users into the shared chat state. The handlers overwrite a
 * whole field, except that a den change edits one id in the list.
 */
import type { ChatHub } from '../../hub/chatHub.ts';
import type { ChatParts } from '../chatState.ts';
import { pingAboutGames } from '../friendGamePing.ts';

/** Who is here, and what they are doing. */
export function hearPresence(hub: ChatHub, { get, set }: ChatParts): void {
  hub.on('PresenceChanged', online => set({ online }));
  hub.on('AwayChanged', away => set({ away }));
  hub.on('DndChanged', dnd => set({ dnd }));
  hub.on('PhoneChanged', phone => set({ phone }));
  hub.on('DenPresenceState', denUsers => set({ denUsers }));
  hub.on('DenPresenceChanged', ({ userId, inMyRoom }) => {
    // Taking the id out first keeps a repeated report from listing it twice.
    const others = get().denUsers.filter(id => id !== userId);
    set({ denUsers: inMyRoom ? [...others, userId] : others });
  });
  hub.on('ActivityChanged', activities => {
    // Read before `set`, or the ping would compare the new activities with themselves.
    const before = get().activities;
    set({ activities: activities ?? {} });
    pingAboutGames(before, activities ?? {});
  });
  hub.on('SpotifyActivityChanged', tracks => set({ spotifyActivities: tracks ?? {} }));
}
