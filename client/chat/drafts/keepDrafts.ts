import { together } from '#core/listeners.ts';
import { useAuth } from '#core/session/auth.ts';
import { leaveForNextPage, parseStored, takeLeft } from '#core/storage.ts';
import { list, listOfValid, number, oneOf, optional, orNull, record, text, validOr } from '#rules/checks.ts';
import { learnWhatArrived, watchArrivals } from './arrivals.ts';
import { type Answered, changeDraft, draftIn, type SentWords, takeBack, useDrafts } from './drafts.ts';
import { watchEdits } from './openEdits.ts';

const KEY = 'quorvel:drafts';

const words = text(Number.POSITIVE_INFINITY);
const answered = orNull(
  record<Answered>({ id: number, authorId: text(), authorDisplayName: optional(text()) }),
);
const sentWords = record<SentWords>({
  text: words,
  replyTo: answered,
  attachmentUrl: orNull(words),
  after: orNull(number),
  sendAt: orNull(text()),
  scheduledId: optional(text()),
  error: words,
});
const keptDraft = record({
  draftId: text(),
  text: words,
  replyTo: answered,
  chat: orNull(record({ kind: oneOf('channel', 'direct'), id: text() })),
  inFlight: list(sentWords),
  // Earlier versions left none.
  confirmed: (value, name) => list(sentWords)(value ?? [], name),
  inField: list(sentWords),
  waiting: list(sentWords),
  recognised: list(number),
  unscheduled: list(text()),
  edit: orNull(record({ messageId: number, text: words, original: optional(words) })),
  corrections: list(record({ id: text(), content: words, sendAt: text(), text: words })),
});
const keptDrafts = record({ userId: text(), drafts: listOfValid(keptDraft) });

/** Leaves what is half written or on its way, but no files, to this window's next page. */
function leaveDrafts(userId: string): void {
  const drafts = Object.entries(useDrafts.getState())
    .map(([draftId, { files, ...draft }]) => ({ draftId, ...draft }))
    .filter(({ text, replyTo, edit, ...lists }) => {
      const { inFlight, waiting, unscheduled, corrections } = lists;
      return (
        text || replyTo || edit || [inFlight, waiting, unscheduled, corrections].some(one => one.length > 0)
      );
    });
  leaveForNextPage(KEY, JSON.stringify({ userId, drafts }));
}

function takeDrafts(userId: string): void {
  const kept = validOr(keptDrafts, parseStored(takeLeft(KEY)), null);
  if (kept?.userId !== userId) return;
  for (const { draftId, ...written } of kept.drafts) {
    // The same page has signed in again, and knows better.
    if (useDrafts.getState()[draftId]) continue;
    changeDraft(draftId, draft => ({ ...draft, ...written }));
    void land(draftId);
  }
}

/** What an earlier page had on its way has arrived, or comes back. */
async function land(draftId: string): Promise<void> {
  const { chat, inFlight: sent } = draftIn(draftId);
  if (chat && sent.some(({ after }) => after !== null)) await learnWhatArrived(draftId);
  changeDraft(draftId, draft => {
    const back = draft.inFlight.filter(words => sent.includes(words));
    const inFlight = draft.inFlight.filter(words => !back.includes(words));
    return takeBack({
      ...draft,
      inFlight,
      waiting: [...back.filter(({ text }) => text), ...draft.waiting],
    });
  });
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
    watchArrivals(),
    watchEdits(),
    () => window.removeEventListener('pagehide', leave),
    () => document.removeEventListener('visibilitychange', onVisibility),
  ]);
}
