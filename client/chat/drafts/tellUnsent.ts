import type { NavTarget } from '#contract/navTarget.ts';
import type { ChatRef } from '#core/messages/conversation.ts';
import { type News, tellNews, useNews } from '#core/notifications/news.ts';
import { serverOfChannel } from '#core/servers/serverLists.ts';
import { draftIn } from './drafts.ts';

export const navTargetOf = ({ kind, id }: ChatRef): NavTarget =>
  kind === 'channel'
    ? { type: 'channel', channelId: id, serverId: serverOfChannel(id) }
    : { type: 'dm', conversationId: id };

/** Drafts on screen, once for each of their fields. */
const shown = new Set<{ readonly draftId: string }>();
let told: { readonly draftId: string; readonly news: News } | null = null;

/** For a field while it is on screen: what has failed there is seen. Gives the function that ends it. */
export function showDraft(draftId: string): () => void {
  const field = { draftId };
  shown.add(field);
  if (told?.draftId === draftId && told.news === useNews.getState().news) tellNews(null);
  return () => shown.delete(field);
}

/** Something written there was not sent. A user who has gone elsewhere takes it for sent, so a toast tells them. */
export function tellUnsent(draftId: string, title = 'Your message was not sent'): void {
  const { chat } = draftIn(draftId);
  if (!chat || [...shown].some(field => field.draftId === draftId)) return;
  const news: News = {
    title,
    text: 'It waits where you wrote it.',
    target: navTargetOf(chat),
  };
  told = { draftId, news };
  tellNews(news);
}
