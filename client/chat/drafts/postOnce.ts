import type { Conversation, Message } from '#core/messages/conversation.ts';
import { makeOnce } from '#core/requests/makeOnce.ts';
import { loadNewestId, loadOwnMessages } from './arrivals.ts';

type Posting = {
  readonly conversation: Conversation;
  /** Whether a message is the one that was to be posted. */
  isIt(message: Message): boolean;
  send(): Promise<unknown>;
};

/**
 * Posts something that is not in a draft, such as a poll, and only once. `what` tells several such posts of one writing
 * apart.
 */
export const postOnce = makeOnce(async (_what: string, { conversation, isIt, send }: Posting) => ({
  known: [{ id: await loadNewestId(conversation) }],
  list: ([newest]) => loadOwnMessages(conversation, ({ id }) => id <= Number(newest)),
  isIt,
  send,
}));
