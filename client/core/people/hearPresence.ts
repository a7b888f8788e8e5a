import type { ChatHub } from '../hub/chatHub.ts';
import type { ChatParts, PresenceLists } from '../messages/chatState.ts';
import { keepEqual } from '../sameRecords.ts';
import { pingAboutGames } from './friendGamePing.ts';

/**
 * Who is here, and what they are doing. All of it is sent again after every wake-up, mostly unchanged: then nothing may
 * render for it.
 */
export function hearPresence(hub: ChatHub, { get, set }: ChatParts): void {
  const replace = (list: keyof PresenceLists) => (userIds: readonly string[]) =>
    set({ [list]: keepEqual(get()[list], userIds) });
  hub.on('PresenceChanged', replace('online'));
  hub.on('AwayChanged', replace('away'));
  hub.on('DndChanged', replace('dnd'));
  hub.on('PhoneChanged', replace('phone'));
  hub.on('DenPresenceState', replace('denUsers'));
  hub.on('DenPresenceChanged', ({ userId, inMyRoom }) => {
    const others = get().denUsers.filter(id => id !== userId);
    set({ denUsers: inMyRoom ? [...others, userId] : others });
  });

  hub.on('ActivityChanged', sent => {
    const before = get().activities;
    const activities = keepEqual(before, sent ?? {});
    set({ activities });
    pingAboutGames(before, activities);
  });
  hub.on('SpotifyActivityChanged', tracks =>
    set({ spotifyActivities: keepEqual(get().spotifyActivities, tracks ?? {}) }),
  );
}
