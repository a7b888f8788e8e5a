import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import { together } from '#core/listeners.ts';
import type { Answered } from '#core/messages/conversation.ts';
import { useNews } from '#core/notifications/news.ts';
import { askBeforeUnload } from '#core/platform/reloadApp.ts';
import { newId } from '#core/records/newId.ts';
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
  filesIn,
  isHolding,
  isOnItsWay,
  useDrafts,
  type Words,
} from './drafts.ts';
import { watchEdits } from './openEdits.ts';
import { FILES_LOST, tellUnsent, unseenIn } from './tellUnsent.ts';
import { moveWords, NO_WORDS, NOT_SENT } from './words.ts';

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
const sentWords: Check<Words> = (value, name) => {
  const { place: state, ...one } = storedWords(value, name);
  return { ...one, state };
};
/** Earlier versions stored two lists, and no `after` for texts that were certainly not posted. */
const earlierWords: Check<readonly Words[] | undefined> = optional((value, name) =>
  list(record({ text: words, replyTo: answered, after: orNull(number), sendAt: orNull(text()) }))(
    value,
    name,
  ).map(({ after, ...one }) => ({
    ...NO_WORDS,
    ...one,
    error: NOT_SENT,
    id: newId(),
    state: after === null ? 'unsent' : 'unknown',
    after: after ?? 0,
  })),
);
const keptEdit = record<Omit<Edit, 'isActive' | 'visit' | 'isSaving' | 'error' | 'isLineError'>>({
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
  words: optional(list(sentWords)),
  inFlight: earlierWords,
  waiting: earlierWords,
  edit: orNull(keptEdit),
  otherEdits: optional(list(keptEdit)),
  corrections: list(record({ id: text(), content: words, sendAt: text(), text: words })),
});
const keptDrafts = record({ userId: text(), drafts: listOfValid(keptDraft) });

/** A file that the server does not have: it ends with the page. */
const isFileOnly = ({ file, attachment }: Words) => file !== undefined && !attachment;

/** A comment whose file ends with the page is not to go alone, along with the next text. */
function withoutFile({ file, state, ...one }: Words) {
  const isAlone = state === 'unsent' && isFileOnly({ ...one, state, file });
  return isAlone ? { ...one, place: 'refused', error: NOT_SENT } : { ...one, place: state };
}

/** All drafts, without their files, for this window's next page. */
function writtenDrafts(userId: string): string {
  const drafts = Object.entries(useDrafts.getState())
    .map(([draftId, { files, words, ...draft }]) => {
      const hadFiles = files.length > 0 || isUploading(draft) || words.some(isFileOnly);
      const unseen = unseenIn(draftId);
      return {
        draftId,
        // Files that only waited are missed where they were chosen.
        unseen: isUploading(draft) || (hadFiles && unseen) ? FILES_LOST : unseen,
        hadFiles,
        ...draft,
        words: words.filter(one => one.text || !isFileOnly(one)).map(withoutFile),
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
  for (const {
    draftId,
    unseen,
    hadFiles,
    inFlight = [],
    waiting = [],
    words = [],
    otherEdits = [],
    ...written
  } of kept.drafts) {
    // The same page has signed in again: its own draft is newer.
    if (useDrafts.getState()[draftId]) continue;
    const all = [...words, ...inFlight, ...waiting];
    changeDraft(draftId, draft => ({ ...draft, ...written, otherEdits, words: all }));
    // Texts that were being sent by that page may have been posted.
    for (const { id, state } of all) {
      if (state === 'sending') moveWords(draftId, id, 'unknown', NOT_SENT);
      // It may have waited for its file.
      if (state === 'waiting') moveWords(draftId, id, hadFiles ? 'refused' : 'unsent', NOT_SENT);
    }
    if (hadFiles)
      changeDraft(draftId, draft => ({
        ...draft,
        error: 'Your files were not sent. Please choose them again.',
        isLineError: false,
      }));
    if (unseen) tellUnsent(draftId, unseen);
    void findOut(draftId);
  }
}

/** A voice message is in no list while it is being uploaded. */
const isUploading = ({ uploads }: Pick<Draft, 'uploads'>) => uploads.length > 0;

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
    askBeforeUnload(() => isAny(draft => filesIn(draft).length > 0 || isUploading(draft))),
    askBeforeSignOut(() =>
      isAny(draft => isHolding(draft) || isUploading(draft) || draft.words.some(isOnItsWay)),
    ),
    watchEdits(),
  ]);
}
