import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import { combineStops } from '#core/listeners.ts';
import type { RepliedMessage } from '#core/messages/conversation.ts';
import { useToastMessage } from '#core/notifications/toastMessage.ts';
import { warnBeforeUnload } from '#core/platform/reloadApp.ts';
import { useAuth } from '#core/session/auth.ts';
import { saveOnPageEnd } from '#core/session/saveOnPageEnd.ts';
import { consumeSaved, parseStored } from '#core/storage/storage.ts';
import {
  anyText,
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
import { findArrivals, watchArrivals } from './arrivals.ts';
import {
  changeDraft,
  type Draft,
  type Edit,
  getUnsentFiles,
  isUploading,
  type OutboxMessage,
  useDrafts,
} from './drafts.ts';
import { watchEdits } from './openEdits.ts';
import { changeInOutbox, NOT_SENT, returnMessage } from './outbox.ts';
import { FILES_LOST, getUnseenTitle, showUnsentNotice } from './unsentNotice.ts';

const KEY = 'quorvel:drafts';

const repliedMessage = orNull(
  record<RepliedMessage>({ id: number, authorId: text(), authorDisplayName: optional(text()) }),
);
const attachment = record<OutgoingAttachment>({
  url: anyText,
  name: anyText,
  type: text(),
  size: number,
  alt: optional(anyText),
  spoiler: optional(flag),
});

/** Drafts must survive an update, so the stored format keeps the names of its first version: `place`, `notIn`, `words`. */
const storedMessage = record({
  id: text(),
  place: oneOf('waiting', 'sending', 'posted', 'unknown', 'unsent', 'refused', 'gone'),
  text: anyText,
  replyTo: repliedMessage,
  attachment: orNull(attachment),
  after: number,
  notIn: list(number),
  sendAt: orNull(text()),
  scheduledId: optional(text()),
  error: anyText,
});
type StoredMessage = ReturnType<typeof storedMessage>;

const outboxMessage: Check<OutboxMessage> = (value, name) => {
  const { place, notIn: matchedIds, ...message } = storedMessage(value, name);
  return { ...message, matchedIds, state: place === 'gone' ? 'deleting' : place };
};

/** Files can't be stored. A comment on a lost file must not be sent by itself with the next message. */
function toStored({ file, batchId, state, matchedIds: notIn, ...message }: OutboxMessage): StoredMessage {
  const stored = { ...message, scheduledId: message.scheduledId, notIn };
  if (state === 'unsent' && file && !message.attachment)
    return { ...stored, place: 'refused', error: NOT_SENT };
  if (state === 'inTray') return { ...stored, place: 'waiting' };
  return { ...stored, place: state === 'deleting' ? 'gone' : state };
}

const storedEdit = record<Omit<Edit, 'isActive' | 'visit' | 'isSaving' | 'error' | 'isConnectionError'>>({
  messageId: number,
  text: anyText,
  original: optional(anyText),
  sent: optional(list(anyText)),
});
const storedDraft = record({
  draftId: text(),
  /** Title of the notice that the user has not seen yet. */
  unseen: optional(text()),
  /** True if the draft had files, which are lost when the page closes. */
  hadFiles: optional(flag),
  text: anyText,
  replyTo: repliedMessage,
  chat: orNull(record({ kind: oneOf('channel', 'direct'), id: text() })),
  words: list(outboxMessage),
  edit: orNull(storedEdit),
  otherEdits: list(storedEdit),
  corrections: list(record({ id: text(), content: anyText, sendAt: text(), text: anyText })),
});
const storedDrafts = record({ userId: text(), drafts: listOfValid(storedDraft) });

/** True if the message's file is lost when the page ends, because the server doesn't have it. */
const losesFile = ({ file, attachment: uploaded }: OutboxMessage) => file !== undefined && !uploaded;

/** Returns all drafts as JSON, without their files. */
function writeDrafts(userId: string): string {
  const drafts = Object.entries(useDrafts.getState())
    .map(([draftId, { files, outbox, ...draft }]) => {
      const hadFiles = files.length > 0 || outbox.some(losesFile);
      const unseen = getUnseenTitle(draftId);
      return {
        draftId,
        // No notice for files that were chosen and not sent yet: the error above their field is enough.
        unseen: outbox.some(isUploading) || (hadFiles && unseen) ? FILES_LOST : unseen,
        hadFiles,
        ...draft,
        words: outbox.filter(one => one.text || !losesFile(one)).map(toStored),
      };
    })
    .filter(
      ({ text: typed, replyTo, edit, ...lists }) =>
        typed ||
        replyTo ||
        edit ||
        lists.hadFiles ||
        [lists.otherEdits, lists.words, lists.corrections].some(one => one.length > 0),
    );
  return JSON.stringify({ userId, drafts });
}

function restoreDrafts(userId: string): void {
  const stored = validOr(storedDrafts, parseStored(consumeSaved(KEY)), null);
  if (stored?.userId !== userId) return;
  for (const { draftId, unseen, hadFiles, words: outbox, ...written } of stored.drafts) {
    // If the user has signed in again without a reload, the draft on this page is newer than the stored one.
    if (useDrafts.getState()[draftId]) continue;
    changeDraft(draftId, draft => ({ ...draft, ...written, outbox }));
    for (const { id, state } of outbox) {
      // The previous page may have posted this message, so its state is unknown.
      if (state === 'sending') changeInOutbox(draftId, id, { state: 'unknown', error: NOT_SENT });
      // If files were lost, this message may have been the comment on one of them, and must not be sent by itself.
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
    void findArrivals(draftId);
  }
}

const isAny = (holds: (draft: Draft) => boolean) => Object.values(useDrafts.getState()).some(holds);

/**
 * Restores the drafts of the previous page, and saves them for the next one: after a reload, or when a phone closes a page in
 * the background. Stored drafts belong to one user, and are deleted when that user signs out. Returns a function that stops it.
 */
export function persistDrafts(): () => void {
  const userId = useAuth.getState().user?.id;
  if (!userId) return () => undefined;
  restoreDrafts(userId);
  const { onChange, end } = saveOnPageEnd(KEY, () => writeDrafts(userId));
  return combineStops([
    end,
    useDrafts.subscribe(onChange),
    // Save again when the user dismisses a notice, so that the next page doesn't show it again.
    useToastMessage.subscribe(onChange),
    watchArrivals(),
    warnBeforeUnload(() =>
      isAny(draft => getUnsentFiles(draft).length > 0 || draft.outbox.some(isUploading)),
    ),
    watchEdits(),
  ]);
}
