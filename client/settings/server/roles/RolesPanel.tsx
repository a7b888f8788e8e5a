/*
 * Shows a server's roles as a searchable list or, in its place, the editor of one role. Only the
 * IDs of the edited and the viewed role are kept here; the roles themselves are looked up in the
 * loaded list on each render, so both views follow a reload and close if their role is gone. A new
 * role starts from a template and opens in the editor once the lists have been reloaded.
 */
import { Eye, Pencil } from 'lucide-react';
import { useState } from 'react';
import type { ServerRole } from '#contract/places/roles.ts';
import { useAction } from '#core/actions/useAction.ts';
import { api } from '#core/requests/api.ts';
import { reloadLists, useLoadedList, useServerList } from '#core/servers/serverLists.ts';
import { ROLE_TEMPLATES } from '#rules/roleTemplates.ts';
import { createTextFilter } from '#rules/text/foldText.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { getRoleName, RoleDot } from './RoleDot.tsx';
import { RoleEditor } from './RoleEditor.tsx';
import styles from './roles.module.css';
import { ViewAsRole } from './ViewAsRole.tsx';

type Template = (typeof ROLE_TEMPLATES)[number];

/** Roles of a server, the highest first. For users who can manage them. */
export function RolesPanel({ serverId }: { serverId: string }) {
  const list = useLoadedList(serverId, 'roles');
  const roles = list.data ?? [];
  // While there is no member list, the editor and the role view work with an empty one, so the
  // view counts no holders, except that nothing else is held back.
  const members = useServerList(serverId, 'members') ?? [];
  const [search, setSearch] = useState('');
  // May still hold the ID of a role that no longer exists. The lookup below then finds nothing,
  // and the list is shown.
  const [editedId, setEditedId] = useState<string | null>(null);
  const [viewedId, setViewedId] = useState<string | null>(null);
  /** True while the user chooses a template for a new role. */
  const [isCreating, setIsCreating] = useState(false);
  // One action serves all templates, so while a role is being created the whole dialog is busy.
  const { busy, error, setOutcome, run } = useAction();
  // Undefined if someone else has deleted the role.
  const edited = roles.find(({ id }) => id === editedId);
  const viewed = roles.find(({ id }) => id === viewedId);

  // The card with the ID `custom` has a title that isn't meant as a role name, so its role is
  // called "new role". The other templates pass on their own name.
  const create = ({ id, name, color, permissions }: Template) =>
    run({ errorText: 'Could not create the role.' }, async () => {
      const role = { name: id === 'custom' ? 'new role' : name, color, permissions };
      const reload = () => reloadLists(serverId, 'roles', 'members');
      // `finally` waits for the reload before it hands over the created role, so the list can
      // already contain the role when its ID is set below. If the request fails, the dialog stays
      // open with the error.
      const created = await api.createRole(serverId, role).finally(reload);
      setIsCreating(false);
      setEditedId(created.id);
    });

  // This return comes after all the hooks, as React needs them to run in the same order on every
  // render. The key gives each role a new editor; without it, the unsaved fields and the open tab
  // of one role would carry over to the next.
  if (edited)
    return (
      <RoleEditor
        key={edited.id}
        role={edited}
        serverId={serverId}
        members={members}
        // Don't close another role that the user has opened while this one was being deleted.
        onBack={() => setEditedId(open => (open === edited.id ? null : open))}
      />
    );
  const finds = createTextFilter(search);
  // `filter` makes a new array, so `sort` doesn't reorder the loaded list itself. Positions 1, 3
  // and 2 are listed as 3, 2, 1.
  const listed = roles.filter(({ name }) => finds(name)).sort((one, other) => other.position - one.position);
  return (
    <section>
      <h3 className="visually-hidden">Roles</h3>
      <p className="hint">Use roles to group your server members and assign permissions.</p>
      <div className={styles.tools}>
        <SearchField className="grow" label="Search Roles" value={search} onChange={setSearch} />
        <Button
          kind="primary"
          onClick={() => {
            // Otherwise the error of an earlier attempt would still be there when the dialog
            // opens.
            setOutcome(null);
            setIsCreating(true);
          }}
        >
          Create Role
        </Button>
      </div>
      <p className="hint">Members use the colour of the highest role they have on this list.</p>
      <div className={styles.head}>
        <span className="grow">{list.data ? `Roles — ${list.data.length}` : 'Roles'}</span>
        <span>Members</span>
      </div>
      {list.error && <Failure text={list.error} onRetry={list.reload} />}
      {!list.data && !list.error && <p role="status">Loading…</p>}
      <ul className={styles.roles}>
        {listed.map(role => (
          <RoleRow
            key={role.id}
            role={role}
            onView={() => setViewedId(role.id)}
            onEdit={() => setEditedId(role.id)}
          />
        ))}
      </ul>
      {isCreating && (
        <Dialog className="tpl-overlay" title="Create Role" busy={busy} onClose={() => setIsCreating(false)}>
          <p>Start from a template or build your own.</p>
          <div className={styles.templates}>
            {ROLE_TEMPLATES.map(template => (
              <button
                key={template.id}
                type="button"
                className="card"
                aria-disabled={busy}
                onClick={() => create(template)}
              >
                <b className="heading">
                  <RoleDot color={template.color} />
                  {template.name}
                </b>
                <small>{template.desc}</small>
              </button>
            ))}
          </div>
          {error && <OutcomeLine isError text={error} />}
        </Dialog>
      )}
      {viewed && <ViewAsRole role={viewed} members={members} onClose={() => setViewedId(null)} />}
    </section>
  );
}

type RoleRowProps = {
  role: ServerRole;
  onView(): void;
  onEdit(): void;
};

/**
 * The wide button and the pencil both open the editor. The count comes with the role from the
 * server and doesn't depend on the member list being loaded.
 */
const RoleRow = ({ role, onView, onEdit }: RoleRowProps) => (
  <li>
    <button type="button" className={styles.role} onClick={onEdit}>
      <RoleDot color={role.color} />
      <b className="truncate grow">{getRoleName(role)}</b>
      <span className={styles.count}>
        <b>{role.memberCount}</b> 👤
      </span>
    </button>
    <IconButton label="View as role" onClick={onView}>
      <Eye />
    </IconButton>
    <IconButton label="Edit" onClick={onEdit}>
      <Pencil />
    </IconButton>
  </li>
);
