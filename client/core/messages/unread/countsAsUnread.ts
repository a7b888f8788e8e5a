import { isSettledCall } from '#rules/isSettledCall.ts';
import { canNotifyUser } from '../../people/blocks.ts';
import type { Message } from '../conversation.ts';

/** True if a message counts as unread until its conversation is opened. */
export const countsAsUnread = (message: Message): boolean =>
  canNotifyUser(message.authorId) && !isSettledCall(message);
