import type { MessageEmbed } from '#contract/chat/messages.ts';
import type { Message } from '#core/messages/conversation.ts';
import { Tabs } from '#ui/controls/Tabs.tsx';
import styles from './list.module.css';

type DealCategory = NonNullable<MessageEmbed['category']>;
export type DealFilter = 'all' | DealCategory;

/** The kinds of deals that the free-games bot posts. */
const DEAL_CATEGORIES = [
  { id: 'game', emoji: '🎮', label: 'Games' },
  { id: 'loot', emoji: '🎁', label: 'DLC & Loot' },
  { id: 'earlyaccess', emoji: '🚀', label: 'Early Access' },
] as const satisfies readonly { id: DealCategory; emoji: string; label: string }[];

type Posts = readonly Pick<Message, 'embed'>[];

/** The categories that occur in these messages, with the number of posts in each. */
export const dealCounts = (messages: Posts) =>
  DEAL_CATEGORIES.map(category => ({
    ...category,
    count: messages.filter(({ embed }) => embed?.category === category.id).length,
  })).filter(({ count }) => count > 0);

/** True unless the filter hides the message. Messages without a deal are always shown. */
export const isShown = ({ embed }: Pick<Message, 'embed'>, filter: DealFilter): boolean =>
  filter === 'all' || !embed?.category || embed.category === filter;

type DealTabsProps = {
  readonly counts: ReturnType<typeof dealCounts>;
  readonly value: DealFilter;
  onChange(filter: DealFilter): void;
};

/** Tabs to show one kind of deal. Hidden in channels without deals. */
export function DealTabs({ counts, value, onChange }: DealTabsProps) {
  if (counts.length === 0) return null;
  const tabs = counts.map(({ id, emoji, label, count }) => {
    const text = (
      <>
        {emoji} {label} <small>{count}</small>
      </>
    );
    return [id, text] as const;
  });
  return (
    <Tabs<DealFilter>
      label="Deals"
      className={styles.deals}
      value={value}
      onChange={onChange}
      tabs={[['all', 'All'], ...tabs]}
    />
  );
}
