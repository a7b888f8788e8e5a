import type { PublicUser } from '#contract/people/session.ts';
import type { ServerRole } from '#contract/places/roles.ts';
import { createTextFilter } from '#rules/text/foldText.ts';
import { membersById, useCurrentList } from '../servers/serverLists.ts';
import { useAuth } from '../session/auth.ts';
import { useFriend } from './friends.ts';

/** Somebody as any list shows them. */
export type Person = PublicUser & {
  /** On the server whose list it is. The first with a colour colours the name. */
  readonly roles?: readonly ServerRole[];
  /** Where the role records are absent. */
  readonly role?: string;
};

const { compare } = new Intl.Collator();

/** The order in which people are listed. The language's rules are looked up once, not for each of thousands. */
export const compareNames = (one: Person, other: Person) => compare(one.displayName, other.displayName);

/** Finds people by a part of either of their names. */
export function createPersonFilter(typed: string) {
  const finds = createTextFilter(typed);
  return ({ displayName, userName }: Pick<PublicUser, 'displayName' | 'userName'>) =>
    finds(displayName, userName);
}

/** The same person as they are by now: an edited profile shows at once everywhere. */
export function useLivePerson(person: Person): Person {
  const members = useCurrentList('members');
  const friend = useFriend(person.id);
  const user = useAuth(state => (state.user?.id === person.id ? state.user : undefined));
  const member = membersById(members).get(person.id);
  if (person.roles && member) return member;
  const { roles } = person;
  // The user's own record has their role in the installation, which is none on a server.
  if (user) return { ...user, role: 'email' in person ? undefined : person.role, roles };
  return friend ?? person;
}

/** Somebody of whom only the id was told: the user, a friend or a member of the current server. */
export function useKnownPerson(personId: string): PublicUser | undefined {
  const members = useCurrentList('members');
  const friend = useFriend(personId);
  const user = useAuth(state => (state.user?.id === personId ? state.user : undefined));
  return user ?? friend ?? membersById(members).get(personId);
}
