import { create } from 'zustand';
import type { NavTarget } from '#contract/navTarget.ts';

/** What has become of something that the user had left in good order, such as a channel that is gone. */
export type News = {
  readonly title: string;
  readonly text: string;
  /** The conversation it is about. What is half written there can be copied. */
  readonly chatId?: string | null;
  readonly target?: NavTarget;
};

/** The last piece of news, until it has been read. */
export const useNews = create<{ readonly news: News | null }>()(() => ({ news: null }));

export const tellNews = (news: News | null): void => useNews.setState({ news });

const GONE = {
  channel: 'you can no longer see it',
  conversation: 'you can no longer see it',
  server: 'you are no longer a member',
};

/** What is told of a channel, conversation or server that is not there any more, or never was for this user. */
export const goneNews = (what: keyof typeof GONE, name = `That ${what}`): News => ({
  title: `${name} is gone`,
  text: `It was deleted, or ${GONE[what]}.`,
});
