import { combineStops } from '#core/listeners.ts';
import { warnBeforeUnload } from '#core/platform/reloadApp.ts';
import { useAuth } from '#core/session/auth.ts';
import { consumeSaved, parseStored, saveForNextPage } from '#core/storage/storage.ts';
import { anyText, listOfValid, record, text, validOr } from '#rules/checks.ts';
import { changeDraft, type Draft, getUploads, joinUnsent, useDrafts } from './drafts.ts';

const KEY = 'quorvel:drafts';

const storedDrafts = record({
  userId: text(),
  drafts: listOfValid(record({ draftId: text(), text: anyText })),
});

function saveDrafts(userId: string): void {
  const drafts = Object.entries(useDrafts.getState()).map(([draftId, draft]) => ({
    draftId,
    text: joinUnsent(draft.outbox, draft),
  }));
  saveForNextPage(KEY, JSON.stringify({ userId, drafts: drafts.filter(draft => draft.text) }));
}

const hasFiles = (draft: Draft) => draft.files.length + getUploads(draft).length > 0;

/**
 * Keeps the text of each field for the next page of this window, together with texts that are still being sent. Deletes
 * them when the user signs out. Returns a function that stops it.
 */
export function persistDrafts(): () => void {
  const userId = useAuth.getState().user?.id ?? '';
  const stored = validOr(storedDrafts, parseStored(consumeSaved(KEY)), null);
  if (stored?.userId === userId)
    for (const { draftId, text } of stored.drafts) changeDraft(draftId, draft => ({ ...draft, text }));
  const saving = new AbortController();
  // Phones end hidden pages without another event.
  for (const end of ['pagehide', 'visibilitychange'])
    window.addEventListener(end, () => saveDrafts(userId), { signal: saving.signal });
  return combineStops([
    warnBeforeUnload(() => Object.values(useDrafts.getState()).some(hasFiles)),
    () => {
      saving.abort();
      const { user, error } = useAuth.getState();
      // An error means that the user was signed out against their will, and will return.
      if (user || error) saveDrafts(userId);
      else consumeSaved(KEY);
    },
  ]);
}
