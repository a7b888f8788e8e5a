import { together } from '#core/listeners.ts';
import { useAuth } from '#core/session/auth.ts';
import { leaveForNextPage, parseStored, takeLeft } from '#core/storage.ts';
import { listOfValid, number, orNull, record, text, validOr } from '#rules/checks.ts';
import { changeDraft, joined, useDrafts } from './drafts.ts';

const KEY = 'quorvel:drafts';

const words = text(Number.POSITIVE_INFINITY);
const keptDrafts = record({
  userId: text(),
  drafts: listOfValid(
    record({ chatId: text(), text: words, edit: orNull(record({ messageId: number, text: words })) }),
  ),
});

/** Leaves what is half written, but no files, to this window's next page. */
function leaveDrafts(userId: string): void {
  const drafts = Object.entries(useDrafts.getState()).map(([chatId, { waiting, edit, ...draft }]) => ({
    chatId,
    text: [draft.text, joined(waiting)].filter(Boolean).join('\n'),
    edit,
  }));
  leaveForNextPage(KEY, JSON.stringify({ userId, drafts: drafts.filter(draft => draft.text || draft.edit) }));
}

function takeDrafts(userId: string): void {
  const kept = validOr(keptDrafts, parseStored(takeLeft(KEY)), null);
  if (kept?.userId !== userId) return;
  for (const { chatId, text: written, edit } of kept.drafts) {
    changeDraft(chatId, draft => ({ ...draft, text: draft.text || written, edit: draft.edit ?? edit }));
  }
}

/**
 * Half-written words outlast a reload, and phones that let go of a page in the background. They are the user's alone,
 * and gone once they sign out by themselves. Gives the end.
 */
export function keepDrafts(): () => void {
  const userId = useAuth.getState().user?.id;
  if (!userId) return () => undefined;
  takeDrafts(userId);
  const leave = () => {
    const { user, error } = useAuth.getState();
    // Whoever was signed out against their will has an error to read, and comes back.
    if (user || error) leaveDrafts(userId);
  };
  // While the page is in use, what it left may have been sent already.
  const onVisibility = () => (document.hidden ? leave() : takeLeft(KEY));
  window.addEventListener('pagehide', leave);
  document.addEventListener('visibilitychange', onVisibility);
  return together([
    leave,
    () => window.removeEventListener('pagehide', leave),
    () => document.removeEventListener('visibilitychange', onVisibility),
  ]);
}
