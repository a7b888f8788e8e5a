import { isUnsent, UNREACHABLE } from '#core/errorText.ts';
import type { Conversation, Message } from '#core/messages/conversation.ts';
import { wasAnswered } from '#core/requests/apiError.ts';
import { useAuth } from '#core/session/auth.ts';
import { newestBefore } from './arrivals.ts';

type Posting = {
  readonly conversation: Conversation;
  /** Whether a message is the one that was to be posted. */
  isIt(message: Message): boolean;
  send(): Promise<unknown>;
};

/**
 * Posts what no draft keeps, such as a poll. An answer that got lost proves nothing, so whoever tries again looks first
 * whether the message stands there. Make one for each form, since the next one may want to say the same again.
 */
export function postOnce() {
  /** Tries without an answer, by the name of what is posted: the newest message before them. */
  const unanswered = new Map<string, number>();
  return {
    /** It may have been posted, as it was then. */
    isInDoubt: (name: string): boolean => unanswered.has(name),

    async post(name: string, { conversation, isIt, send }: Posting): Promise<void> {
      const after = unanswered.get(name) ?? (await newestBefore(conversation));
      if (unanswered.has(name)) {
        const isKnown = conversation.state().connected && (await conversation.catchUp());
        if (!isKnown) throw new Error(UNREACHABLE);
        const userId = useAuth.getState().user?.id;
        unanswered.delete(name);
        const said = conversation.state().messages;
        if (said.some(message => message.id > after && message.authorId === userId && isIt(message))) return;
      }
      try {
        await send();
      } catch (failure) {
        if (!wasAnswered(failure) && !isUnsent(failure)) unanswered.set(name, after);
        throw failure;
      }
    },
  };
}
