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
  // Their rows tell how long ago something was said or done.
  useClock(30_000);
  return (
    <>
      <FriendHighlights news={news} width={4} />
      <RecentMessages width={4} />
      {/* Phones cannot enter a den, but its figures and its link are there too. */}
      <YourRoom stats={stats} streak={streak} visitors={news.data?.visitors.length} />
    </>
  );
}
