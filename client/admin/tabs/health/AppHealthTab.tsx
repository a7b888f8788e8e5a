import { CircleCheck, RefreshCw, TriangleAlert } from 'lucide-react';
import { useCallback } from 'react';
import type { AppHealth } from '#contract/installation/adminRecords.ts';
import { classes } from '#ui/classes.ts';
import { Button } from '#ui/controls/Button.tsx';
import { adminApi } from '../../adminApi.ts';
import { Section } from '../../parts/Section.tsx';
import { TabError, TabHead, TabPage, Waiting } from '../../parts/TabPage.tsx';
import { inkOf } from '../../parts/tone.ts';
import type { AdminCall } from '../../session/adminSession.ts';
import { useLoaded } from '../useLoaded.ts';
import { AnnouncementCard } from './AnnouncementCard.tsx';
import styles from './health.module.css';
import { type HealthRow, healthSections } from './healthRows.ts';

/** What everybody is told, and how the server is. */
export function AppHealthTab({ run }: { readonly run: AdminCall }) {
  const load = useCallback(() => run(adminApi.adminHealth), [run]);
  const { data, error, reload } = useLoaded(load);
  return (
    <TabPage>
      <AnnouncementCard run={run} />
      <TabHead title="Health">
        <Button onClick={reload}>
          <RefreshCw />
          Refresh
        </Button>
      </TabHead>
      <TabError>{error}</TabError>
      {data ? <Vitals health={data} /> : !error && <Waiting />}
    </TabPage>
  );
}

function Vitals({ health }: { readonly health: AppHealth }) {
  return (
    <div className={styles.vitals}>
      {healthSections(health).map(({ title, rows, recent = [] }) => (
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

const Rows = ({ rows }: { readonly rows: readonly HealthRow[] }) => (
  <dl className={styles.rows}>
    {rows.map(({ label, value, tone }) => (
      <div key={label}>
        <dt>{label}</dt>
        <dd className={classes(inkOf(tone))}>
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
