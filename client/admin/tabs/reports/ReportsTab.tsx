/*
 * Lists reports by filter and lets an admin close them, remove a reported message or disable an
 * account. A card button opens the one shared dialog with a request; on confirmation the typed
 * reason goes to `close` or `disable`, which calls the server and reloads the list. The number of
 * open reports in the loaded data also goes up to the parent. Older pages are appended to the list
 * already shown.
 */
import { ShieldCheck } from 'lucide-react';
import { useState } from 'react';
import type { AdminReport, AdminReportFilter } from '#contract/installation/adminRecords.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { adminApi } from '../../adminApi.ts';
import type { AdminNavCounts } from '../../console/sections.ts';
import { AdminEmptyState } from '../../parts/AdminEmptyState.tsx';
import { type ConfirmRequest, useConfirm } from '../../parts/AskDialog.tsx';
import { WAITING } from '../../parts/LoadedView.tsx';
import { LoadOlder } from '../../parts/LoadOlder.tsx';
import { getLabelWithCount, TabPage, Toolbar } from '../../parts/TabPage.tsx';
import { useOnData } from '../../parts/useOnData.ts';
import type { AdminCall } from '../../session/adminSession.ts';
import { ReportCard } from './ReportCard.tsx';
import styles from './reports.module.css';

type ReportsTabProps = {
  readonly run: AdminCall;
  /**
   * Passes on only the count of reports, so the parent has to merge it with its other counts.
   */
  onCounts(changed: Pick<AdminNavCounts, 'reports'>): void;
};

export function ReportsTab({ run, onCounts }: ReportsTabProps) {
  // Starts with the open reports. The filter is also the React key of `LoadOlder`, so that
  // component starts afresh when another list is chosen.
  const [filter, setFilter] = useState<AdminReportFilter>('open');
  const { ask, dialog } = useConfirm();
  // Without `before` this asks for the first page, with an id for the page that follows that
  // report. The current filter goes along both times, so appended pages belong to the same list.
  const page = (before?: AdminReport['id']) => run(token => adminApi.adminReports(token, filter, before));
  // The filter identifies what is loaded. `load` calls `page` through a function of its own, so no
  // argument can slip in as `before`.
  const list = useLoaded(filter, { load: () => page(), lingers: true });
  const { data, reload } = list;
  // Uses the `open` number sent with the data, not the length of the list, which may hold closed
  // reports or just one page.
  useOnData(data?.open, reports => onCounts({ reports }));

  type Closing = { readonly outcome: 'dismissed' | 'resolved'; readonly removeContent?: boolean };
  // Works in two steps: the first call binds the report and the outcome while rendering, the
  // second receives the note once the admin confirms. The list reloads after a failure too, so it
  // shows the server's state even if someone else closed the report first. `removeContent` is
  // false unless asked for, so dismissing or resolving leaves the message alone.
  const close =
    ({ id }: AdminReport, { outcome, removeContent = false }: Closing) =>
    (note: string) =>
      run(token => adminApi.adminCloseReport(token, id, outcome, note, removeContent)).finally(reload);
  // Same two steps as `close`, but aimed at the account behind the report. The report itself is
  // not closed here; the reload brings the new `targetDisabled`, which removes the button from the
  // card.
  const disable =
    ({ id, targetUserId }: AdminReport) =>
    (reason: string) => {
      // An empty reason is replaced by a reference to the report, so for id 12 the action is
      // recorded with "Report #12".
      const body = { reason: reason || `Report #${id}` };
      return run(token => adminApi.adminUserAction(token, targetUserId, 'disable', body)).finally(reload);
    };
  return (
    <TabPage isEarlier={list.isEarlier}>
      <Toolbar>
        <Segmented
          label="Show"
          value={filter}
          onChange={setFilter}
          choices={[
            ['open', getLabelWithCount('Open', data?.open)],
            ['closed', 'Closed'],
            ['all', 'All'],
          ]}
        />
        <p className="hint">
          Message text here is the copy taken when it was reported. The console never opens chats.
        </p>
      </Toolbar>
      <Loaded
        from={{ ...list, data: data?.reports }}
        loading={WAITING}
        empty={
          filter === 'open' ? (
            <AdminEmptyState
              icon={<ShieldCheck />}
              tone="ok"
              title="No open reports"
              hint="When someone reports a message or a person, it waits here for you."
            />
          ) : (
            <AdminEmptyState icon={<ShieldCheck />} title="No reports here" />
          )
        }
      >
        {reports => (
          <div className={styles.reports}>
            {reports.map(report => {
              // Sets `reason` last, so all four actions ask for one, and `close` and `disable` get
              // the text they expect.
              const askWithReason = (request: ConfirmRequest) => ask({ ...request, reason: true });
              return (
                <ReportCard
                  key={report.id}
                  report={report}
                  onDismiss={() =>
                    askWithReason({
                      title: 'Dismiss this report?',
                      body: 'Nothing changes for anyone. The report moves to Closed.',
                      label: 'Dismiss',
                      danger: false,
                      run: close(report, { outcome: 'dismissed' }),
                    })
                  }
                  onResolve={() =>
                    askWithReason({
                      title: 'Resolve this report?',
                      body: 'Use this when you dealt with it another way. The report moves to Closed.',
                      label: 'Resolve',
                      danger: false,
                      run: close(report, { outcome: 'resolved' }),
                    })
                  }
                  onRemove={() =>
                    askWithReason({
                      title: 'Remove this message?',
                      body: 'It disappears for everyone at once. Its attachment is kept in quarantine as evidence. The report is resolved.',
                      label: 'Remove message',
                      run: close(report, { outcome: 'resolved', removeContent: true }),
                    })
                  }
                  onDisable={() =>
                    askWithReason({
                      title: `Disable @${report.targetName}?`,
                      body: 'They are signed out everywhere at once and cannot sign in until you re-enable the account. The report stays open until you close it.',
                      label: 'Disable account',
                      run: disable(report),
                    })
                  }
                />
              );
            })}
          </div>
        )}
      </Loaded>
      <LoadOlder
        key={filter}
        when={data?.more}
        onLoad={() =>
          list.extend(async shown => {
            // The last report shown marks where the next page begins, so the list must keep the
            // server's order. With no reports shown the id is undefined, which would ask for the
            // first page.
            const older = await page(shown.reports.at(-1)?.id);
            // Keeps the other fields of the shown data and takes `more` from the newer answer: 20
            // reports plus a last page of 5 give 25 and end the paging.
            return { ...shown, reports: [...shown.reports, ...older.reports], more: older.more };
          })
        }
      />
      {dialog}
    </TabPage>
  );
}
