/*
 * Lists servers in a searchable table and opens a panel for the selected one. The trimmed search
 * text decides what is loaded, and the selected id decides whether a panel is there. Opening a row
 * sets that id, and the panel clears it when it closes. A change made in the panel reloads the
 * table, so both show the same state.
 */
import { Server } from 'lucide-react';
import { useState } from 'react';
import type { AdminServerSummary } from '#contract/installation/adminRecords.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import type { Column } from '#ui/rows/table/Table.tsx';
import { adminApi, SEARCH_PAUSE_MS } from '../../adminApi.ts';
import { AdminEmptyState } from '../../parts/AdminEmptyState.tsx';
import { WithPanel } from '../../parts/DetailPanel.tsx';
import { ServerFace } from '../../parts/Face.tsx';
import { LoadedTable } from '../../parts/LoadedView.tsx';
import { RowOpener } from '../../parts/RowOpener.tsx';
import { TabPage, Toolbar } from '../../parts/TabPage.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import { formatDateTime, formatDay, formatRelative } from '../../words/formats.ts';
import { ServerPanel } from './ServerPanel.tsx';

type ServersTabProps = { readonly run: AdminCall; readonly initialSelected: string | undefined };

/**
 * A function because the first column needs the callback that opens a row. The return type demands
 * at least one column, which a plain array type would not guarantee.
 */
const columns = (
  onOpen: (id: string) => void,
): readonly [Column<AdminServerSummary>, ...Column<AdminServerSummary>[]] => [
  {
    id: 'server',
    title: 'Server',
    cell: ({ id, name, iconUrl }) => (
      <RowOpener name={name} face={<ServerFace name={name} url={iconUrl} />} onOpen={() => onOpen(id)} />
    ),
  },
  {
    id: 'owner',
    title: 'Owner',
    // The name and the tag are independent: a server without an owner shows a dash, and a disabled
    // owner keeps the name with the tag behind it.
    cell: ({ owner, ownerDisabled }) => (
      <>
        {owner ? `@${owner} ` : '—'}
        {ownerDisabled && (
          <Tag size="large" kind="bad">
            Disabled
          </Tag>
        )}
      </>
    ),
  },
  { id: 'members', title: 'Members', isNumber: true, cell: ({ members }) => members },
  { id: 'channels', title: 'Channels', isNumber: true, isExtra: true, cell: ({ channels }) => channels },
  {
    id: 'messages',
    title: 'Messages this week',
    isNumber: true,
    cell: ({ messagesThisWeek }) => messagesThisWeek.toLocaleString(),
  },
  {
    id: 'last',
    title: 'Last message',
    // The cell shows the relative time and keeps the exact one in `data-tip`.
    cell: ({ lastMessageAt }) => (
      <span data-tip={formatDateTime(lastMessageAt)}>{formatRelative(lastMessageAt)}</span>
    ),
  },
  { id: 'created', title: 'Created', isExtra: true, cell: ({ createdAt }) => formatDay(createdAt) },
];

/** All servers of the installation. Shows none of their content. */
export function ServersTab({ run, initialSelected }: ServersTabProps) {
  // Holds the text exactly as typed, so that spaces inside or after a word do not vanish while the
  // user is typing.
  const [search, setSearch] = useState('');
  // `initialSelected` counts only on the first render; a later change of the prop does not move
  // the selection. Undefined means no panel. The id is also the panel's React key, so opening
  // another server mounts a new panel and no dialog or data carries over.
  const [selected, setSelected] = useState(initialSelected);
  // Trimming makes "attic" and "attic " the same query, so a trailing space does not start another
  // load. Spaces alone count as no search, which also picks the hint for an empty table.
  const query = search.trim();
  // The query identifies the list. Only a search that has text waits for the typing pause; the
  // first load and a cleared field use 0.
  const list = useLoaded(query, {
    load: () => run(token => adminApi.adminServers(token, query)),
    pauseMs: query ? SEARCH_PAUSE_MS : 0,
    lingers: true,
  });
  return (
    <WithPanel
      panel={
        selected && (
          <ServerPanel
            key={selected}
            id={selected}
            run={run}
            // The user may already have opened another server when the deletion of this one finishes.
            onClose={() => setSelected(open => (open === selected ? undefined : open))}
            onChanged={list.reload}
          />
        )
      }
    >
      <TabPage isEarlier={list.isEarlier}>
        <Toolbar>
          <SearchField
            label="Search servers"
            placeholder="Search server name"
            maxLength={64}
            value={search}
            onChange={setSearch}
          />
          <p className="hint">Membership and settings only: message content is never shown here.</p>
        </Toolbar>
        <LoadedTable
          label="Servers"
          columns={columns(setSelected)}
          from={{ ...list, data: list.data?.servers }}
          getId={({ id }) => id}
          selected={selected}
          empty={
            <AdminEmptyState
              icon={<Server />}
              title="No servers match"
              hint={query ? 'Try part of the server name.' : 'Nobody has made a server yet.'}
            />
          }
        />
      </TabPage>
    </WithPanel>
  );
}
