/*
 * Lists a server's members, with a button on each row that gives the member the role or takes it
 * away. A click sends the request directly, and the row keeps no record of its own: the button
 * changes when the reloaded member list arrives from above. Each row has its own action, so a
 * change can be pending or fail without affecting the other rows.
 */
import { useState } from 'react';
import type { ServerRole } from '#contract/places/roles.ts';
import type { ServerMember } from '#contract/places/servers.ts';
import { useAction } from '#core/actions/useAction.ts';
import { createPersonFilter } from '#core/people/person.ts';
import { api } from '#core/requests/api.ts';
import { reloadLists } from '#core/servers/serverLists.ts';
import { Button } from '#ui/controls/Button.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { LongList } from '#ui/rows/LongList.tsx';
import { PersonRow } from '../people/PersonRow.tsx';
import people from '../people/people.module.css';
import { hasRole } from './ViewAsRole.tsx';

type RoleMembersProps = {
  role: ServerRole;
  serverId: string;
  members: readonly ServerMember[];
};

export function RoleMembers({ role, serverId, members }: RoleMembersProps) {
  const [search, setSearch] = useState('');
  const found = members.filter(createPersonFilter(search));
  return (
    <section>
      <SearchField label="Search members" value={search} onChange={setSearch} />
      <LongList
        className={people.people}
        items={found}
        getText={({ displayName }) => displayName}
        row={member => <RoleMember key={member.id} member={member} role={role} serverId={serverId} />}
      />
    </section>
  );
}

type RoleMemberProps = Omit<RoleMembersProps, 'members'> & { member: ServerMember };

function RoleMember({ member, role, serverId }: RoleMemberProps) {
  const { busy, outcome, run } = useAction();
  const isHolder = hasRole(member, role.id);
  const text = isHolder ? 'Assigned' : 'Add';
  const toggle = () =>
    run({ errorText: 'Could not change the role.' }, () => {
      // The method is taken off `api` and called without it, so both methods must work without
      // `this`. The choice depends on the member list at the last render.
      const change = isHolder ? api.unassignRole : api.assignRole;
      // Both lists are needed: the members decide what this button shows, and the roles carry the
      // member count shown in the list of roles.
      return change(serverId, member.id, role.id).finally(() => reloadLists(serverId, 'roles', 'members'));
    });
  return (
    <PersonRow person={member} outcome={outcome}>
      <Button
        size="small"
        kind={isHolder ? 'warm' : undefined}
        aria-label={`${text}: ${member.displayName}`}
        aria-pressed={isHolder}
        busy={busy && text}
        onClick={toggle}
      >
        {text}
      </Button>
    </PersonRow>
  );
}
