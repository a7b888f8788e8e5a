import type { Poll, PollOption } from '#contract/chat/messages.ts';
import { inTurn } from '#core/async.ts';
import { holdPage, untilKnown } from '#core/hub/untilAnswered.ts';
import { chatsOfKind } from '#core/messages/chatIn.ts';
import type { Conversation, Message } from '#core/messages/conversation.ts';
import { Failure, UNREACHABLE } from '#core/requests/failure.ts';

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
export function setVote(conversation: Conversation, poll: Poll, vote: Vote): Promise<void> {
  const turn = turns.get(poll.id) ?? inTurn();
  turns.set(poll.id, turn);
  return holdPage(turn(() => sendVote(conversation, poll, vote)));
}

/** By poll. Several votes may wait for the connection, and the last one has to win. */
const turns = new Map<Poll['id'], ReturnType<typeof inTurn>>();

async function sendVote(
  conversation: Conversation,
  poll: Poll,
  { optionId, voterId, isWanted }: Vote,
): Promise<void> {
  const { options } = (await messageWith(conversation, poll))?.poll ?? poll;
  const stands = options.some(({ id, voterIds }) => id === optionId && voterIds.includes(voterId));
  if (stands !== isWanted) await conversation.polls.vote(poll.id, optionId);
}

/** Waits for the connection. */
const messageWith = (conversation: Conversation, { id }: Poll) => untilKnown(pollFinder(conversation, id));

/**
 * Finds the message with a poll that is listed now, as the server has it then; null when it is gone. Fails when the whole
 * conversation is, and while the connection is away.
 */
export function pollFinder({ kind, id, state, isCurrent }: Conversation, pollId: Poll['id']) {
  const listed = () => state().messages.find(({ poll }) => poll?.id === pollId);
  const messageId = listed()?.id ?? 0;
  return async (): Promise<Message | null> => {
    if (!state().connected) throw new Failure('unsent', UNREACHABLE);
    // After a long absence, the list may no longer reach back to it.
    return (isCurrent() && listed()) || chatsOfKind(kind).find(id, messageId);
  };
}
