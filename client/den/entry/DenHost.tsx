import { useEffect, useMemo } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useDenVisit } from '#core/navigation/denVisit.ts';
import { getScreen } from '#core/navigation/screens.ts';
import { useFriends } from '#core/people/friends.ts';
import { type ServerLists, useServerLists } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { DenEntryRequests } from './DenEntryRequests.tsx';

const DenEntryGate = lazyComponent(() => import('./DenEntryGate.tsx'));

const NO_LISTS: Readonly<Record<string, Partial<ServerLists>>> = {};

/** Shows the den that the user visits, their own or a friend's, and the people who ask to enter the user's den. */
export function DenHost() {
  const user = useAuth(state => state.user);
  const visit = useDenVisit(state => state.open);
  const friends = useFriends();
  const lists = useServerLists(state => (visit ? state.byServer : NO_LISTS));
  // The den may contain friends of the owner whom the user only knows from a server.
  const people = useMemo(() => {
    const members = Object.values(lists).flatMap(list => list.members ?? []);
    return new Map([...members, ...friends, ...(user ? [user] : [])].map(person => [person.id, person]));
  }, [lists, friends, user]);
  const userId = user?.id;
  // biome-ignore lint/correctness/useExhaustiveDependencies: another user starts outside
  useEffect(() => useDenVisit.getState().close, [userId]);

  const DenRoom = getScreen('denRoom');
  if (!userId) return null;
  const { close } = useDenVisit.getState();
  const den = visit && (
    <DenRoom
      key={visit.id}
      ownerId={visit.id}
      ownerName={visit.name}
      userId={userId}
      usersById={people}
      onClose={close}
    />
  );
  return (
    <>
      <DenEntryRequests key={userId} userId={userId} />
      {visit && visit.id !== userId ? (
        <DenEntryGate key={visit.id} ownerId={visit.id} ownerName={visit.name} onClose={close}>
          {den}
        </DenEntryGate>
      ) : (
        den
      )}
    </>
  );
}
