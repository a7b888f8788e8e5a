import { useState } from 'react';
import type { ServerRole } from '#contract/places/roles.ts';
import type { ServerMember } from '#contract/places/servers.ts';
import { ignoreFailure } from '#core/async.ts';
import { isNamed } from '#core/people/person.ts';
import { api } from '#core/requests/api.ts';
import { reloadLists } from '#core/servers/serverLists.ts';
import { Button } from '#ui/controls/Button.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { PersonRow } from '../people/PersonRow.tsx';
import people from '../people/people.module.css';
import { holdsRole } from './ViewAsRole.tsx';

type RoleMembersProps = {
  role: ServerRole;
  serverId: string;
  members: readonly ServerMember[];
  canManageRoles: boolean;
};

/** Gives the role to members, and takes it from them. */
export function RoleMembers({ role, serverId, members, canManageRoles }: RoleMembersProps) {
  const [search, setSearch] = useState('');
  const [busyIds, setBusyIds] = useState<readonly string[]>([]);
  const found = members.filter(member => isNamed(member, search));
  const toggle = async (member: ServerMember) => {
    setBusyIds(ids => [...ids, member.id]);
    const change = holdsRole(member, role.id) ? api.unassignRole : api.assignRole;
    await ignoreFailure(change(serverId, member.id, role.id), 'the button shows what still holds');
    await reloadLists(serverId, 'roles', 'members');
    setBusyIds(ids => ids.filter(id => id !== member.id));
  };
  return (
    <section>
      <SearchField label="Search members" value={search} onChange={setSearch} />
      <ul className={people.people}>
        {found.map(member => {
          const isHolder = holdsRole(member, role.id);
          const text = isHolder ? 'Assigned' : 'Add';
          return (
            <PersonRow key={member.id} person={member}>
              <Button
                size="small"
                kind={isHolder ? 'warm' : undefined}
                aria-label={`${text}: ${member.displayName}`}
                aria-pressed={isHolder}
                busy={busyIds.includes(member.id) && text}
                disabled={!canManageRoles}
                onClick={() => toggle(member)}
              >
                {text}
              </Button>
            </PersonRow>
          );
        })}
      </ul>
    </section>
  );
}
