/*
 * Edits one role of a server on tabs for its display, its permissions and its members. Changes to
 * display and permissions gather in one form that belongs to the editor and not to a tab, so they
 * survive a change of tab and reach the server together when the user saves. Assigning members and
 * deleting the role bypass that form and send their requests directly. After a save or a deletion,
 * the lists of roles and members are reloaded whether or not the request succeeded.
 */
import { ArrowLeft } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { Permission, type PermissionBits, type ServerRole } from '#contract/places/roles.ts';
import type { ServerMember } from '#contract/places/servers.ts';
import { useAction } from '#core/actions/useAction.ts';
import { api } from '#core/requests/api.ts';
import { reloadLists } from '#core/servers/serverLists.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { hasPermissionBit, setPermissionBit } from '#rules/permissions.ts';
import { createTextFilter } from '#rules/text/foldText.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Swatches } from '#ui/controls/colors/Swatches.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { Tabs } from '#ui/controls/Tabs.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { SwitchRow } from '#ui/rows/SettingRow.tsx';
import { InPlace } from '../InPlace.tsx';
import { NAME_MAX_LENGTH } from '../OverviewPage.tsx';
import server from '../server.module.css';
import { PERMISSION_GROUPS } from './permissionGroups.ts';
import { getRoleName, RoleDot } from './RoleDot.tsx';
import { RoleMembers } from './RoleMembers.tsx';
import styles from './roles.module.css';

const ROLE_COLOR_SWATCHES = [
  '#99aab5',
  '#1abc9c',
  '#2ecc71',
  '#3498db',
  '#9b59b6',
  '#e91e63',
  '#f1c40f',
  '#e67e22',
  '#e74c3c',
  '#95a5a6',
  '#607d8b',
  '#6d5cff',
  '#3ba55d',
  '#5865f2',
] as const;

type Tab = 'display' | 'permissions' | 'members';

/**
 * The labels serve twice: on the tabs, and as the accessible name of the panel below them.
 */
const TABS: readonly (readonly [Tab, string])[] = [
  ['display', 'Display'],
  ['permissions', 'Permissions'],
  ['members', 'Manage Members'],
];

/**
 * The fields that the display tab may change. Permissions are left out, as they have a tab of
 * their own.
 */
type RoleDisplay = Pick<ServerRole, 'name' | 'color' | 'hoist' | 'mentionable'>;

type RoleEditorProps = {
  role: ServerRole;
  serverId: string;
  members: readonly ServerMember[];
  /**
   * Called by the Back button, and after a successful deletion, when the role may already be
   * missing from the lists.
   */
  onBack(): void;
};

export function RoleEditor({ role, serverId, members, onBack }: RoleEditorProps) {
  const { isDefault, name, color, hoist, mentionable, permissions } = role;
  // The default role starts on its permissions because that is the only tab offered for it. The
  // initial value counts only on the first render, so showing another role needs a new instance of
  // the editor, which the key in `RolesPanel` provides.
  const [tab, setTab] = useState<Tab>(isDefault ? 'permissions' : 'display');
  // Saving and deleting are separate actions, so that each has its own busy state and error: the
  // footer shows those of saving, the question about deletion shows the others.
  const saving = useAction();
  const deleting = useAction();
  const form = useEdit({ name, color, hoist, mentionable, permissions });
  const { fields, isDirty, edit, reset } = form;

  // If the response to a change was lost, the reloaded lists show whether the change has worked.
  const reload = () => reloadLists(serverId, 'roles', 'members');
  // For the default role, only the permissions are sent; for any other role, all five fields go
  // out, changed or not. `finally` passes on the outcome of the update, so a failed request still
  // reaches the form and the action after the reload.
  const save = () =>
    saving.run({ errorText: 'Could not save the role.' }, () =>
      form.save(() =>
        api
          .updateRole(serverId, role.id, isDefault ? { permissions: fields.permissions } : fields)
          .finally(reload),
      ),
    );
  const remove = () =>
    deleting.run({ errorText: 'Could not delete the role.' }, async () => {
      // A failed deletion throws here and skips `onBack`, so the editor stays open and shows the
      // error. On success, the reload comes first and can already remove this editor from the
      // page, but the function still runs on and calls `onBack`.
      await api.deleteRole(serverId, role.id).finally(reload);
      onBack();
    });
  // The heading uses the edited fields and not the saved role, so the name and the dot change
  // while the user is still typing. The footer stands outside the tab panel, so unsaved changes
  // stay visible on each tab.
  return (
    <section className={styles.editor}>
      <header>
        <Button data-back size="small" kind="quiet" onClick={onBack}>
          <ArrowLeft className="icon-small" />
          Back
        </Button>
        <h3 className="heading truncate">
          <RoleDot color={fields.color} /> Edit Role — {getRoleName({ isDefault, name: fields.name })}
        </h3>
      </header>
      <Tabs
        label="Role"
        value={tab}
        onChange={setTab}
        tabs={isDefault ? TABS.filter(([id]) => id === 'permissions') : TABS}
      />
      <div role="tabpanel" aria-label={TABS.find(([id]) => id === tab)?.[1]}>
        {tab === 'display' && (
          <DisplayTab fields={fields} onChange={edit} deleting={deleting} onDelete={remove} />
        )}
        {tab === 'permissions' && (
          <Permissions value={fields.permissions} onChange={changed => edit({ permissions: changed })} />
        )}
        {tab === 'members' && <RoleMembers role={role} serverId={serverId} members={members} />}
      </div>
      {isDirty && (
        <footer className={styles.unsaved}>
          <div className="grow">
            <span role="status">You have unsaved changes.</span>
            {saving.error && <OutcomeLine isError text={saving.error} />}
          </div>
          <Button kind="quiet" disabled={saving.busy} onClick={reset}>
            Reset
          </Button>
          <Button kind="primary" busy={saving.busy && 'Saving…'} onClick={save}>
            Save Changes
          </Button>
        </footer>
      )}
    </section>
  );
}

