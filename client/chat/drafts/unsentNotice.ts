import type { NavTarget } from '#contract/navTarget.ts';
import type { ChatRef } from '#core/messages/conversation.ts';
import {
  showToast,
  type ToastMessage,
  type ToastTarget,
  useToastMessage,
} from '#core/notifications/toastMessage.ts';
import { findServerOfChannel } from '#core/servers/serverLists.ts';
import { type Draft, getDraft, hasFailed, hasUnsent } from './drafts.ts';

/**
 * Someone who has left a conversation thinks that their message was sent. If it fails, a notice says so and leads
 * back there. Only one notice is shown at a time. The next one follows when the user has opened the conversation
 * that the first one is about.
 */

export const getNavTarget = ({ kind, id }: ChatRef): NavTarget =>
  kind === 'channel'
    ? { type: 'channel', channelId: id, serverId: findServerOfChannel(id) }
    : { type: 'dm', conversationId: id };

/** Everything in a thread's draft is a reply to the thread's first message. */
function getNoticeTarget(draftId: string, chat: ChatRef): ToastTarget {
  const { replyTo, outbox } = getDraft(draftId);
  const thread = draftId === chat.id ? null : [replyTo, ...outbox.map(one => one.replyTo)].find(Boolean);
  return { ...getNavTarget(chat), ...(thread && { thread }) };
}

/** Someone who leaves sooner than this after a failure hasn't read the error. */
const READING_TIME = 2_000;
/** The last failure of each draft that was visible when it failed. */
const failedInView = new Map<string, { readonly title: string; readonly at: number }>();

/** The visible drafts, one entry for each field that shows them. */
const visible = new Set<{ readonly draftId: string }>();
/** Notices that the user hasn't seen yet, by draft. */
const unseen = new Map<string, ToastMessage>();
let shown: { readonly draftId: string; readonly notice: ToastMessage } | null = null;

/** Call this while a draft's field is on screen: its failures count as seen. Returns a function to call when it closes. */
export function markDraftVisible(draftId: string): () => void {
  const field = { draftId };
  visible.add(field);
  const markSeen = () => {
    if (document.hidden) return;
    unseen.delete(draftId);
    const { message } = useToastMessage.getState();
    if (shown?.draftId === draftId && (message === null || message === shown.notice)) showNext();
  };
  markSeen();
  document.addEventListener('visibilitychange', markSeen);
  return () => {
    visible.delete(field);
    document.removeEventListener('visibilitychange', markSeen);
    const { error, outbox, edit } = getDraft(draftId);
    const failure = (error || edit?.error || outbox.some(hasFailed)) && failedInView.get(draftId);
    if (failure && Date.now() - failure.at < READING_TIME) showUnsentNotice(draftId, failure.title);
  };
}

/** Returns the title of a draft's notice for the next page, unless the user has already seen or dismissed it. */
export function getUnseenTitle(draftId: string): string | undefined {
  const isDismissed = shown?.draftId === draftId && useToastMessage.getState().message === null;
  return isDismissed ? undefined : unseen.get(draftId)?.title;
}

export const FILES_LOST = 'Your files were not sent';

/** If files were lost with the previous page, a draft may contain nothing but an error. */
const isUnsent = (draft: Draft) => hasUnsent(draft) || draft.error !== '';

function showNext(): void {
  const [draftId, notice = null] = [...unseen].find(([id]) => isUnsent(getDraft(id))) ?? [];
  shown = draftId && notice ? { draftId, notice } : null;
  showToast(notice);
}

/** Call this when something in a draft could not be sent. Shows a notice unless the draft is visible. */
export function showUnsentNotice(draftId: string, title = 'Your message was not sent'): void {
  const draft = getDraft(draftId);
  const { chat } = draft;
  const isSeen = !document.hidden && [...visible].some(field => field.draftId === draftId);
  if (isSeen) failedInView.set(draftId, { title, at: Date.now() });
  if (!chat || !isUnsent(draft) || isSeen) return;
  // Keep the notice that the conversation was deleted, because it offers to copy the unsent text.
  if (useToastMessage.getState().message?.chatId === chat.id) return;
  const notice: ToastMessage = {
    title,
    text: title === FILES_LOST ? 'Please choose them again.' : 'Open the chat to try again.',
    target: getNoticeTarget(draftId, chat),
  };
  // If there is no notice on screen, the user has dismissed the previous one.
  if (shown && useToastMessage.getState().message === null) unseen.delete(shown.draftId);
  unseen.set(draftId, notice);
  shown = { draftId, notice };
  showToast(notice);
}
