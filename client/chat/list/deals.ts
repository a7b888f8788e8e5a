import type { MessageEmbed } from '#contract/talk/messages.ts';
import type { Message } from '#core/messages/conversation.ts';

export type DealCategory = NonNullable<MessageEmbed['category']>;
export type DealFilter = 'all' | DealCategory;

/** The kinds of deals that the free-games bot posts. */
export const DEAL_CATEGORIES = [
  { id: 'game', emoji: '🎮', label: 'Games' },
  { id: 'loot', emoji: '🎁', label: 'DLC & Loot' },
  { id: 'earlyaccess', emoji: '🚀', label: 'Early Access' },
] as const satisfies readonly { id: DealCategory; emoji: string; label: string }[];

type Posts = readonly Pick<Message, 'embed'>[];

/** The categories that a channel has posts of, and how many. */
export const dealCounts = (messages: Posts) =>
  DEAL_CATEGORIES.map(category => ({
    ...category,
    count: messages.filter(({ embed }) => embed?.category === category.id).length,
  })).filter(({ count }) => count > 0);

/** A filter hides the deals of the other categories; everything that is no deal stays. */
export const isShown = ({ embed }: Pick<Message, 'embed'>, filter: DealFilter): boolean =>
  filter === 'all' || !embed?.category || embed.category === filter;
