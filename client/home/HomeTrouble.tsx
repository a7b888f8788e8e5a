import { Unplug } from 'lucide-react';
import { isMissing } from '#core/asking/question.ts';
import { TOLD_HERE_ONLY, useAction } from '#core/asking/useAction.ts';
import { conversations } from '#core/messages/conversations.ts';
import { friends } from '#core/people/friends.ts';
import { UNREACHABLE } from '#core/requests/failure.ts';
import { loadMissingRooms, useAreRoomsMissing } from '#core/servers/liveRooms.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Banner } from '#ui/notices/Banner.tsx';
import { Skeleton } from '#ui/notices/Skeleton.tsx';

/** Returns true if something on the home view is missing because it could not be loaded. */
export function useHomeTrouble(): boolean {
  const areRoomsMissing = useAreRoomsMissing();
  const areFriendsMissing = friends.store(isMissing);
  return conversations.store(isMissing) || areFriendsMissing || areRoomsMissing;
}

/** Shows one message if the server does not answer. Missing data is also requested again automatically. */
export function HomeTrouble({ className }: { className?: string }) {
  const hasTrouble = useHomeTrouble();
  const { busy, run } = useAction();
  const retry = () =>
    run({ deed: TOLD_HERE_ONLY }, async () => {
      const missing = [conversations, friends].filter(({ store }) => isMissing(store.getState()));
      await Promise.all([...missing.map(({ reload }) => reload()), loadMissingRooms()]);
    });
  if (!hasTrouble) return null;
  return (
    <Banner
      level="error"
      className={className}
      icon={<Unplug aria-hidden="true" />}
      end={
        <Button size="small" busy={busy && 'Retry'} onClick={retry}>
          Retry
        </Button>
      }
    >
      {UNREACHABLE}
    </Banner>
  );
}

/** Placeholder for rows that are still loading. Shows a dash if they can't be loaded. */
export const Awaited = ({ rows }: { rows: number }) =>
  useHomeTrouble() ? <p className="dim">–</p> : <Skeleton rows={rows} />;
