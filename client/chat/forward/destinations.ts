import type { DirectConversation } from '#contract/chat/direct.ts';
import type { PublicUser } from '#contract/people/session.ts';
import type { Channel, Server } from '#contract/places/servers.ts';
import { createTextFilter } from '#rules/text/foldText.ts';

export type ForwardDestination = {
  readonly key: string;
  readonly name: string;
  readonly sub: string;
} & (
  | { readonly kind: 'channel'; readonly id: string }
  | {
      readonly kind: 'dm';
      /** Null if the user has no conversation with this person yet. */
      readonly id: string | null;
      readonly person: PublicUser;
    }
);

type Sources = {
  readonly conversations: readonly DirectConversation[];
  /** People who are offered even if the user has no conversation with them yet. */
  readonly friends: readonly PublicUser[];
  readonly servers: readonly Pick<Server, 'id' | 'name'>[];
  readonly getChannels: (serverId: string) => readonly Channel[] | undefined;
};

/** The key stays the same when the conversation is created. */
const toPerson = (id: string | null, person: PublicUser): ForwardDestination => ({
  key: `dm:${person.id}`,
  kind: 'dm',
  id,
  person,
  name: person.displayName || person.userName || 'Unknown',
  sub: `@${person.userName || 'unknown'}`,
});

/** Returns people first, then the text channels of all servers. */
export function getForwardDestinations({
  conversations,
  friends,
  servers,
  getChannels,
}: Sources): readonly ForwardDestination[] {
  const met = new Set(conversations.map(({ user }) => user.id));
  return [
    ...conversations.map(({ id, user }) => toPerson(id, user)),
    ...friends.filter(({ id }) => !met.has(id)).map(friend => toPerson(null, friend)),
    ...servers.flatMap(server =>
      (getChannels(server.id) ?? [])
        .filter(({ type }) => type === 'Text')
        .map(({ id, name }) => ({
          key: `ch:${id}`,
          kind: 'channel' as const,
          id,
          name,
          sub: server.name,
        })),
    ),
  ];
}

export function filterDestinations(
  all: readonly ForwardDestination[],
  typed: string,
): readonly ForwardDestination[] {
  const finds = createTextFilter(typed);
  return all.filter(({ name, sub }) => finds(name, sub));
}
