import { combineStops } from '#core/listeners.ts';
import { getChannelConversation } from '#core/messages/channelConversation.ts';
import type { RepliedMessage } from '#core/messages/conversation.ts';
import { getDirectConversation } from '#core/messages/directConversation.ts';
import { warnBeforeUnload } from '#core/platform/reloadApp.ts';
import { useAuth } from '#core/session/auth.ts';
import { saveOnPageEnd } from '#core/session/saveOnPageEnd.ts';
import { consumeSaved, parseStored } from '#core/storage/storage.ts';
import {
  anyText,
  listOfValid,
  number,
  oneOf,
  optional,
  orNull,
  record,
  text,
  validOr,
} from '#rules/checks.ts';
import { changeDraft, type Draft, getUploads, joinUnsent, useDrafts } from './drafts.ts';
import { sendOutbox } from './outbox.ts';

const KEY = 'quorvel:drafts';

const repliedMessage = orNull(
  record<RepliedMessage>({ id: number, authorId: text(), authorDisplayName: optional(text()) }),
);
const storedDrafts = record({
  userId: text(),
  drafts: listOfValid(
    record({
      draftId: text(),
      text: anyText,
      replyTo: repliedMessage,
      /** The message that was being sent when the page ended. It may have arrived. */
      sent: optional(
        record({
          kind: oneOf('channel', 'direct'),
          id: text(),
          text: anyText,
          replyTo: repliedMessage,
          after: number,
        }),
      ),
    }),
  ),
});

function writeDrafts(userId: string): string {
  const drafts = Object.entries(useDrafts.getState()).map(([draftId, draft]) => {
    const sent = draft.outbox.find(({ after, gif }) => after !== undefined && !gif);
    return {
      draftId,
      ...joinUnsent(
        draft.outbox.filter(one => one !== sent),
        draft,
      ),
      sent: sent?.text ? { ...sent, kind: sent.conversation.kind, id: sent.conversation.id } : undefined,
    };
  });
  return JSON.stringify({ userId, drafts: drafts.filter(one => one.text || one.replyTo || one.sent) });
}

function restoreDrafts(userId: string): void {
  const stored = validOr(storedDrafts, parseStored(consumeSaved(KEY)), null);
  if (stored?.userId !== userId) return;
  for (const { draftId, sent, ...written } of stored.drafts) {
    // If the user has signed in again without a reload, the draft on this page is newer than the stored one.
    if (useDrafts.getState()[draftId]) continue;
    const getConversation = sent?.kind === 'channel' ? getChannelConversation : getDirectConversation;
    const outbox = sent ? [{ ...sent, conversation: getConversation(sent.id) }] : [];
    changeDraft(draftId, draft => ({ ...draft, ...written, outbox }));
    void sendOutbox(draftId);
  }
}

const hasFiles = (draft: Draft) => draft.files.length + getUploads(draft).length > 0;

/**
 * Keeps the text and the reply of each draft for the next page: after a reload, or when a phone closes a page in the background.
 * Stored drafts belong to one user, and are deleted when that user signs out. Returns a function that stops it.
 */
export function persistDrafts(): () => void {
  const userId = useAuth.getState().user?.id;
  if (!userId) return () => undefined;
  restoreDrafts(userId);
  const { onChange, end } = saveOnPageEnd(KEY, () => writeDrafts(userId));
  return combineStops([
    end,
    useDrafts.subscribe(onChange),
    warnBeforeUnload(() => Object.values(useDrafts.getState()).some(hasFiles)),
  ]);
}
