import type { PublicUser } from '#contract/people/session.ts';
import type { ServerRole } from '#contract/places/roles.ts';
import { createTextFilter } from '#rules/text/foldText.ts';
import { membersById, useCurrentList } from '../servers/serverLists.ts';
import { useAuth } from '../session/auth.ts';
import { useFriend } from './friends.ts';

export type Person = PublicUser & {
  /** Their roles on the server that the list belongs to. The first role with a colour sets the colour of their name. */
  readonly roles?: readonly ServerRole[];
  /** The name of their role, in lists without `roles`. */
  readonly role?: string;
};

const { compare } = new Intl.Collator();

/** Sorts people by name. The collator is created once, because creating one for each comparison would be slow. */
export const compareNames = (one: Person, other: Person) => compare(one.displayName, other.displayName);

/** Returns a function that checks whether a person's display name or user name contains the text. */
export function createPersonFilter(typed: string) {
  const finds = createTextFilter(typed);
  return ({ displayName, userName }: Pick<PublicUser, 'displayName' | 'userName'>) =>
    finds(displayName, userName);
}

/** Returns the newest record of a person, so that an edited profile shows everywhere immediately. */
export function useLivePerson(person: Person): Person {
  const members = useCurrentList('members');
  const friend = useFriend(person.id);
  const user = useAuth(state => (state.user?.id === person.id ? state.user : undefined));
  const member = membersById(members).get(person.id);
  if (person.roles && member) return member;
  const { roles } = person;
  // The role in the user's own record belongs to the installation, not to the server.
  if (user) return { ...user, role: 'email' in person ? undefined : person.role, roles };
  return friend ?? person;
}

/** Finds a person by id among the user, their friends and the members of the current server. */
export function useKnownPerson(personId: string): PublicUser | undefined {
  const members = useCurrentList('members');
  const friend = useFriend(personId);
  const user = useAuth(state => (state.user?.id === personId ? state.user : undefined));
  return user ?? friend ?? membersById(members).get(personId);
}
