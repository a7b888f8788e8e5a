import { create } from 'zustand';
import type { NavTarget } from '#contract/navTarget.ts';
import type { Answered } from '../messages/conversation.ts';
import { failureText, fateOf } from '../requests/failure.ts';

/** Where news leads: on a channel's page, into a thread, too. */
export type NewsTarget = NavTarget & { readonly thread?: Answered };

/** A notice about something that changed without the user, such as a deleted channel. */
export type News = {
  readonly title: string;
  readonly text: string;
  /** The conversation it is about. What is half written there can be copied. */
  readonly chatId?: string | null;
  readonly target?: NewsTarget;
};

/** The last piece of news, until it has been read. */
export const useNews = create<{ readonly news: News | null }>()(() => ({ news: null }));

export const tellNews = (news: News | null): void => useNews.setState({ news });

/**
 * There is room for one toast, and a line that breaks lets several things fail at once. Each stays here until it was read:
 * other news may take its place.
 */
const lateFailures: News[] = [];
const tellNextFailure = () => {
  const [next] = lateFailures;
  if (next) tellNews(next);
};
useNews.subscribe(({ news }, before) => {
  if (news !== null) return;
  if (before.news === lateFailures[0]) lateFailures.shift();
  tellNextFailure();
});

/**
 * For someone who left the view before an action failed, and assumes that it worked. `deed` starts with an -ing verb, as in
 * "Blocking Sam": the title reads "Blocking Sam failed", or "Blocking Sam may have failed".
 */
export function tellLateFailure(deed: string, failure: unknown, text = failureText(failure)): void {
  const title = `${deed} ${fateOf(failure) === 'unknown' ? 'may have failed' : 'failed'}`;
  const { news } = useNews.getState();
  if ([news, ...lateFailures].some(told => told?.title === title)) return;
  lateFailures.push({ title, text });
  if (news === null) tellNextFailure();
}

const GONE = {
  channel: 'you no longer have access',
  conversation: 'you no longer have access',
  server: "you're no longer a member",
};

/** The notice for a channel, conversation or server that is gone, or that this user may not see. */
export const goneNews = (what: keyof typeof GONE, name = `That ${what}`): News => ({
  title: `${name} is no longer available`,
  text: `It was deleted, or ${GONE[what]}.`,
});
