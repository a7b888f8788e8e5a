import type { Conversation, Message } from '#core/messages/conversation.ts';
import { makeOnce } from '#core/requests/makeOnce.ts';
import { loadNewestId, loadOwnMessages } from './arrivals.ts';

type Posting = {
  readonly conversation: Conversation;
  /** True if a posted message is the one that was sent. */
  isCreatedItem(message: Message): boolean;
  send(): Promise<unknown>;
};

/**
 * Posts something that is not in a draft, such as a poll, and only once: if the response was lost, the next try checks
 * first whether it was posted. `what` distinguishes several posts from one form.
 */
export const postOnce = makeOnce(async (_what: string, { conversation, isCreatedItem, send }: Posting) => ({
  known: [{ id: await loadNewestId(conversation) }],
  list: ([newest]) => loadOwnMessages(conversation, ({ id }) => id <= Number(newest)),
  isCreatedItem,
  send,
}));
