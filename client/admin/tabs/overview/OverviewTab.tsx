/*
 * Builds the console's start page from one overview request: a break-in verdict, totals, charts,
 * alerts and waiting tasks. The loaded data goes down to small parts that keep no data of their
 * own, and their buttons send a navigation target back up. The live strip and the storage card are
 * handed an admin call to work with instead of the overview. Checking again reloads the whole
 * overview, so the other parts are refreshed along with the verdict.
 */
import { Check, RefreshCw, ShieldAlert, ShieldCheck, TriangleAlert } from 'lucide-react';
import type { AdminOverview } from '#contract/installation/adminRecords.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { formatCount } from '#core/text/format.ts';
import { getServerTime } from '#core/time/serverTime.ts';
import { useClock } from '#core/time/useClock.ts';
import { Button } from '#ui/controls/Button.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { adminApi } from '../../adminApi.ts';
import type { AdminNavCounts, AdminTarget } from '../../console/sections.ts';
import { ActionButton } from '../../parts/ActionButton.tsx';
import { AdminEmptyState } from '../../parts/AdminEmptyState.tsx';
import { BarChart } from '../../parts/Charts.tsx';
import { EventList } from '../../parts/EventList.tsx';
import { LoadedView } from '../../parts/LoadedView.tsx';
import layout from '../../parts/parts.module.css';
import { Section } from '../../parts/Section.tsx';
import { Stats, StatTile } from '../../parts/StatTile.tsx';
import { TabPage } from '../../parts/TabPage.tsx';
import { getToneClass } from '../../parts/tone.ts';
import { useOnData } from '../../parts/useOnData.ts';
import type { AdminCall } from '../../session/adminSession.ts';
import { formatRelativeInside, utcDayLabel } from '../../words/formats.ts';
import { LiveStrip } from '../live/LiveStrip.tsx';
import styles from './overview.module.css';
import { StorageCard } from './StorageCard.tsx';
import { getBreachSigns, getTasks, getVerdict } from './verdict.ts';

/**
 * The strip of live numbers gets peek, while the overview and the storage card use run. Keep them
 * apart when adding a part.
 */
type OverviewTabProps = {
  readonly run: AdminCall;
  readonly peek: AdminCall;
  go(target: AdminTarget): void;
  /**
   * Reports the numbers of open reports and flagged files, so the parent can show them outside
   * this tab.
   */
  onCounts(counts: AdminNavCounts): void;
};

export function OverviewTab({ run, peek, go, onCounts }: OverviewTabProps) {
  // The time is taken after the answer has arrived, because the spread with its await is evaluated
  // first. The verdict uses it to say how long ago the check was.
  const overview = useLoaded('overview', {
    load: async () => ({ ...(await run(adminApi.adminOverview)), loadedAt: getServerTime() }),
  });
  // Passes the counts on from the data already loaded, so they need no request of their own.
  useOnData(overview.data, ({ openReports, attention }) =>
    onCounts({ reports: openReports, files: attention.flaggedFiles }),
  );
  // The live strip sits inside the loaded view, so its polling starts only once the overview is
  // there.
  return (
    <TabPage>
      <LoadedView from={overview}>
        {data => (
          <>
            <Verdict overview={data} loadedAt={data.loadedAt} onCheck={overview.reload} go={go} />
            <LiveStrip peek={peek} onOpen={() => go({ tab: 'live' })} />
            <Totals overview={data} go={go} />
            <Details run={run} overview={data} go={go} />
          </>
        )}
      </LoadedView>
    </TabPage>
  );
}

/**
 * Common to the parts below. They describe where to go with a target and leave the switch of tabs
 * to the parent.
 */
type PartProps = { readonly overview: AdminOverview; go(target: AdminTarget): void };

/**
 * Lays out the two columns under the totals. The admin call is needed only for the storage card.
 */
