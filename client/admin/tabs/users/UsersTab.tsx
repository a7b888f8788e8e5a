/*
 * Lists accounts with a search field, a filter and a detail panel for the selected one. The
 * trimmed search text and the filter together form the key of the loaded list, and both are sent
 * to the server, which does the matching. Opening a row stores its id, which marks the row and
 * mounts the panel. When an action in the panel may have changed the account, the list is reloaded
 * too, so that the row and the counts follow.
 */
import { UserSearch } from 'lucide-react';
import { useState } from 'react';
import type { AdminUserFilter, AdminUserSummary } from '#contract/installation/adminRecords.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import type { Column } from '#ui/rows/table/Table.tsx';
import { adminApi, SEARCH_PAUSE_MS } from '../../adminApi.ts';
import type { AdminTarget } from '../../console/sections.ts';
import { AdminEmptyState } from '../../parts/AdminEmptyState.tsx';
import { WithPanel } from '../../parts/DetailPanel.tsx';
import { Face } from '../../parts/Face.tsx';
import { LoadedTable } from '../../parts/LoadedView.tsx';
import { RowOpener } from '../../parts/RowOpener.tsx';
import { getLabelWithCount, TabPage, Toolbar } from '../../parts/TabPage.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import { formatDateTime, formatDay, formatRelative } from '../../words/formats.ts';
import { PresenceTag } from './PresenceTag.tsx';
import { UserPanel } from './UserPanel.tsx';
import styles from './users.module.css';

type UsersTabProps = {
  readonly run: AdminCall;
  readonly initial: AdminUserFilter;
  readonly initialSelected: string | undefined;
  go(target: AdminTarget): void;
};

/**
 * Builds the columns around a handler, because the account cell has to open its row. The return
 * type requires at least one column, so an empty list would not compile.
 */
const columns = (
  onOpen: (id: string) => void,
): readonly [Column<AdminUserSummary>, ...Column<AdminUserSummary>[]] => [
  {
    id: 'account',
    title: 'Account',
    cell: ({ id, displayName, userName, avatarUrl, role }) => (
      <RowOpener
        name={displayName}
        face={<Face name={displayName} url={avatarUrl} />}
        sub={`@${userName}${role === 'Member' ? '' : ` · ${role}`}`}
        onOpen={() => onOpen(id)}
      />
    ),
  },
  {
    id: 'email',
    title: 'Email',
    // The `not verified` note needs an address to refer to, so an account without one shows just
    // the dash.
    cell: ({ email, emailVerified }) => (
      <span className={styles.email}>
        {email ?? '—'}
        {email && !emailVerified && <em> not verified</em>}
      </span>
    ),
  },
  { id: 'status', title: 'Status', cell: user => <PresenceTag {...user} /> },
  {
    id: 'mfa',
    title: 'MFA',
    cell: ({ mfa }) => (
      <Tag size="large" kind={mfa ? 'ok' : 'warn'}>
        {mfa ? 'On' : 'Off'}
      </Tag>
    ),
  },
  { id: 'devices', title: 'Devices', isNumber: true, isExtra: true, cell: ({ sessions }) => sessions },
  {
    id: 'signin',
    title: 'Last sign-in',
    isExtra: true,
    // The cell shows a rough time and the tip the exact one. For an account that never signed in,
    // both read `Never`.
    cell: ({ lastSignInAt }) => (
      <span data-tip={formatDateTime(lastSignInAt)}>{formatRelative(lastSignInAt)}</span>
    ),
  },
  { id: 'joined', title: 'Joined', isExtra: true, cell: ({ createdAt }) => formatDay(createdAt) },
];

export function UsersTab({ run, initial, initialSelected, go }: UsersTabProps) {
  const [search, setSearch] = useState('');
  // The initial props count only when the tab mounts, because useState ignores them afterwards. To
  // jump to another filter or account from outside, the tab has to be mounted again.
  const [filter, setFilter] = useState(initial);
  // Holds the id and not the row, so the panel stays open when a new search no longer lists the
  // account. The panel also uses it as its key, so choosing another account mounts a new panel,
  // and an open dialog can't carry over to the wrong person.
  const [selected, setSelected] = useState(initialSelected);
  // Without the trim, a space typed at the end would change the key and load the same list again.
  // A search of only spaces counts as no search.
  const query = search.trim();
  // Writing the pair as JSON keeps the text and the filter apart, so two different pairs can't
  // form the same key. The pause applies only while there is search text; with an empty search it
  // is 0, so that clearing the field or switching the filter isn't held up.
  const list = useLoaded(JSON.stringify([query, filter]), {
    load: () => run(token => adminApi.adminUsers(token, query, filter)),
    pauseMs: query ? SEARCH_PAUSE_MS : 0,
    lingers: true,
  });
  // The data can be undefined before a list has arrived. The totals are then undefined as well,
  // and the filter labels are built without a count.
  const { data } = list;
  const totals = data?.totals;
  return (
    <WithPanel
      panel={
        selected && (
          <UserPanel
            key={selected}
            id={selected}
            run={run}
            onClose={() => setSelected(undefined)}
            onChanged={list.reload}
            go={go}
          />
        )
      }
    >
      <TabPage isEarlier={list.isEarlier}>
        <Toolbar>
          <SearchField
            label="Search accounts"
            placeholder="Search name, username or email"
            maxLength={64}
            value={search}
            onChange={setSearch}
          />
          <Segmented
            label="Show"
            value={filter}
            onChange={setFilter}
            choices={[
              ['all', getLabelWithCount('All', totals?.all)],
              ['online', getLabelWithCount('Online', totals?.online)],
              ['no-mfa', getLabelWithCount('No MFA', totals?.noMfa)],
              ['disabled', getLabelWithCount('Disabled', totals?.disabled)],
              ['staff', 'Staff'],
            ]}
          />
        </Toolbar>
        <LoadedTable
          label="Accounts"
          columns={columns(setSelected)}
          from={{ ...list, data: data?.users }}
          getId={({ id }) => id}
          selected={selected}
          empty={
            <AdminEmptyState
              icon={<UserSearch />}
              title="No accounts match"
              hint={query ? 'Try part of the name, username or email.' : 'Nobody fits this filter.'}
            />
          }
        />
        {data?.truncated && <p className="hint">Showing the newest 200. Search to find others.</p>}
      </TabPage>
    </WithPanel>
  );
}
