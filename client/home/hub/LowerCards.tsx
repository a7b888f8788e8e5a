import type { DenStats } from '#contract/places/denStats.ts';
import { useClock } from '#core/time/useClock.ts';
import { FriendHighlights } from './FriendHighlights.tsx';
import type { useHighlights } from './hubData.ts';
import { RecentMessages } from './RecentMessages.tsx';
import { YourRoom } from './YourRoom.tsx';

type LowerCardsProps = {
  readonly news: ReturnType<typeof useHighlights>;
  readonly stats: DenStats | undefined;
  readonly streak: number;
};

export default function LowerCards({ news, stats, streak }: LowerCardsProps) {
  // Updates the relative times in the cards, such as "5m".
  useClock(30_000);
  return (
    <>
      <FriendHighlights news={news} />
      <RecentMessages />
      {/* Phones can't enter a den, but the card's numbers and its link are useful there, too. */}
      <YourRoom stats={stats} streak={streak} visitors={news.data?.visitors.length} />
    </>
  );
}
