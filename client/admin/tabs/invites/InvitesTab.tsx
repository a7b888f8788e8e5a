/*
 * Lets an admin look through invites, create and revoke them, and pause or reopen sign-ups. One
 * loaded page of data feeds the sign-up tag, the lists of newcomers and the table, so a single
 * reload after a change refreshes them all. Pausing, revoking and the decisions about newcomers
 * first go through the shared confirm dialog, while creating an invite runs at once.
 */
import { Ticket } from 'lucide-react';
import { useState } from 'react';
import type { AdminInvite, AdminInviteState } from '#contract/installation/adminRecords.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { api } from '#core/requests/api.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import type { Column } from '#ui/rows/table/Table.tsx';
import { adminApi } from '../../adminApi.ts';
import { ActionButton } from '../../parts/ActionButton.tsx';
import { AdminEmptyState } from '../../parts/AdminEmptyState.tsx';
import { useConfirm } from '../../parts/AskDialog.tsx';
import { LoadedTable } from '../../parts/LoadedView.tsx';
import { TabPage, Toolbar } from '../../parts/TabPage.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import { formatDay } from '../../words/formats.ts';
import styles from './invites.module.css';
import { Newcomers } from './Newcomers.tsx';
import { NewInvite } from './NewInvite.tsx';

/**
 * The first item of each pair is both the selected filter and the value sent with the request. The
 * second is its label.
 */
const STATES: readonly (readonly [AdminInviteState, string])[] = [
  ['active', 'Active'],
  ['used', 'Used'],
  ['expired', 'Expired or revoked'],
  ['all', 'All'],
];

/**
 * Statuses without an entry here are shown as 'Expired' by the status column, so a revoked invite
 * needs no entry.
 */
const STATUS_LABELS: Readonly<Record<string, string>> = { active: 'Active', used: 'Used' };

/**
 * The tuple type demands at least one column, so an empty list does not compile.
 */
const COLUMNS: readonly [Column<AdminInvite>, ...Column<AdminInvite>[]] = [
  { id: 'code', title: 'Code', cell: ({ code }) => <code>{code}</code> },
  { id: 'for', title: 'For', cell: ({ server }) => server ?? 'The app' },
  { id: 'by', title: 'Made by', cell: ({ createdBy }) => (createdBy ? `@${createdBy}` : '—') },
  { id: 'made', title: 'Made', isExtra: true, cell: ({ createdAt }) => formatDay(createdAt) },
  { id: 'expires', title: 'Expires', cell: ({ expiresAt }) => (expiresAt ? formatDay(expiresAt) : 'Never') },
  {
    id: 'status',
    title: 'Status',
    cell: ({ status }) => (
      <Tag size="large" kind={status === 'active' ? 'ok' : undefined}>
        {STATUS_LABELS[status] ?? 'Expired'}
      </Tag>
    ),
  },
  { id: 'used', title: 'Used by', cell: ({ usedBy }) => (usedBy ? `@${usedBy}` : '—') },
];

export function InvitesTab({ run }: { readonly run: AdminCall }) {
  const [state, setState] = useState<AdminInviteState>('active');
  // Holds the code of the invite just made until the admin presses Done. It is separate from the
  // loaded list, so changing the filter or reloading does not remove it.
  const [newCode, setNewCode] = useState<string | null>(null);
  const { ask, dialog } = useConfirm();
  // The filter is the key as well as the request parameter. The two must stay the same, or a list
  // could be kept under the wrong filter.
  const list = useLoaded(state, {
    load: () => run(token => adminApi.adminInvites(token, state)),
    lingers: true,
  });
  const { data, reload } = list;
  // Undefined until the first page has loaded. The tag and the pause button wait for the data, so
  // they don't show a guessed state.
  const isPaused = data?.signupsPaused;

  // Wraps a call in a function that does nothing until the dialog runs it. The reload follows
  // failure as well as success, and a failed call still rejects, so the caller learns of it.
  const change = (call: (token: string) => Promise<unknown>) => () => run(call).finally(reload);
  // Uses the ordinary app API and not the admin call. The code is set once the reload has settled.
  // If creation fails, the error goes on to the button and the code shown before stays.
  const makeInvite = async () => setNewCode((await api.createInvite().finally(reload)).code);
  // The wording and the value sent both follow the loaded state: when sign-ups are paused, the
  // dialog offers to open them and sends false.
  const pause = () =>
    ask(
      isPaused
        ? {
            title: 'Open sign-ups again?',
            body: 'People with a valid invite can create accounts again.',
            label: 'Open sign-ups',
            danger: false,
            run: change(token => adminApi.adminPauseSignups(token, false)),
          }
        : {
            title: 'Pause all sign-ups?',
            body: 'Nobody can create an account, with any invite or with Google, until you open sign-ups again. Existing accounts are not affected.',
            label: 'Pause sign-ups',
            run: change(token => adminApi.adminPauseSignups(token, true)),
          },
    );
  // The code is only for the title, and the request uses the id. The table offers this just for
  // active invites.
  const revoke = ({ id, code }: AdminInvite) =>
    ask({
      title: `Revoke invite ${code}?`,
      body: 'The code stops working at once. Nobody it was shared with can use it.',
      label: 'Revoke',
      run: change(token => adminApi.adminRevokeInvite(token, id)),
    });
  // The dialog element has to be rendered here, or the questions asked above would have nowhere to
  // appear. The table gets the whole load state with its data narrowed to the invites.
  return (
    <TabPage isEarlier={list.isEarlier}>
      <Toolbar>
        <Segmented label="Show" value={state} onChange={setState} choices={STATES} />
        <div className={styles.signups}>
          {data && (
            <>
              <Tag size="large" kind={isPaused ? 'bad' : 'ok'}>
                {isPaused ? 'Sign-ups paused' : 'Sign-ups open'}
              </Tag>
              <Button onClick={pause}>{isPaused ? 'Open sign-ups' : 'Pause sign-ups'}</Button>
            </>
          )}
          <ActionButton
            kind="primary"
            label="New sign-up invite"
            errorText="Could not create an invite."
            data-tip="A one-time code that creates an account without waiting for approval. Valid for 7 days."
            act={makeInvite}
          />
        </div>
      </Toolbar>
      {newCode && <NewInvite code={newCode} onDone={() => setNewCode(null)} />}
      {data && <Newcomers page={data} ask={ask} change={change} />}
      <LoadedTable
        label="Invite codes"
        columns={COLUMNS}
        from={{ ...list, data: data?.invites }}
        getId={({ id }) => id}
        actions={invite =>
          invite.status === 'active' && (
            <Button kind="quiet" size="small" onClick={() => revoke(invite)}>
              Revoke
            </Button>
          )
        }
        empty={
          <AdminEmptyState
            icon={<Ticket />}
            title={state === 'active' ? 'No active invites' : 'No invites here'}
            hint="Invites are made in the app, from a server or from Settings."
          />
        }
      />
      {data?.truncated && <p className="hint">Showing the newest 200.</p>}
      {dialog}
    </TabPage>
  );
}
