import type { Conversation, Message } from '#core/messages/conversation.ts';
import { UNREACHABLE } from '#core/requests/failure.ts';
import { makeOnce } from '#core/requests/makeOnce.ts';
import { useAuth } from '#core/session/auth.ts';
import { newestBefore } from './arrivals.ts';

type Posting = {
  readonly conversation: Conversation;
  /** Whether a message is the one that was to be posted. */
  isIt(message: Message): boolean;
  send(): Promise<unknown>;
};

/** Posts what no draft keeps, such as a poll. `what` tells apart what one writing posts in the same place. */
export const postOnce = makeOnce(async (_what: string, { conversation, isIt, send }: Posting) => {
  const after = await newestBefore(conversation);
  return {
    known: [],
    async list() {
      const isKnown = conversation.state().connected && (await conversation.catchUp());
      if (!isKnown) throw new Error(UNREACHABLE);
      return conversation.state().messages;
    },
    isIt: (message: Message) =>
      message.id > after && message.authorId === useAuth.getState().user?.id && isIt(message),
    send,
  };
});
