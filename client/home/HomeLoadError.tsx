/*
 * Reduces the load states of conversations, friends and rooms to one flag. The flag decides
 * whether the banner with its Retry button appears, and whether placeholder rows turn into a dash.
 */
import { Unplug } from 'lucide-react';
import { useAction } from '#core/actions/useAction.ts';
import { isUnavailable } from '#core/loading/loader.ts';
import { conversations } from '#core/messages/conversations.ts';
import { friends } from '#core/people/friends.ts';
import { UNREACHABLE_TEXT } from '#core/requests/failure.ts';
import { loadMissingRooms, useAreRoomsMissing } from '#core/servers/liveRooms.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Banner } from '#ui/notices/Banner.tsx';
import { Skeleton } from '#ui/notices/Skeleton.tsx';

export function useHasHomeLoadError(): boolean {
  // These two hooks run before the `||` below. Inside it, they would be skipped whenever an
  // earlier operand is true, and React needs the same hooks in each render.
  const areRoomsMissing = useAreRoomsMissing();
  const areFriendsMissing = friends.store(isUnavailable);
  return conversations.store(isUnavailable) || areFriendsMissing || areRoomsMissing;
}

/** Shows one error if conversations, friends or rooms could not be loaded. They are also requested again automatically. */
export function HomeLoadError({ className }: { className?: string }) {
  const hasTrouble = useHasHomeLoadError();
  const { busy, run } = useAction();
  const retry = () =>
    run({}, async () => {
      // Reads the state at the moment of the press, so a store that has recovered since is not
      // loaded again. Rooms have no such check here, and `loadMissingRooms` runs on each retry.
      const missing = [conversations, friends].filter(({ store }) => isUnavailable(store.getState()));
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
      {UNREACHABLE_TEXT}
    </Banner>
  );
}

/** Placeholder for rows that are still loading. Shows a dash if they can't be loaded. */
export const RowsPlaceholder = ({ rows }: { rows: number }) =>
  useHasHomeLoadError() ? <p className="dim">–</p> : <Skeleton rows={rows} />;
