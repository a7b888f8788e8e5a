/*
 * Reloads the social state when the server reports changed friends, and shows a notification
 * naming the sender when a friend request arrives.
 */
import type { ChatHub } from '../../hub/chatHub.ts';
import { notify } from '../../notices/notify.ts';
import type { SocialParts } from '../socialState.ts';

export function hearFriends(hub: ChatHub, { get }: SocialParts): void {
  hub.on('FriendsChanged', () => get().load());
  hub.on('FriendRequestReceived', ({ displayName }) =>
    notify({
      title: 'Friend request',
      body: `${displayName} sent you a friend request.`,
      kind: 'notify',
      target: { type: 'friend-request' },
    }),
  );
}
