import type { PublicUser, User } from '#contract/people/session.ts';
import type { ServerMember } from '#contract/places/servers.ts';

/** The members of the channel's server, by user id. */
export type People = ReadonlyMap<string, ServerMember>;

/** Who is looking. */
export type Reader = Pick<User, 'id' | 'userName' | 'displayName'>;

const named = new WeakMap<People, ReadonlyMap<string, PublicUser>>();

/** The same people by user name in lower case, sorted once for all messages. */
export function byUserName(people: People): ReadonlyMap<string, PublicUser> {
  let sorted = named.get(people);
  if (!sorted) {
    sorted = new Map([...people.values()].map(member => [member.userName.toLowerCase(), member]));
    named.set(people, sorted);
  }
  return sorted;
}
