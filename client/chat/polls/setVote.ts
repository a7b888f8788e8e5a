import type { Poll, PollOption } from '#contract/chat/messages.ts';
import { retry } from '#core/async.ts';
import { holdPage } from '#core/hub/untilAnswered.ts';
import type { Conversation } from '#core/messages/conversation.ts';

const LOOK_AGAIN_MS = 1_000;

type Vote = {
  readonly optionId: PollOption['id'];
  readonly voterId: string;
  /** Whether it shall stand afterwards. */
  readonly isWanted: boolean;
};

/**
 * One command both votes and takes the vote back: it is sent only where the vote is not yet as wanted. Until the connection
 * is back, nobody knows what has become of an earlier press.
 */
export const setVote = (conversation: Conversation, poll: Poll, vote: Vote): Promise<void> =>
  holdPage(sendVote(conversation, poll, vote));

async function sendVote(
  { state, open, polls }: Conversation,
  poll: Poll,
  { optionId, voterId, isWanted }: Vote,
): Promise<void> {
  await retry(LOOK_AGAIN_MS, async () => state().connected && (await open()));
  const now = state().messages.find(message => message.poll?.id === poll.id)?.poll ?? poll;
  const stands = now.options.some(({ id, voterIds }) => id === optionId && voterIds.includes(voterId));
  if (stands !== isWanted) await polls.vote(poll.id, optionId);
}
