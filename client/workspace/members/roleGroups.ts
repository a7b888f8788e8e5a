import type { ServerMember } from '#contract/places/servers.ts';
import { compareNames } from '#core/people/person.ts';

type RoleGroup = {
  /** The role's id, or `online` for people without a role that is shown separately. */
  readonly key: string;
  readonly label: string;
  readonly color: string | null;
  readonly position: number;
  readonly members: readonly ServerMember[];
};

const NO_ROLE = { id: 'online', name: 'Online', color: null, position: -1 };

/** Groups the people who are online by their highest role that is shown separately, starting with the highest role. */
export function groupOnlineByRole(
  members: readonly ServerMember[],
  online: ReadonlySet<string>,
): readonly RoleGroup[] {
  const groups = new Map<string, Omit<RoleGroup, 'members'> & { readonly members: ServerMember[] }>();
  for (const member of members) {
    if (member.isBot || !online.has(member.id)) continue;
    const { id: key, name: label, color, position } = member.roles.find(({ hoist }) => hoist) ?? NO_ROLE;
    const group = groups.get(key) ?? { key, label, color, position, members: [] };
    group.members.push(member);
    groups.set(key, group);
  }
  for (const group of groups.values()) group.members.sort(compareNames);
  return [...groups.values()].sort((a, b) => b.position - a.position);
}
