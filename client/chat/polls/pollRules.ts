import type { Poll, PollOption, PollOptionEdit } from '#contract/chat/messages.ts';

/** Maximum number of options in the form. Members may add more if the poll allows it. */
export const MAX_POLL_OPTIONS = 10;
export const MAX_QUESTION_LENGTH = 300;
export const MAX_OPTION_LENGTH = 150;

/** How long a poll can run, in minutes. The first is the default. */
export const POLL_DURATIONS: readonly { readonly text: string; readonly minutes: number | null }[] = [
  { text: 'No limit', minutes: null },
  { text: '1 hour', minutes: 60 },
  { text: '6 hours', minutes: 360 },
  { text: '12 hours', minutes: 720 },
  { text: '1 day', minutes: 1_440 },
  { text: '3 days', minutes: 4_320 },
  { text: '1 week', minutes: 10_080 },
];

/** True if a poll has ended, even if the server has not announced it yet. */
export const isEnded = ({ closed, closesAt }: Pick<Poll, 'closed' | 'closesAt'>, now: number): boolean =>
  closed || (closesAt !== null && Date.parse(closesAt) <= now);

/** Returns the remaining time, such as `2d left`, rounded down. */
export function pollStatusText({ closesAt }: Poll, ended: boolean, now: number): string {
  if (ended) return 'Final results';
  if (closesAt === null) return 'Open';
  const left = Date.parse(closesAt) - now;
  if (left <= 0) return 'Final results';
  const minutes = Math.floor(left / 60_000);
  if (minutes < 60) return `${Math.max(1, minutes)}m left`;
  const hours = Math.floor(minutes / 60);
  return hours < 24 ? `${hours}h left` : `${Math.floor(hours / 24)}d left`;
}

/** Returns an option's share of the votes in percent. Each share is rounded separately. */
export const getVoteShare = ({ voterIds }: PollOption, { totalVotes }: Poll): number =>
  totalVotes === 0 ? 0 : Math.round((voterIds.length / totalVotes) * 100);

/** Returns the option with the most votes, several if they are tied, or none without votes. */
export function getWinners({ options }: Poll): readonly PollOption[] {
  const most = Math.max(1, ...options.map(({ voterIds }) => voterIds.length));
  return options.filter(({ voterIds }) => voterIds.length === most);
}

/** An option in a form. `id` is null for a new one. */
export type OptionField = PollOptionEdit & { readonly key: string };

/** Returns the options that have text, without spaces around it. */
export const getWrittenOptions = (fields: readonly OptionField[]): readonly PollOptionEdit[] =>
  fields.map(({ id, text }) => ({ id, text: text.trim() })).filter(({ text }) => text !== '');

/**
 * Returns the options of an edited poll. The server deletes every option that is missing here, with its votes. So this
 * includes those that members have added since the form was `opened`.
 */
export function getEditedOptions(
  fields: readonly OptionField[],
  opened: Poll,
  current: Poll,
): readonly PollOptionEdit[] {
  const shownIds = new Set(opened.options.map(({ id }) => id));
  const addedSince = current.options.filter(({ id }) => !shownIds.has(id));
  return [...getWrittenOptions(fields), ...addedSince.map(({ id, text }) => ({ id, text }))];
}
