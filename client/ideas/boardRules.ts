import type { Suggestion, SuggestionStatus } from '#contract/installation/suggestions.ts';

/** How many cards a column shows of what is over, until it is unfolded. */
const SUGGESTION_COLUMN_PREVIEW = 3;

/** The most wanted first, and the newer of two that are wanted equally. */
export const compareSuggestions = (a: Suggestion, b: Suggestion): number =>
  b.votes - a.votes || (a.createdAt < b.createdAt ? 1 : -1);

/** Done and declined: nothing more will come of it, so it may be folded and cleared. */
export const isOver = (status: SuggestionStatus): boolean => status === 3 || status === 4;

/** The cards that a column shows, and how many more it has to unfold. */
export function columnCards<Item>(status: SuggestionStatus, items: readonly Item[], isUnfolded: boolean) {
  const rest = isOver(status) ? Math.max(0, items.length - SUGGESTION_COLUMN_PREVIEW) : 0;
  return { rest, shown: rest > 0 && !isUnfolded ? items.slice(0, SUGGESTION_COLUMN_PREVIEW) : items };
}

/** An idea that somebody works on is no longer its writer's to take back. */
export const canDelete = (
  item: Suggestion,
  { isMine, canModerate }: { isMine: boolean; canModerate: boolean },
) => canModerate || (isMine && item.status === 0);
