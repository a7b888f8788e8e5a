import { useEffect } from 'react';
import { hearHub } from '#core/hub/hearHub.ts';
import { together } from '#core/listeners.ts';
import { useSocial } from '#core/messages/social.ts';
import { usePresence } from '#core/people/presence.ts';
import { mascotReact } from '../mascot.ts';

/** Tells of a new message, and of a friend who has come. */
export function useNewsForMascot(): void {
  useEffect(
    () =>
      together([
        hearHub({
          // Not by the counts: the first ones to come are no news, nor are those read on another device.
          DirectMessageReceived({ authorId, conversationId }) {
            const { conversations, unread } = useSocial.getState();
            const from = conversations.find(({ id }) => id === conversationId)?.user;
            if (from?.id !== authorId || !unread[conversationId]) return;
            mascotReact('wave', `💬 ${from.displayName} sent you a message`);
          },
        }),
        usePresence.subscribe(({ online }, { online: before }) => {
          if (online === before || before.length === 0) return;
          const newcomer = useSocial
            .getState()
            .friends.find(({ id }) => online.includes(id) && !before.includes(id));
          if (newcomer) mascotReact('wave', `👋 ${newcomer.displayName} is online`);
        }),
      ]),
    [],
  );
}
