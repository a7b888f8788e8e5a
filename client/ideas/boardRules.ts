import type { Suggestion, SuggestionStatus } from '#contract/installation/suggestions.ts';

const SUGGESTION_COLUMN_PREVIEW = 3;

/** Sorts by votes, and ideas with the same number of votes by date, newest first. */
export const compareSuggestions = (a: Suggestion, b: Suggestion): number =>
  b.votes - a.votes || (a.createdAt < b.createdAt ? 1 : -1);

/** True for done and declined ideas. Nothing more happens to them, so their columns can be collapsed and cleared. */
export const isFinished = (status: SuggestionStatus): boolean => status === 3 || status === 4;

/** Returns the visible cards of a column, and how many cards can be hidden by collapsing it. */
export function getColumnCards<Item>(status: SuggestionStatus, items: readonly Item[], isUnfolded: boolean) {
  const rest = isFinished(status) ? Math.max(0, items.length - SUGGESTION_COLUMN_PREVIEW) : 0;
  return { rest, shown: rest > 0 && !isUnfolded ? items.slice(0, SUGGESTION_COLUMN_PREVIEW) : items };
}

/** Moderators can delete any idea. Authors can delete their own until it is planned or declined. */
export const canDelete = (
  item: Suggestion,
  { isMine, canModerate }: { isMine: boolean; canModerate: boolean },
) => canModerate || (isMine && item.status === 0);