function Details({ run, overview, go }: PartProps & Pick<OverviewTabProps, 'run'>) {
  const { alerts, recentActions, attention, days } = overview;
  // The text of a task is also its React key, so two tasks must not have the same text. An action
  // is a pair of button label and target, and a task without one is shown as plain text.
  const waiting = getTasks(overview);
  // At most five alerts are shown here, and the button to the full list appears only if there are
  // some. The totals under the tasks are for information and are shown even when nothing is
  // waiting.
  return (
    <div className={layout.columns}>
      <div>
        <SignInCharts days={days} />
        <Section
          title="Latest alerts"
          end={
            alerts.length > 0 && (
              <Button
                kind="quiet"
                size="small"
                onClick={() => go({ tab: 'events', events: { filter: 'alerts' } })}
              >
                All alerts
              </Button>
            )
          }
        >
          {alerts.length > 0 ? (
            <EventList events={alerts.slice(0, 5)} />
          ) : (
            <AdminEmptyState
              icon={<ShieldCheck />}
              tone="ok"
              title="No alerts"
              hint="Password guessing, MFA lockouts, message floods, the owner signing in from a new address and blocked console access show up here."
            />
          )}
        </Section>
        <StorageCard run={run} />
      </div>
      <div>
        <Signs overview={overview} go={go} />
        <Section title="Needs attention">
          {waiting.length === 0 && (
            <p className={styles.nothing}>
              Nothing waiting. Reports, flagged files, accounts without MFA and paused sign-ups show up here.
            </p>
          )}
          <ul className={styles.tasks}>
            {waiting.map(({ text, tone, action }) => (
              <li key={text}>
                <span className={joinClasses('grow', getToneClass(tone))}>{text}</span>
                {action && (
                  <Button size="small" onClick={() => go(action[1])}>
                    {action[0]}
                  </Button>
                )}
              </li>
            ))}
          </ul>
          <p className={styles.totals}>
            {formatCount(attention.servers, 'server')} ·{' '}
            {formatCount(attention.activeInvites, 'active invite')} ·{' '}
            {formatCount(attention.blockedAddresses, 'blocked address', 'blocked addresses')}
          </p>
        </Section>
        <Section
          title="Recent console actions"
          end={
            <Button
              kind="quiet"
              size="small"
              onClick={() => go({ tab: 'events', events: { filter: 'actions' } })}
            >
              All
            </Button>
          }
        >
          <EventList compact events={recentActions} />
        </Section>
      </div>
    </div>
  );
}

/**
 * Shows the verdict on the break-in signs and when they were last checked. The load time comes in
 * separately because it is not part of the overview type.
 */
function Verdict({
  overview,
  loadedAt,
  onCheck,
  go,
}: PartProps & { readonly loadedAt: number; onCheck(): Promise<void> }) {
  // Updates the text that says how long ago the last check was.
  useClock();
  // The tone also picks the class from the style sheet, so a new tone needs a class with the same
  // name.
  const { tone, title } = getVerdict(overview.breach);
  // Only 'ok' gets the shield with the check mark. Any other tone shows the alert shield.
  const Shield = tone === 'ok' ? ShieldCheck : ShieldAlert;
  // Only the heading is a live region. Screen readers announce a changed verdict, but not the time
  // text each time it is updated.
  return (
    <section className={joinClasses(styles.verdict, styles[tone])} aria-label="Break-in verdict">
      <Shield />
      <div className="grow">
        <h2 className="heading" aria-live="polite">
          {title}
        </h2>
        <p>
          Last 7 days of console access, unlocks, sign-ins and blocked addresses. Checked{' '}
          {formatRelativeInside(loadedAt)}.
        </p>
      </div>
      <span>
        <ActionButton kind="quiet" icon={<RefreshCw />} label="Check again" act={onCheck} />
        <Button onClick={() => go({ tab: 'events', events: { filter: 'breach' } })}>Show all</Button>
      </span>
    </section>
  );
}

/**
 * Each tile opens the tab that explains its number, with a matching filter where one is set.
 */
