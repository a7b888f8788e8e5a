/*
 * Leaves out messages whose author may not notify the user, and settled calls.
 */
import { isSettledCall } from '#rules/isSettledCall.ts';
import { canNotifyUser } from '../../people/blocks.ts';
import type { Message } from '../conversation.ts';

export const countsAsUnread = (message: Message): boolean =>
  canNotifyUser(message.authorId) && !isSettledCall(message);