type DisplayTabProps = {
  fields: RoleDisplay;
  /**
   * Takes only the fields that differ, such as `{ color: null }`, and the form keeps the others.
   */
  onChange(changed: Partial<RoleDisplay>): void;
  /**
   * Owned by the editor, so a running deletion and its error outlive this tab when the user opens
   * another one.
   */
  deleting: ReturnType<typeof useAction>;
  onDelete(): void;
};

/**
 * Holds no copy of the fields: each input reports its change and gets the new value back through
 * `fields`. A role without a colour has `null`, which becomes `undefined` for the swatches and
 * hides the Reset button.
 */
function DisplayTab({ fields, onChange, deleting, onDelete }: DisplayTabProps) {
  const { name, color, hoist, mentionable } = fields;
  // Local to the tab, so opening another tab closes the question, but doesn't cancel a deletion
  // that has already been sent.
  const [isAsking, setIsAsking] = useState(false);
  return (
    <div className={styles.display}>
      <Field
        label="Role name"
        maxLength={NAME_MAX_LENGTH}
        value={name}
        onChange={event => onChange({ name: event.target.value })}
      />
      <div>
        <div className={styles.line}>
          <span className="label">Role colour</span>
          {color && <TextButton onClick={() => onChange({ color: null })}>Reset</TextButton>}
        </div>
        <Swatches
          label="Role colour"
          colors={ROLE_COLOR_SWATCHES}
          custom="Custom role colour"
          fallback="#99aab5"
          value={color || undefined}
          onChange={chosen => onChange({ color: chosen })}
        />
      </div>
      <div>
        <SwitchRow
          title="Display role members separately"
          hint="Show members with this role in their own group in the member list."
          on={hoist}
          onChange={on => onChange({ hoist: on })}
        />
        <SwitchRow
          title="Allow anyone to @mention this role"
          hint="Members can ping this role in chat."
          on={mentionable}
          onChange={on => onChange({ mentionable: on })}
        />
      </div>
      <InPlace
        isAsking={isAsking}
        onCancel={() => setIsAsking(false)}
        question={
          <>
            <p className={server.question}>Delete “{name}”? Members will lose it.</p>
            <div className="row">
              <Button data-cancel kind="quiet" disabled={deleting.busy} onClick={() => setIsAsking(false)}>
                Cancel
              </Button>
              <Button kind="danger" busy={deleting.busy && 'Delete role'} onClick={onDelete}>
                Delete role
              </Button>
            </div>
            {deleting.error && <OutcomeLine isError text={deleting.error} />}
          </>
        }
      >
        <Button
          kind="danger"
          onClick={() => {
            // Removes the error of an earlier attempt, which would otherwise appear as soon as the
            // question opens again.
            deleting.setOutcome(null);
            setIsAsking(true);
          }}
        >
          Delete role
        </Button>
      </InPlace>
    </div>
  );
}

const TextButton = ({ onClick, children }: { onClick(): void; children: ReactNode }) => (
  <button type="button" className={styles.textButton} onClick={onClick}>
    {children}
  </button>
);

type PermissionsProps = {
  value: PermissionBits;
  onChange(changed: PermissionBits): void;
};

/**
 * Each switch passes on the whole number with its own bit changed, calculated from the current
 * `value`. Clearing passes 0, which also turns off the permissions that the search is hiding.
 */
function Permissions({ value, onChange }: PermissionsProps) {
  const [search, setSearch] = useState('');
  const finds = createTextFilter(search);
  // The search looks at both the label and the description. Groups without a match are dropped, so
  // that no heading stands above an empty space.
  const groups = PERMISSION_GROUPS.map(({ title, perms }) => ({
    title,
    perms: perms.filter(({ label, desc }) => finds(label, desc)),
  })).filter(({ perms }) => perms.length > 0);
  return (
    <div className={styles.permissions}>
      <div className={styles.line}>
        <SearchField className="grow" label="Search permissions" value={search} onChange={setSearch} />
        <TextButton onClick={() => onChange(0)}>Clear permissions</TextButton>
      </div>
      {groups.map(({ title, perms }) => (
        <div key={title}>
          <h4 className="heading">{title}</h4>
          {perms.map(({ key, label, desc }) => (
            <SwitchRow
              key={key}
              title={label}
              hint={desc}
              on={hasPermissionBit(value, Permission[key])}
              onChange={on => onChange(setPermissionBit(value, Permission[key], on))}
            />
          ))}
        </div>
      ))}
    </div>
  );
}
