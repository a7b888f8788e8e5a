import type { PublicUser, User } from '#contract/people/session.ts';
import type { ServerRole } from '#contract/places/roles.ts';

export type Person = PublicUser & {
  /** On the channel's server. The first with a colour colours the name. */
  readonly roles?: readonly ServerRole[];
};

/** Those who take part in a conversation, by user id. */
export type People = ReadonlyMap<string, Person>;

/** Who is looking. */
export type Reader = Pick<User, 'id' | 'userName' | 'displayName'>;

const named = new WeakMap<People, ReadonlyMap<string, PublicUser>>();

/** The same people by user name in lower case, sorted once for all messages. */
export function byUserName(people: People): ReadonlyMap<string, PublicUser> {
  let sorted = named.get(people);
  if (!sorted) {
    sorted = new Map([...people.values()].map(person => [person.userName.toLowerCase(), person]));
    named.set(people, sorted);
  }
  return sorted;
}
