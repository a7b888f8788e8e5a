/*
 * Lists the address blocks, with a form above to add one and a button in each row to lift it. The
 * tab owns the loaded list and hands its reload to the form, so adding and removing both end in a
 * fresh read from the server instead of a local edit of the rows. Lifting a block goes through a
 * confirmation first.
 */
import { Ban, Minus, ShieldCheck } from 'lucide-react';
import type { BlockedAddress } from '#contract/installation/adminRecords.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { Button } from '#ui/controls/Button.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import type { Column } from '#ui/rows/table/Table.tsx';
import { adminApi } from '../../adminApi.ts';
import { AdminEmptyState } from '../../parts/AdminEmptyState.tsx';
import { useConfirm } from '../../parts/AskDialog.tsx';
import { LoadedTable } from '../../parts/LoadedView.tsx';
import { TabPage } from '../../parts/TabPage.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import { formatDay } from '../../words/formats.ts';
import { BlockForm } from './BlockForm.tsx';
import styles from './blocked.module.css';

/**
 * The tuple type demands at least one column, so an empty array does not compile.
 */
const COLUMNS: readonly [Column<BlockedAddress>, ...Column<BlockedAddress>[]] = [
  {
    id: 'address',
    title: 'Address',
    // The icon and the style both follow the active field, so an ended block remains listed but
    // looks different from one in force.
    cell: ({ range, active }) => (
      <span className={joinClasses(styles.address, active && styles.active)}>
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
    // Three cases: no end date gives "No end", an end date on an active block gives that day, and
    // an end date on an inactive block gives "Ended".
    cell: ({ expiresAt, active }) => (
      <span className={styles.until}>{expiresAt ? (active ? formatDay(expiresAt) : 'Ended') : 'No end'}</span>
    ),
  },
];

export function BlockedAddressesTab({ run }: { readonly run: AdminCall }) {
  const { ask, dialog } = useConfirm();
  const blocks = useLoaded('addresses', { load: () => run(adminApi.adminBlockedAddresses) });
  // The request names the block by id; the range serves just as the text in the question.
  const unblock = ({ id, range }: BlockedAddress) =>
    ask({
      title: `Unblock ${range}?`,
      body: 'Requests from it are allowed again at once.',
      label: 'Unblock',
      danger: false,
      // The reload runs after a failure too, so the table shows the server's state whichever way
      // the request went.
      run: () => run(token => adminApi.adminUnblockAddress(token, id)).finally(blocks.reload),
    });
  return (
    <TabPage>
      <BlockForm run={run} onBlocked={blocks.reload} />
      <LoadedTable
        label="Blocked addresses"
        columns={COLUMNS}
        from={blocks}
        getId={({ id }) => String(id)}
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
      {dialog}
    </TabPage>
  );
}
