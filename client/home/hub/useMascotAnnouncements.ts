import { useEffect } from 'react';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { combineStops } from '#core/listeners.ts';
import { conversationsNow } from '#core/messages/conversations.ts';
import { friendsNow } from '#core/people/friends.ts';
import { usePresence } from '#core/people/presence.ts';
import { useSettings } from '#core/settings/settings.ts';
import { mascotReact } from '../mascot.ts';

/** Makes the mascot announce new messages, and friends who come online. */
export function useMascotAnnouncements(): void {
  useEffect(
    () =>
      combineStops([
        subscribeHubEvents({
          // Uses the event instead of changes in the unread counts, because the messages aren't new
          // when the counts first load.
          DirectMessageReceived({ authorId, conversationId }) {
            const people = [...friendsNow(), ...conversationsNow().map(({ user }) => user)];
            const from = people.find(({ id }) => id === authorId);
            if (!from || useSettings.getState().mutedChannels.includes(conversationId)) return;
            mascotReact('wave', `💬 ${from.displayName} sent you a message`);
          },
        }),
        usePresence.subscribe(({ online }, { online: before }) => {
          if (online === before || before.size === 0) return;
          const newcomer = friendsNow().find(({ id }) => online.has(id) && !before.has(id));
          if (newcomer) mascotReact('wave', `👋 ${newcomer.displayName} is online`);
        }),
      ]),
    [],
  );
}
