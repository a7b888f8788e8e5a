import { Ban, Minus, ShieldCheck } from 'lucide-react';
import { useCallback } from 'react';
import type { BlockedAddress } from '#contract/installation/adminRecords.ts';
import { classes } from '#ui/classes.ts';
import { Button } from '#ui/controls/Button.tsx';
import { type Column, Table } from '#ui/rows/table/Table.tsx';
import { adminApi } from '../../adminApi.ts';
import { AdminEmptyState } from '../../parts/AdminEmptyState.tsx';
import { useAsk } from '../../parts/AskDialog.tsx';
import { TabError, TabPage } from '../../parts/TabPage.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import { formatDay } from '../../words/formats.ts';
import { useLoaded } from '../useLoaded.ts';
import { BlockForm } from './BlockForm.tsx';
import styles from './blocked.module.css';

const COLUMNS: readonly [Column<BlockedAddress>, ...Column<BlockedAddress>[]] = [
  {
    id: 'address',
    title: 'Address',
    cell: ({ range, active }) => (
      <span className={classes(styles.address, active && styles.active)}>
        {active ? <Ban className="icon-small" /> : <Minus className="icon-small" />}
        <code>{range}</code>
      </span>
    ),
  },
  { id: 'reason', title: 'Reason', cell: ({ reason }) => reason || '—' },
  { id: 'by', title: 'Blocked by', cell: ({ createdBy }) => (createdBy ? `@${createdBy}` : '—') },
  { id: 'since', title: 'Since', isExtra: true, cell: ({ createdAt }) => formatDay(createdAt) },
  {
    id: 'until',
    title: 'Until',
    cell: ({ expiresAt, active }) => (expiresAt ? (active ? formatDay(expiresAt) : 'Ended') : 'No end'),
  },
];

/** Addresses that get nothing from the installation. */
export function BlockedAddressesTab({ run }: { readonly run: AdminCall }) {
  const { ask, dialog } = useAsk();
  const load = useCallback(() => run(adminApi.adminBlockedAddresses), [run]);
  const { data, error, setError, reload } = useLoaded(load);
  const unblock = ({ id, range }: BlockedAddress) =>
    ask({
      title: `Unblock ${range}?`,
      body: 'Requests from it are allowed again at once.',
      label: 'Unblock',
      danger: false,
      run: async () => {
        await run(token => adminApi.adminUnblockAddress(token, id));
        await reload();
      },
    });
  return (
    <TabPage>
      <BlockForm run={run} onError={setError} onBlocked={reload} />
      <TabError>{error}</TabError>
      {(data || !error) && (
        <Table
          label="Blocked addresses"
          columns={COLUMNS}
          rows={data}
          idOf={({ id }) => String(id)}
          actions={block => (
            <Button size="small" aria-label={`Unblock ${block.range}`} onClick={() => unblock(block)}>
              Unblock
            </Button>
          )}
          empty={
            <AdminEmptyState
              icon={<ShieldCheck />}
              title="No blocked addresses"
              hint="Block an address above, or from the audit log next to any event."
            />
          }
        />
      )}
      {dialog}
    </TabPage>
  );
}
