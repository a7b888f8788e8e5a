import type { Poll, PollOption, PollOptionEdit } from '#contract/chat/messages.ts';

/** So many options can be written. Members may add more to a poll that lets them. */
export const MAX_POLL_OPTIONS = 10;
export const LONGEST_QUESTION = 300;
export const LONGEST_OPTION = 150;

/** How long a poll can run, in minutes. The first is the usual choice. */
export const POLL_DURATIONS: readonly { readonly text: string; readonly minutes: number | null }[] = [
  { text: 'No limit', minutes: null },
  { text: '1 hour', minutes: 60 },
  { text: '6 hours', minutes: 360 },
  { text: '12 hours', minutes: 720 },
  { text: '1 day', minutes: 1_440 },
  { text: '3 days', minutes: 4_320 },
  { text: '1 week', minutes: 10_080 },
];

/** Whether a poll has ended, also before the server has said so. */
export const isEnded = ({ closed, closesAt }: Pick<Poll, 'closed' | 'closesAt'>, now: number): boolean =>
  closed || (closesAt !== null && Date.parse(closesAt) <= now);

/** `2d left`, rounded down. */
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

/** An option's share of the voters in percent, rounded by itself. */
export const shareOf = ({ voterIds }: PollOption, { totalVotes }: Poll): number =>
  totalVotes === 0 ? 0 : Math.round((voterIds.length / totalVotes) * 100);

/** The option with the most votes, or several that share them. */
export function winnersOf({ options }: Poll): readonly PollOption[] {
  const most = Math.max(1, ...options.map(({ voterIds }) => voterIds.length));
  return options.filter(({ voterIds }) => voterIds.length === most);
}

/** An option as it stands in a form; `id` is null for a new one. */
export type OptionField = PollOptionEdit & { readonly key: string };

/** The options that are written, without the blanks around them. */
export const writtenOptions = (fields: readonly OptionField[]): readonly PollOptionEdit[] =>
  fields.map(({ id, text }) => ({ id, text: text.trim() })).filter(({ text }) => text !== '');

/**
 * The options of an edited poll. The server deletes every option that is not listed, with its votes. So this lists all that
 * the creator has not removed, also those that members have added since the form was `opened`. Options that were not
 * touched here are as the creator's other device has left them.
 */
export function editedOptions(
  fields: readonly OptionField[],
  opened: Poll,
  current: Poll,
): readonly PollOptionEdit[] {
  const known = new Set(opened.options.map(({ id }) => id));
  const addedSince = current.options.filter(({ id }) => !known.has(id));
  const written = writtenOptions(fields).flatMap(field => {
    // Added by a try whose answer got lost, or by somebody else.
    if (field.id === null && addedSince.some(({ text }) => text === field.text)) return [];
    const isTouched = opened.options.every(({ id, text }) => id !== field.id || text !== field.text);
    return isTouched ? [field] : current.options.filter(({ id }) => id === field.id);
  });
  return [...written, ...addedSince].map(({ id, text }) => ({ id, text }));
}
