import type { Poll, PollOption } from '#contract/chat/messages.ts';
import { wait } from '#core/async.ts';
import { holdPage } from '#core/hub/untilAnswered.ts';
import { chatsOfKind } from '#core/messages/chatIn.ts';
import type { Conversation, Message } from '#core/messages/conversation.ts';
import { isRefused } from '#core/requests/failure.ts';

const LOOK_AGAIN_MS = 1_000;

type Vote = {
  readonly optionId: PollOption['id'];
  readonly voterId: string;
  /** Whether the vote is to be given or taken back. */
  readonly isWanted: boolean;
};

/**
 * One command both votes and takes the vote back: so it is sent only if the vote is not yet as wanted. Whether an earlier
 * press has arrived is known only once the connection is back.
 */
export const setVote = (conversation: Conversation, poll: Poll, vote: Vote): Promise<void> =>
  holdPage(sendVote(conversation, poll, vote));

async function sendVote(
  conversation: Conversation,
  poll: Poll,
  { optionId, voterId, isWanted }: Vote,
): Promise<void> {
  const { options } = (await messageWith(conversation, poll))?.poll ?? poll;
  const stands = options.some(({ id, voterIds }) => id === optionId && voterIds.includes(voterId));
  if (stands !== isWanted) await conversation.polls.vote(poll.id, optionId);
}

/** As the server has it; null when it is gone. Fails when the whole conversation is. */
async function messageWith(
  { kind, id, state, isCurrent }: Conversation,
  { id: pollId }: Poll,
): Promise<Message | null> {
  const listed = () => state().messages.find(({ poll }) => poll?.id === pollId);
  const messageId = listed()?.id ?? 0;
  for (;;) {
    try {
      // After a long absence, the list may no longer reach back to it.
      if (state().connected)
        return (isCurrent() && listed()) || (await chatsOfKind(kind).find(id, messageId));
    } catch (failure) {
      if (isRefused(failure)) throw failure;
    }
    await wait(LOOK_AGAIN_MS);
  }
}
