import { Ticket } from 'lucide-react';
import { useCallback, useState } from 'react';
import type { AdminInvite, AdminInviteState } from '#contract/installation/adminRecords.ts';
import { api } from '#core/requests/api.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { type Column, Table } from '#ui/rows/table/Table.tsx';
import { adminApi } from '../../adminApi.ts';
import { AdminEmptyState } from '../../parts/AdminEmptyState.tsx';
import { useAsk } from '../../parts/AskDialog.tsx';
import { TabError, TabPage, Toolbar } from '../../parts/TabPage.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import { adminErrorText, formatDay } from '../../words/formats.ts';
import { useLoaded } from '../useLoaded.ts';
import styles from './invites.module.css';
import { Newcomers } from './Newcomers.tsx';
import { NewInvite } from './NewInvite.tsx';

const STATES: readonly (readonly [AdminInviteState, string])[] = [
  ['active', 'Active'],
  ['used', 'Used'],
  ['expired', 'Expired or revoked'],
  ['all', 'All'],
];

const STATUS_LABELS: Readonly<Record<string, string>> = { active: 'Active', used: 'Used' };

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

/** Who may come in, and by which code. */
export function InvitesTab({ run }: { readonly run: AdminCall }) {
  const [state, setState] = useState<AdminInviteState>('active');
  const [newCode, setNewCode] = useState<string | null>(null);
  const [isMaking, setIsMaking] = useState(false);
  const { ask, dialog } = useAsk();
  const load = useCallback(() => run(token => adminApi.adminInvites(token, state)), [run, state]);
  const { data, error, setError, reload } = useLoaded(load);
  const isPaused = data?.signupsPaused ?? false;

  const change = (call: (token: string) => Promise<unknown>) => async () => {
    await run(call);
    await reload();
  };
  async function makeInvite() {
    setIsMaking(true);
    try {
      setNewCode((await api.createInvite()).code);
      setError('');
      await reload();
    } catch (failure) {
      setError(adminErrorText(failure));
    }
    setIsMaking(false);
  }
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
  const revoke = ({ id, code }: AdminInvite) =>
    ask({
      title: `Revoke invite ${code}?`,
      body: 'The code stops working at once. Nobody it was shared with can use it.',
      label: 'Revoke',
      run: change(token => adminApi.adminRevokeInvite(token, id)),
    });
  return (
    <TabPage>
      <Toolbar>
        <Segmented label="Show" value={state} onChange={setState} choices={STATES} />
        <div className={styles.signups}>
          <Tag size="large" kind={isPaused ? 'bad' : 'ok'}>
            {isPaused ? 'Sign-ups paused' : 'Sign-ups open'}
          </Tag>
          <Button onClick={pause}>{isPaused ? 'Open sign-ups' : 'Pause sign-ups'}</Button>
          <Button
            kind="primary"
            busy={isMaking && 'New sign-up invite'}
            data-tip="A one-time code that creates an account without waiting for approval. Valid for 7 days."
            onClick={makeInvite}
          >
            New sign-up invite
          </Button>
        </div>
      </Toolbar>
      {newCode && <NewInvite code={newCode} onDone={() => setNewCode(null)} />}
      <TabError>{error}</TabError>
      {data && <Newcomers page={data} ask={ask} change={change} />}
      {(data || !error) && (
        <Table
          label="Invite codes"
          columns={COLUMNS}
          rows={data?.invites}
          idOf={({ id }) => id}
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
      )}
      {data?.truncated && <p className="hint">Showing the newest 200.</p>}
      {dialog}
    </TabPage>
  );
}
