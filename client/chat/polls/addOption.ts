import type { Poll } from '#contract/chat/messages.ts';
import { ensureConnected } from '#core/hub/chatHub.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { makeOnce } from '#core/requests/makeOnce.ts';
import { createPollFinder } from './setVote.ts';

/** Adds an option to a poll. A retry after a lost response does not add it twice. */
export const addOption = makeOnce((conversation: Conversation, pollId: Poll['id'], text: string) => {
  const find = createPollFinder(conversation, pollId);
  return {
    known: conversation.state().messages.find(({ poll }) => poll?.id === pollId)?.poll?.options ?? [],
    async list() {
      await ensureConnected();
      return (await find())?.poll?.options ?? [];
    },
    isCreatedItem: option => option.text === text,
    send: () => conversation.polls.addOption(pollId, text),
  };
});
