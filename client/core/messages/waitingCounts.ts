import type { FriendRequest } from '#contract/people/friends.ts';
import { friendRequests } from '../people/friends.ts';
import { formatCount } from '../text/format.ts';
import { useSocial } from './social.ts';
import type { UnreadByChat } from './unread/unreadCounts.ts';

/** Counts everything that waits for the user in the home view: unread direct messages and friend requests. */

export const countUnreadDirect = ({ unread }: { readonly unread: UnreadByChat }): number =>
  Object.values(unread).reduce((total, count) => total + count, 0);

const incoming = ({ data = [] }: { readonly data?: readonly FriendRequest[] }): number =>
  data.filter(({ direction }) => direction === 'incoming').length;
export const incomingRequests = () => incoming(friendRequests.store.getState());
export const useIncomingRequests = () => friendRequests.store(incoming);

export const countWaitingAtHome = (): number => countUnreadDirect(useSocial.getState()) + incomingRequests();

export const useWaitingAtHome = (): number => useSocial(countUnreadDirect) + useIncomingRequests();

/** Adds the number of unread messages and requests to a button's name: `Open channels, 1 incoming friend request`. */
export function addWaitingCount(name: string, messages: number, requests: number): string {
  const parts = [
    name,
    messages > 0 && formatCount(messages, 'unread message'),
    requests > 0 && formatCount(requests, 'incoming friend request'),
  ];
  return parts.filter(Boolean).join(', ');
}
