import { createListeners } from '../listeners.ts';
import { getSignedInUserId } from '../requests/session/signedInUser.ts';

/** What a user's windows of one browser tell each other. The server is told by the first one alone. */
type WindowMessages = {
  /** How many messages of a channel or a direct conversation count as unread there now, and whether that was asked for. */
  readonly channelRead: ChatRead;
  readonly directRead: ChatRead;
  /** The message whose reminder was opened or dismissed. */
  readonly reminderAnswered: number;
  /** The voice channel into which an invite was dismissed. */
  readonly inviteDismissed: string;
  /** Asks for what was written and not sent, and tells that there is some. */
  readonly unsent: 'asked' | 'held';
};
type ChatRead = { readonly chatId: string; readonly count: number; readonly isUnread: boolean };

const told = createListeners<[name: keyof WindowMessages, news: unknown]>();
let channel: BroadcastChannel | null = null;

/** Lets this window take part. Gives the function that ends it. Old browsers keep each to itself. */
export function joinOtherWindows(): () => void {
  if (!('BroadcastChannel' in globalThis)) return () => undefined;
  const joined = new BroadcastChannel(`quorvel:${getSignedInUserId()}`);
  joined.onmessage = ({ data: [name, news] }) => told.call(name, news);
  channel = joined;
  return () => {
    joined.close();
    if (channel === joined) channel = null;
  };
}

export const notifyOtherWindows = <Name extends keyof WindowMessages>(
  name: Name,
  news: WindowMessages[Name],
): void => channel?.postMessage([name, news]);

/** Gives the function that ends it. */
export const subscribeOtherWindows = <Name extends keyof WindowMessages>(
  name: Name,
  hear: (news: WindowMessages[Name]) => void,
): (() => void) => told.add((other, news) => other === name && hear(news as WindowMessages[Name]));
