import type { SocialData } from './socialState.ts';

/** What waits in the home view. */

export const unreadDirect = ({ unread }: Pick<SocialData, 'unread'>): number =>
  Object.values(unread).reduce((total, count) => total + count, 0);

export const incomingRequests = ({ pending }: Pick<SocialData, 'pending'>): number =>
  pending.filter(({ direction }) => direction === 'incoming').length;

export const waitingAtHome = (social: Pick<SocialData, 'unread' | 'pending'>): number =>
  unreadDirect(social) + incomingRequests(social);

/** A button's name with what waits behind it: `Open channels, 1 incoming friend request`. */
export function withWaiting(name: string, messages: number, requests: number): string {
  const counted = (count: number, noun: string) => count > 0 && `${count} ${noun}${count === 1 ? '' : 's'}`;
  const parts = [name, counted(messages, 'unread message'), counted(requests, 'incoming friend request')];
  return parts.filter(Boolean).join(', ');
}
