import { ShieldCheck } from 'lucide-react';
import { useCallback, useState } from 'react';
import type { AdminReport, AdminReportFilter } from '#contract/installation/adminRecords.ts';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { adminApi } from '../../adminApi.ts';
import { AdminEmptyState } from '../../parts/AdminEmptyState.tsx';
import { useAsk } from '../../parts/AskDialog.tsx';
import { LoadOlder } from '../../parts/LoadOlder.tsx';
import { TabError, TabPage, Toolbar, Waiting, withCount } from '../../parts/TabPage.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import { useLoaded } from '../useLoaded.ts';
import { ReportCard } from './ReportCard.tsx';
import styles from './reports.module.css';

type ReportsTabProps = {
  readonly run: AdminCall;
  /** Told how many reports are open. */
  onOpen(count: number): void;
};

/** What people reported, until the owner has dealt with it. */
export function ReportsTab({ run, onOpen }: ReportsTabProps) {
  const [filter, setFilter] = useState<AdminReportFilter>('open');
  const { ask, dialog } = useAsk();
  const load = useCallback(async () => {
    const list = await run(token => adminApi.adminReports(token, filter));
    if (list) onOpen(list.open);
    return list;
  }, [run, filter, onOpen]);
  const { data, error, reload, addOlder, isAddingOlder } = useLoaded(load);

  type Closing = { readonly outcome: 'dismissed' | 'resolved'; readonly removeContent?: boolean };
  const close =
    ({ id }: AdminReport, { outcome, removeContent = false }: Closing) =>
    async (note: string) => {
      await run(token => adminApi.adminCloseReport(token, id, outcome, note, removeContent));
      await reload();
    };
  const disable =
    ({ id, targetUserId }: AdminReport) =>
    async (reason: string) => {
      const body = { reason: reason || `Report #${id}` };
      await run(token => adminApi.adminUserAction(token, targetUserId, 'disable', body));
      await reload();
    };
  return (
    <TabPage>
      <Toolbar>
        <Segmented
          label="Show"
          value={filter}
          onChange={setFilter}
          choices={[
            ['open', withCount('Open', data?.open)],
            ['closed', 'Closed'],
            ['all', 'All'],
          ]}
        />
        <p className="hint">
          Message text here is the copy taken when it was reported. The console never opens chats.
        </p>
      </Toolbar>
      <TabError>{error}</TabError>
      {!data && !error && <Waiting />}
      {data?.reports.length === 0 &&
        (filter === 'open' ? (
          <AdminEmptyState
            icon={<ShieldCheck />}
            tone="ok"
            title="No open reports"
            hint="When someone reports a message or a person, it waits here for you."
          />
        ) : (
          <AdminEmptyState icon={<ShieldCheck />} title="No reports here" />
        ))}
      <div className={styles.reports}>
        {data?.reports.map(report => (
          <ReportCard
            key={report.id}
            report={report}
            onDismiss={() =>
              ask({
                title: 'Dismiss this report?',
                body: 'Nothing changes for anyone. The report moves to Closed.',
                label: 'Dismiss',
                reason: true,
                danger: false,
                run: close(report, { outcome: 'dismissed' }),
              })
            }
            onResolve={() =>
              ask({
                title: 'Resolve this report?',
                body: 'Use this when you dealt with it another way. The report moves to Closed.',
                label: 'Resolve',
                reason: true,
                danger: false,
                run: close(report, { outcome: 'resolved' }),
              })
            }
            onRemove={() =>
              ask({
                title: 'Remove this message?',
                body: 'It disappears for everyone at once. Its attachment is kept in quarantine as evidence. The report is resolved.',
                label: 'Remove message',
                reason: true,
                run: close(report, { outcome: 'resolved', removeContent: true }),
              })
            }
            onDisable={() =>
              ask({
                title: `Disable @${report.targetName}?`,
                body: 'They are signed out everywhere at once and cannot sign in until you re-enable the account. The report stays open until you close it.',
                label: 'Disable account',
                reason: true,
                run: disable(report),
              })
            }
          />
        ))}
      </div>
      <LoadOlder
        when={data?.more}
        busy={isAddingOlder}
        onLoad={() =>
          addOlder(async shown => {
            const last = shown.reports.at(-1)?.id;
            const older = await run(token => adminApi.adminReports(token, filter, last));
            return older && { ...shown, reports: [...shown.reports, ...older.reports], more: older.more };
          })
        }
      />
      {dialog}
    </TabPage>
  );
}
