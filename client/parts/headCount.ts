import type { ServerMember } from '#contract/places/servers.ts';
import { formatCount } from '#core/text/format.ts';

/** Returns the number of members, and of those who are online, for display. Bots don't count. */
export function getHeadCountText(members: readonly ServerMember[], online: ReadonlySet<string>): string {
  const people = members.filter(({ isBot }) => !isBot);
  const around = people.filter(({ id }) => online.has(id)).length;
  return `${around} around · ${formatCount(people.length, 'member')}`;
}
