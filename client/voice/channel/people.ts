import { useMemo } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import { membersById, useServerList } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';

export type People = ReadonlyMap<string, PublicUser>;

/**
 * Returns everyone who may be in the server's voice channels. The user's own entry always has
 * their latest name and picture.
 */
export function useVoicePeople(serverId: string | null): People {
  const members = useServerList(serverId, 'members');
  const user = useAuth(state => state.user);
  return useMemo(() => {
    const byId = membersById(members ?? []);
    return user ? new Map<string, PublicUser>([...byId, [user.id, user]]) : byId;
  }, [members, user]);
}

export const getVoiceFace = (people: People, userId: string) => {
  const person = people.get(userId);
  return { ...getAvatarProps(person), name: person?.displayName ?? 'Member' };
};
