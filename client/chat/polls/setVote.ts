import type { Poll, PollOption } from '#contract/chat/messages.ts';
import { retry } from '#core/async.ts';
import { holdPage } from '#core/hub/untilAnswered.ts';
import type { Conversation } from '#core/messages/conversation.ts';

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
  { state, open, polls }: Conversation,
  poll: Poll,
  { optionId, voterId, isWanted }: Vote,
): Promise<void> {
  await retry(LOOK_AGAIN_MS, async () => state().connected && (await open()));
  const now = state().messages.find(message => message.poll?.id === poll.id)?.poll ?? poll;
  const stands = now.options.some(({ id, voterIds }) => id === optionId && voterIds.includes(voterId));
  if (stands !== isWanted) await polls.vote(poll.id, optionId);
}
