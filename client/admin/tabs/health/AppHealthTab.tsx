/*
 * Shows the announcement editor above a set of health readings for the server. The readings are
 * loaded as one object, which getHealthSections turns into titled groups of rows, some with a list
 * of recent events. Refresh loads that object again and leaves the announcement card alone, since
 * the card loads its own data.
 */
import { CircleCheck, RefreshCw, TriangleAlert } from 'lucide-react';
import type { AppHealth } from '#contract/installation/adminRecords.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { adminApi } from '../../adminApi.ts';
import { ActionButton } from '../../parts/ActionButton.tsx';
import { LoadedView } from '../../parts/LoadedView.tsx';
import { Section } from '../../parts/Section.tsx';
import { TabHead, TabPage } from '../../parts/TabPage.tsx';
import { getToneClass } from '../../parts/tone.ts';
import type { AdminCall } from '../../session/adminSession.ts';
import { AnnouncementCard } from './AnnouncementCard.tsx';
import styles from './health.module.css';
import { getHealthSections, type HealthRow } from './healthRows.ts';

export function AppHealthTab({ run }: { readonly run: AdminCall }) {
  const reading = useLoaded('health', { load: () => run(adminApi.adminHealth) });
  return (
    <TabPage>
      <AnnouncementCard run={run} />
      <TabHead title="Health">
        <ActionButton icon={<RefreshCw />} label="Refresh" act={reading.reload} />
      </TabHead>
      <LoadedView from={reading}>{health => <Vitals health={health} />}</LoadedView>
    </TabPage>
  );
}

/**
 * A section without a recent list is treated as having an empty one, and the ordered list is then
 * left out. The time is cut from an ISO timestamp: the date and the "T" fill positions 0 to 10, so
 * slice(11, 19) gives HH:MM:SS, in the time zone the string was written in.
 */
function Vitals({ health }: { readonly health: AppHealth }) {
  return (
    <div className={styles.vitals}>
      {getHealthSections(health).map(({ title, rows, recent = [] }) => (
        <Section key={title} title={title}>
          <Rows rows={rows} />
          {recent.length > 0 && (
            <ol className={styles.faults}>
              {recent.map(({ at, text }) => (
                <li key={at + text}>
                  <time dateTime={at}>{at.slice(11, 19)}</time>
                  <code>{text}</code>
                </li>
              ))}
            </ol>
          )}
        </Section>
      ))}
    </div>
  );
}

/**
 * A row without a tone gets no icon, 'ok' gets the check mark, and any other tone the warning
 * triangle. The label is the React key, so labels must differ within a section.
 */
const Rows = ({ rows }: { readonly rows: readonly HealthRow[] }) => (
  <dl className={styles.rows}>
    {rows.map(({ label, value, tone }) => (
      <div key={label}>
        <dt>{label}</dt>
        <dd className={joinClasses(getToneClass(tone))}>
          {tone &&
            (tone === 'ok' ? (
              <CircleCheck className="icon-small" />
            ) : (
              <TriangleAlert className="icon-small" />
            ))}
          {value}
        </dd>
      </div>
    ))}
  </dl>
);