function Totals({ overview: { users, lastDay, openReports, attention }, go }: PartProps) {
  // The number of disabled accounts turns into a word at zero: 0 gives 'none disabled' and 3 gives
  // '3 disabled'. Most tiles have no tone at zero, but the one for missing MFA turns 'ok', since
  // zero is the goal there.
  return (
    <Stats>
      <StatTile
        label="Accounts"
        value={users.all}
        sub={`+${users.newThisWeek} this week`}
        onClick={() => go({ tab: 'users' })}
      />
      <StatTile
        label="Online now"
        value={users.online}
        sub={`${users.disabled || 'none'} disabled`}
        tone={users.online > 0 ? 'ok' : undefined}
        onClick={() => go({ tab: 'users', users: 'online' })}
      />
      <StatTile
        label="Sign-ins today"
        value={lastDay.signIns}
        sub={`${lastDay.failedSignIns} failed`}
        tone={lastDay.failedSignIns > 0 ? 'warn' : undefined}
        onClick={() => go({ tab: 'events', events: { filter: 'signins' } })}
      />
      <StatTile
        label="Alerts today"
        value={lastDay.alerts}
        sub={`${lastDay.uploadProblems} upload problems`}
        tone={lastDay.alerts > 0 ? 'bad' : undefined}
        onClick={() => go({ tab: 'events', events: { filter: 'alerts' } })}
      />
      <StatTile
        label="Open reports"
        value={openReports}
        sub={`${attention.flaggedFiles} flagged files`}
        tone={openReports > 0 ? 'bad' : undefined}
        onClick={() => go({ tab: 'reports' })}
      />
      <StatTile
        label="Without MFA"
        value={users.noMfa}
        sub={`of ${users.all} accounts`}
        tone={users.noMfa > 0 ? 'warn' : 'ok'}
        onClick={() => go({ tab: 'users', users: 'no-mfa' })}
      />
    </Stats>
  );
}

/**
 * Draws three charts over the same days. The days must come oldest first and end with today,
 * because the axis takes its left label from the first day and calls the right end 'Today'.
 */
function SignInCharts({ days }: Pick<AdminOverview, 'days'>) {
  const labels = days.map(({ date }) => utcDayLabel(date));
  // The labels and axis are shared so the charts line up day by day. Without any days the left
  // label is empty. The const assertion keeps the axis a pair instead of a plain array.
  const shared = { labels, axis: [labels[0] ?? '', 'Today'] } as const;
  return (
    <Section title="Activity" sub="Last 14 days (UTC)">
      <div className={layout.charts}>
        <BarChart {...shared} title="Sign-ins" values={days.map(({ signIns }) => signIns)} />
        <BarChart
          {...shared}
          title="Failed sign-ins"
          tone="amber"
          values={days.map(({ failed }) => failed)}
        />
        <BarChart {...shared} title="New accounts" tone="violet" values={days.map(({ joined }) => joined)} />
      </div>
    </Section>
  );
}

/**
 * A sign with a count of 0 gets a check mark, the word 'None' and a disabled button, since there
 * are no events to open. With a count of 3 it shows a warning triangle and '3 · last' with the
 * time, and a click opens the events under that sign's own filter. The last time is formatted only
 * when there is something to count.
 */
const Signs = ({ overview, go }: PartProps) => (
  <Section title="Break-in check" sub="7 days">
    <div className={styles.signs}>
      {getBreachSigns(overview.breach).map(({ type, label, hint, filter, count, last, tone }) => (
        <button
          key={type}
          type="button"
          disabled={count === 0}
          data-tip={hint}
          className={tone && styles[tone]}
          onClick={() => go({ tab: 'events', events: { filter } })}
        >
          <i aria-hidden="true">
            {count === 0 ? <Check className="icon-tiny" /> : <TriangleAlert className="icon-tiny" />}
          </i>
          <span className="grow">
            <b className="truncate">{label}</b>
            <small>{count === 0 ? 'None' : `${count} · last ${formatRelativeInside(last)}`}</small>
          </span>
        </button>
      ))}
    </div>
  </Section>
);
