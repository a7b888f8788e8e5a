import { createListeners } from '../listeners.ts';
import { getSignedInUserId } from '../requests/session/signedInUser.ts';

/**
 * Messages between the windows that a user has open in one browser. Only the window where something
 * happened notifies the server.
 */
type WindowMessages = {
  /** The number of unread messages in a chat, and whether the user has marked it as unread. */
  readonly channelRead: ChatRead;
  readonly directRead: ChatRead;
  /** The message whose reminder was opened or dismissed. */
  readonly reminderAnswered: number;
  /** The voice channel whose invite was dismissed. */
  readonly inviteDismissed: string;
  /** 'asked' asks the other windows if they have unsent text. 'held' is the answer of a window that does. */
  readonly unsent: 'asked' | 'held';
};
type ChatRead = { readonly chatId: string; readonly count: number; readonly isUnread: boolean };

const messages = createListeners<[name: keyof WindowMessages, data: unknown]>();
let channel: BroadcastChannel | null = null;

/** Connects this window to the others. Returns a function that disconnects it. Does nothing in old browsers. */
export function joinOtherWindows(): () => void {
  if (!('BroadcastChannel' in globalThis)) return () => undefined;
  const joined = new BroadcastChannel(`quorvel:${getSignedInUserId()}`);
  joined.onmessage = ({ data: [name, data] }) => messages.emit(name, data);
  channel = joined;
  return () => {
    joined.close();
    if (channel === joined) channel = null;
  };
}

export const notifyOtherWindows = <Name extends keyof WindowMessages>(
  name: Name,
  data: WindowMessages[Name],
): void => channel?.postMessage([name, data]);

export const subscribeOtherWindows = <Name extends keyof WindowMessages>(
  name: Name,
  callback: (data: WindowMessages[Name]) => void,
): (() => void) => messages.add((other, data) => other === name && callback(data as WindowMessages[Name]));
