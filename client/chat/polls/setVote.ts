import type { Poll, PollOption } from '#contract/chat/messages.ts';
import { createQueue } from '#core/async.ts';
import { startHub } from '#core/hub/chatHub.ts';
import { getChats } from '#core/messages/baseConversation.ts';
import type { Conversation, Message } from '#core/messages/conversation.ts';
import { Failure, UNREACHABLE_TEXT } from '#core/requests/failure.ts';

type Vote = {
  readonly optionId: PollOption['id'];
  readonly voterId: string;
  /** True to add the vote, false to remove it. */
  readonly isWanted: boolean;
};

/**
 * Adds or removes a vote. The server only has a command that toggles a vote, so this sends it only if the vote differs from
 * the user's choice. Whether an earlier press has arrived is known only after a reconnect.
 */
export function setVote(conversation: Conversation, poll: Poll, vote: Vote): Promise<void> {
  const enqueue = queues.get(poll.id) ?? createQueue();
  queues.set(poll.id, enqueue);
  return enqueue(() => sendVote(conversation, poll, vote));
}

/** Queues by poll. Several votes may wait for the connection, and the last one must win. */
const queues = new Map<Poll['id'], ReturnType<typeof createQueue>>();

async function sendVote(
  conversation: Conversation,
  poll: Poll,
  { optionId, voterId, isWanted }: Vote,
): Promise<void> {
  const { options } = (await loadMessage(conversation, poll))?.poll ?? poll;
  const isCounted = options.some(({ id, voterIds }) => id === optionId && voterIds.includes(voterId));
  if (isCounted !== isWanted) await conversation.polls.vote(poll.id, optionId);
}

/** Loads the message with a poll. */
async function loadMessage(conversation: Conversation, { id }: Poll): Promise<Message | null> {
  const find = createPollFinder(conversation, id);
  await startHub();
  return find();
}

/**
 * Returns a function that finds the message with a poll, which must be in the list now. It resolves to the latest version
 * from the server, or null if the message was deleted. It rejects while offline, and if the whole conversation was deleted.
 */
function createPollFinder({ kind, id, state, isCurrent }: Conversation, pollId: Poll['id']) {
  const listed = () => state().messages.find(({ poll }) => poll?.id === pollId);
  const messageId = listed()?.id ?? 0;
  return async (): Promise<Message | null> => {
    if (!state().connected) throw new Failure('unsent', UNREACHABLE_TEXT);
    // After a long time offline, the message may no longer be in the list.
    return (isCurrent() && listed()) || getChats(kind).find(id, messageId);
  };
}
