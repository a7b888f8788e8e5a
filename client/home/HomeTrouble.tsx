import { Unplug } from 'lucide-react';
import { useAction } from '#core/asking/useAction.ts';
import { useSocial } from '#core/messages/social.ts';
import { useFriends } from '#core/people/friends.ts';
import { UNREACHABLE } from '#core/requests/failure.ts';
import { loadMissingRooms, useAreRoomsMissing } from '#core/servers/liveRooms.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Banner } from '#ui/notices/Banner.tsx';
import { Skeleton } from '#ui/notices/Skeleton.tsx';

/** Whether something that the home view shows is not known, since it could not be loaded. */
export function useHomeTrouble(): boolean {
  const areRoomsMissing = useAreRoomsMissing();
  const areFriendsMissing = useFriends(state => state.failed);
  return useSocial(state => state.failed) || areFriendsMissing || areRoomsMissing;
}

/** Says once that the server does not answer. What is missing is asked for again by itself, too. */
export function HomeTrouble({ className }: { className?: string }) {
  const hasTrouble = useHomeTrouble();
  const { busy, run } = useAction();
  const retry = () =>
    run(UNREACHABLE, async () => {
      const missing = [useSocial, useFriends].map(store => store.getState()).filter(({ failed }) => failed);
      await Promise.all([...missing.map(({ load }) => load()), loadMissingRooms()]);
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

/** Stands where rows are about to come, and stops promising them when they cannot be loaded. */
export const Awaited = ({ rows }: { rows: number }) =>
  useHomeTrouble() ? <p className="dim">–</p> : <Skeleton rows={rows} />;
