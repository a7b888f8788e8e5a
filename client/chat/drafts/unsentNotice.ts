import type { NavTarget } from '#contract/navTarget.ts';
import type { ChatRef } from '#core/messages/conversation.ts';
import { type News, type NewsTarget, tellNews, useNews } from '#core/notifications/news.ts';
import { serverOfChannel } from '#core/servers/serverLists.ts';
import { type Draft, getDraft, hasFailed, hasUnsent } from './drafts.ts';

export const navTargetOf = ({ kind, id }: ChatRef): NavTarget =>
  kind === 'channel'
    ? { type: 'channel', channelId: id, serverId: serverOfChannel(id) }
    : { type: 'dm', conversationId: id };

/** A thread has a draft beside that of its channel, and all that is written there answers the same message. */
function newsTarget(draftId: string, chat: ChatRef): NewsTarget {
  const { replyTo, outbox } = getDraft(draftId);
  const thread = draftId === chat.id ? null : [replyTo, ...outbox.map(one => one.replyTo)].find(Boolean);
  return { ...navTargetOf(chat), ...(thread && { thread }) };
}

/** Whoever leaves so soon after a failure has not read it, and takes what they wrote for sent. */
const READING_TIME = 2_000;
/** The last failure of each draft that came on screen. */
const justFailed = new Map<string, { readonly title: string; readonly at: number }>();

/** Drafts on screen, once for each of their fields. */
const shown = new Set<{ readonly draftId: string }>();
let told: { readonly draftId: string; readonly news: News } | null = null;
/** What the user has not seen yet, by draft. There is room for one toast: the others follow once its draft was opened. */
const unseen = new Map<string, News>();

/** For a field while it is on screen: what has failed there is seen, once somebody looks. Gives the function that ends it. */
export function markDraftVisible(draftId: string): () => void {
  const field = { draftId };
  shown.add(field);
  const see = () => {
    if (document.hidden) return;
    unseen.delete(draftId);
    const { news } = useNews.getState();
    if (told?.draftId === draftId && (news === null || news === told.news)) tellNext();
  };
  see();
  document.addEventListener('visibilitychange', see);
  return () => {
    shown.delete(field);
    document.removeEventListener('visibilitychange', see);
    const { error, outbox, edit } = getDraft(draftId);
    const failure = (error || edit?.error || outbox.some(hasFailed)) && justFailed.get(draftId);
    if (failure && Date.now() - failure.at < READING_TIME) showUnsentNotice(draftId, failure.title);
  };
}

/** What the user was told of that draft and has neither looked at nor dismissed, for the next page. */
export function getUnseenTitle(draftId: string): string | undefined {
  const isDismissed = told?.draftId === draftId && useNews.getState().news === null;
  return isDismissed ? undefined : unseen.get(draftId)?.title;
}

/** Files end with their page, and leave nothing but an error. */
export const FILES_LOST = 'Your files were not sent';
const isUnsent = (draft: Draft) => hasUnsent(draft) || draft.error !== '';

function tellNext(): void {
  const [draftId, news = null] = [...unseen].find(([id]) => isUnsent(getDraft(id))) ?? [];
  told = draftId && news ? { draftId, news } : null;
  tellNews(news);
}

/** Something written there was not sent. A user who has gone elsewhere takes it for sent, so a toast tells them. */
export function showUnsentNotice(draftId: string, title = 'Your message was not sent'): void {
  const draft = getDraft(draftId);
  const { chat } = draft;
  const isSeen = !document.hidden && [...shown].some(field => field.draftId === draftId);
  if (isSeen) justFailed.set(draftId, { title, at: Date.now() });
  if (!chat || !isUnsent(draft) || isSeen) return;
  // It is gone, and what was written there is offered with that.
  if (useNews.getState().news?.chatId === chat.id) return;
  const news: News = {
    title,
    text: title === FILES_LOST ? 'Please choose them again.' : 'It waits where you wrote it.',
    target: newsTarget(draftId, chat),
  };
  // The toast before was dismissed.
  if (told && useNews.getState().news === null) unseen.delete(told.draftId);
  unseen.set(draftId, news);
  told = { draftId, news };
  tellNews(news);
}
