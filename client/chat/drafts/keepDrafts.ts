import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import { together } from '#core/listeners.ts';
import type { Answered } from '#core/messages/conversation.ts';
import { useNews } from '#core/notifications/news.ts';
import { askBeforeUnload } from '#core/platform/reloadApp.ts';
import { askBeforeSignOut } from '#core/session/askBeforeSignOut.ts';
import { useAuth } from '#core/session/auth.ts';
import { keepForNextPage } from '#core/session/keepForNextPage.ts';
import { parseStored, takeLeft } from '#core/storage.ts';
import {
  type Check,
  flag,
  list,
  listOfValid,
  number,
  oneOf,
  optional,
  orNull,
  record,
  text,
  validOr,
} from '#rules/checks.ts';
import { findOut, watchArrivals } from './arrivals.ts';
import {
  changeDraft,
  type Draft,
  type Edit,
  getUnsentFiles,
  hasUnsent,
  isUploading,
  mayStillArrive,
  type Outgoing,
  useDrafts,
} from './drafts.ts';
import { watchEdits } from './openEdits.ts';
import { changeInOutbox, NOT_SENT, returnMessage } from './outbox.ts';
import { FILES_LOST, getUnseenTitle, showUnsentNotice } from './unsentNotice.ts';

const KEY = 'quorvel:drafts';

const words = text(Number.POSITIVE_INFINITY);
const answered = orNull(
  record<Answered>({ id: number, authorId: text(), authorDisplayName: optional(text()) }),
);
const file = record<OutgoingAttachment>({
  url: words,
  name: words,
  type: text(),
  size: number,
  alt: optional(words),
  spoiler: optional(flag),
});
const storedWords = record({
  id: text(),
  place: oneOf('waiting', 'sending', 'posted', 'unknown', 'unsent', 'refused', 'gone'),
  text: words,
  replyTo: answered,
  attachment: orNull(file),
  after: number,
  notIn: list(number),
  sendAt: orNull(text()),
  scheduledId: optional(text()),
  error: words,
});
/** The state is stored under its first name. */
const keptWords: Check<Outgoing> = (value, name) => {
  const { place: state, ...one } = storedWords(value, name);
  return { ...one, state };
};
const keptEdit = record<Omit<Edit, 'isActive' | 'visit' | 'isSaving' | 'error' | 'isConnectionError'>>({
  messageId: number,
  text: words,
  original: optional(words),
  sent: optional(list(words)),
});
const keptDraft = record({
  draftId: text(),
  unseen: optional(text()),
  hadFiles: optional(flag),
  text: words,
  replyTo: answered,
  chat: orNull(record({ kind: oneOf('channel', 'direct'), id: text() })),
  /** The outbox, under its first name. */
  words: list(keptWords),
  edit: orNull(keptEdit),
  otherEdits: list(keptEdit),
  corrections: list(record({ id: text(), content: words, sendAt: text(), text: words })),
});
const keptDrafts = record({ userId: text(), drafts: listOfValid(keptDraft) });

/** The server does not have its file, which ends with the page. */
const losesFile = ({ file, attachment }: Outgoing) => file !== undefined && !attachment;

/** What is left of a message without its file. A comment is not to go alone, along with the next text. */
function withoutFile({ file, press, state, ...one }: Outgoing) {
  if (state === 'uploading') return { ...one, place: 'waiting' };
  const isAlone = state === 'unsent' && losesFile({ ...one, state, file });
  return isAlone ? { ...one, place: 'refused', error: NOT_SENT } : { ...one, place: state };
}

/** All drafts, without their files, for this window's next page. */
function writtenDrafts(userId: string): string {
  const drafts = Object.entries(useDrafts.getState())
    .map(([draftId, { files, outbox, ...draft }]) => {
      const hadFiles = files.length > 0 || outbox.some(losesFile);
      const unseen = getUnseenTitle(draftId);
      return {
        draftId,
        // Files that only waited are missed where they were chosen.
        unseen: outbox.some(isUploading) || (hadFiles && unseen) ? FILES_LOST : unseen,
        hadFiles,
        ...draft,
        words: outbox.filter(one => one.text || !losesFile(one)).map(withoutFile),
      };
    })
    .filter(
      ({ text, replyTo, edit, ...lists }) =>
        text ||
        replyTo ||
        edit ||
        lists.hadFiles ||
        [lists.otherEdits, lists.words, lists.corrections].some(one => one.length > 0),
    );
  return JSON.stringify({ userId, drafts });
}

function takeDrafts(userId: string): void {
  const kept = validOr(keptDrafts, parseStored(takeLeft(KEY)), null);
  if (kept?.userId !== userId) return;
  for (const { draftId, unseen, hadFiles, words: outbox, ...written } of kept.drafts) {
    // The same page has signed in again: its own draft is newer.
    if (useDrafts.getState()[draftId]) continue;
    changeDraft(draftId, draft => ({ ...draft, ...written, outbox }));
    // Texts that were being sent by that page may have been posted.
    for (const { id, state } of outbox) {
      if (state === 'sending') changeInOutbox(draftId, id, { state: 'unknown', error: NOT_SENT });
      // It may have waited for its file.
      if (state === 'waiting')
        returnMessage(draftId, id, { state: hadFiles ? 'refused' : 'unsent', error: NOT_SENT });
    }
    if (hadFiles)
      changeDraft(draftId, draft => ({
        ...draft,
        error: 'Your files were not sent. Please choose them again.',
        isConnectionError: false,
      }));
    if (unseen) showUnsentNotice(draftId, unseen);
    void findOut(draftId);
  }
}

const isAny = (holds: (draft: Draft) => boolean) => Object.values(useDrafts.getState()).some(holds);

/**
 * Keeps drafts over a reload, and on phones that end a page in the background. They are stored for this user only, and
 * deleted when they sign out by themselves. Gives the function that ends it.
 */
export function keepDrafts(): () => void {
  const userId = useAuth.getState().user?.id;
  if (!userId) return () => undefined;
  takeDrafts(userId);
  // What has been sent by the time the page ends is not to be sent again, and what has failed is to be told of.
  const { onChange, end } = keepForNextPage(KEY, () => writtenDrafts(userId));
  return together([
    end,
    useDrafts.subscribe(onChange),
    useNews.subscribe(onChange),
    watchArrivals(),
    askBeforeUnload(() => isAny(draft => getUnsentFiles(draft).length > 0 || draft.outbox.some(isUploading))),
    askBeforeSignOut(() => isAny(draft => hasUnsent(draft) || draft.outbox.some(mayStillArrive))),
    watchEdits(),
  ]);
}
