import type { ServerMember } from '#contract/places/servers.ts';
import { counted } from '#core/format.ts';

/** How many people a server has and how many of them are here, in words. Bots do not count. */
export function headCount(members: readonly ServerMember[], online: ReadonlySet<string>): string {
  const people = members.filter(({ isBot }) => !isBot);
  const around = people.filter(({ id }) => online.has(id)).length;
  return `${around} around · ${counted(people.length, 'member')}`;
}
