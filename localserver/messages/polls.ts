/*
 * Creates polls and works out the result of votes and edits. Polls are treated as values: each
 * change returns a new poll and leaves the given one as it was, so the caller has to store the
 * result. Every new poll passes through `withOptions`, which keeps the vote total in step with the
 * options. Voting and editing don't look at `isOver` or at who is asking, so callers decide that
 * first.
 */
import { randomUUID } from 'node:crypto';
import type { Poll, PollOption, PollOptionEdit } from '#contract/chat/messages.ts';
import type { Opaque } from '#contract/opaque.ts';
import { Refusal } from '../checks.ts';

const MAX_OPTIONS = 10;

type NewPoll = {
  readonly creatorId: string;
  readonly question: string;
  readonly options: readonly string[];
  readonly allowAdd: boolean;
  readonly minutes: number | null;
};

function withOptions(poll: Omit<Poll, 'options' | 'totalVotes'>, options: readonly PollOption[]): Poll {
  const totalVotes = options.reduce((sum, { voterIds }) => sum + voterIds.length, 0);
  return { ...poll, options, totalVotes };
}

/**
 * Votes belong to the id, not the text, so two options with equal text stay separate.
 */
const newOption = (text: string): PollOption => ({ id: randomUUID(), text: text.trim(), voterIds: [] });

/**
 * Expects options without blank ones: "Yes" and a blank leave one option, which is refused.
 */
function checkPoll(question: string, options: readonly PollOption[]) {
  if (!question.trim()) throw new Refusal(400, 'Add a question.');
  if (options.length < 2) throw new Refusal(400, 'Add at least two options.');
}

export function createPoll({ creatorId, question, options, allowAdd, minutes }: NewPoll): Poll {
  // Blank options are dropped before the limit applies, so they take no place. Twelve options with
  // three blank ones keep nine; twelve filled ones keep the first ten.
  const kept = options
    .filter(text => text.trim())
    .slice(0, MAX_OPTIONS)
    .map(newOption);
  checkPoll(question, kept);
  // 90 minutes become 5,400,000 milliseconds. Without minutes the poll has no closing time.
  const closesAt = minutes ? new Date(Date.now() + minutes * 60_000).toISOString() : null;
  return withOptions(
    { id: randomUUID(), question: question.trim(), allowAdd, creatorId, closesAt, closed: false },
    kept,
  );
}

export const isOver = ({ closed, closesAt }: Poll): boolean =>
  closed || (closesAt !== null && Date.parse(closesAt) <= Date.now());

/** Everyone has one vote. Voting for the same option again removes it. */
export function vote(poll: Poll, userId: string, optionId: Opaque): Poll {
  // The poll's author may just have removed this option. The person's earlier vote stays where it is.
  if (poll.options.every(({ id }) => id !== optionId)) throw new Refusal(404, 'That option was removed.');
  return withOptions(
    poll,
    poll.options.map(option => {
      // Takes the person out of every option, then adds them to the chosen one only if they
      // weren't in it. With A [u1, u2] and B [u3], a vote by u1 for B gives A [u2] and B [u3, u1].
      // A vote by u1 for A gives A [u2].
      const others = option.voterIds.filter(id => id !== userId);
      const isNew = option.id === optionId && others.length === option.voterIds.length;
      return { ...option, voterIds: isNew ? [...others, userId] : others };
    }),
  );
}

export function addOption(poll: Poll, text: string): Poll {
  if (!text.trim()) throw new Refusal(400, 'Write something first.');
  return withOptions(poll, [...poll.options, newOption(text)]);
}

/** Options that are missing from the new list are removed, together with their votes. */
export function editPoll(
  poll: Poll,
  question: string,
  allowAdd: boolean,
  options: readonly PollOptionEdit[],
): Poll {
  const kept = options
    .filter(({ text }) => text.trim())
    .map(({ id, text }) => {
      // A known id keeps its votes under the new text. An unknown id becomes a new option with its
      // own id and no votes.
      const existing = poll.options.find(option => option.id === id);
      return existing ? { ...existing, text: text.trim() } : newOption(text);
    });
  checkPoll(question, kept);
  return withOptions({ ...poll, question: question.trim(), allowAdd }, kept);
}
