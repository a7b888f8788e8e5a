/*
 * Shows how much the installation was used in the last 7, 30 or 90 days, with totals, charts and
 * rankings. The tab loads one report for the chosen range, and everything below it draws from that
 * report without further requests. The rankings rely on the order in which the report lists its
 * entries, because the first entry sets the scale for the bars. Clicking a person in the bursts or
 * the most active people passes the id up through `onUser`.
 */
import { Activity, Hash, ShieldCheck, Users } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import type { AdminActivityReport } from '#contract/installation/adminRecords.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { formatCount, padTwoDigits } from '#core/text/format.ts';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { adminApi } from '../../adminApi.ts';
import { AdminEmptyState } from '../../parts/AdminEmptyState.tsx';
import { BarChart, Meter } from '../../parts/Charts.tsx';
import { FaceButton, ServerFace } from '../../parts/Face.tsx';
import { LoadedView } from '../../parts/LoadedView.tsx';
import layout from '../../parts/parts.module.css';
import { Section } from '../../parts/Section.tsx';
import { Stats, StatTile } from '../../parts/StatTile.tsx';
import { TabHead, TabPage } from '../../parts/TabPage.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import { formatBytes, formatRelativeInside, utcDayLabel } from '../../words/formats.ts';
import styles from './activity.module.css';

/**
 * Kept as text because it is the value of the range control. It becomes a number only when the
 * report is requested.
 */
type Range = '7' | '30' | '90';

/**
 * `as const` keeps the values as literal types, so they fit `Range` instead of widening to any
 * string.
 */
const RANGES = [
  ['7', '7 days'],
  ['30', '30 days'],
  ['90', '90 days'],
] as const;

/**
 * The position is the hour, so entry 9 is `09:00 UTC`. The report's `hours` have to follow the
 * same order for the chart's labels to fit.
 */
const HOUR_LABELS = Array.from({ length: 24 }, (_, hour) => `${padTwoDigits(hour)}:00 UTC`);

/** Peaks with at least this many messages per minute are marked as bad, not only as a warning. */
const FLOOD_PER_MINUTE = 30;

type ActivityTabProps = { readonly run: AdminCall; onUser(id: string): void };

/** Statistics about how much the installation is used. Shows no content. */
export function ActivityTab({ run, onUser }: ActivityTabProps) {
  const [range, setRange] = useState<Range>('30');
  // The range goes both to `useLoaded` and to the endpoint, so a new choice asks for a new report.
  // The request uses `run`, so a successful answer also restarts the console's idle time.
  const activity = useLoaded(range, {
    load: () => run(token => adminApi.adminActivity(token, Number(range))),
    lingers: true,
  });
  return (
    <TabPage isEarlier={activity.isEarlier}>
      <TabHead
        title="Message activity"
        text="Counts only. The console never shows what people wrote or who talks to whom in DMs."
      >
        <Segmented label="Range" value={range} onChange={setRange} choices={RANGES} />
      </TabHead>
      <LoadedView from={activity}>{report => <Report report={report} onUser={onUser} />}</LoadedView>
    </TabPage>
  );
}

type ReportProps = { readonly report: AdminActivityReport; onUser(id: string): void };

function Report({ report, onUser }: ReportProps) {
  const { totals, days, hours } = report;
  // Averages over the days in the report, not over the chosen range. 1,000 messages in 30 days
  // give `33 a day`, and 10 give `0 a day` because of rounding. A report without days gives 0
  // instead of dividing by zero.
  const formatPerDay = (total: number) =>
    `${days.length ? Math.round(total / days.length).toLocaleString() : 0} a day`;
  // The extra 0 covers an empty list, for which `Math.max` would return minus infinity. A result
  // of 0 is shown as no messages, because `indexOf` would otherwise name midnight as the peak. If
  // two hours are equally busy, the earlier one is named.
  const busiest = Math.max(0, ...hours);
  return (
    <>
      <Stats>
        <StatTile label="Channel messages" value={totals.messages} sub={formatPerDay(totals.messages)} />
        <StatTile
          label="Direct messages"
          value={totals.directMessages}
          sub={formatPerDay(totals.directMessages)}
        />
        <StatTile
          label="Active people"
          value={totals.activeUsers}
          sub="sent at least one message"
          tone={totals.activeUsers > 0 ? 'ok' : undefined}
        />
        <StatTile label="Uploads" value={totals.uploads} sub={formatBytes(totals.uploadBytes)} />
        <StatTile label="New accounts" value={totals.joined} sub={`${totals.newServers} new servers`} />
      </Stats>
      <EveryDay report={report} />
      <div className="card">
        <BarChart
          tall
          lightsPeak
          title="Busiest hours of the day (UTC)"
          labels={HOUR_LABELS}
          values={hours}
          axis={['00:00', '23:00']}
          total={busiest > 0 ? `Peak ${padTwoDigits(hours.indexOf(busiest))}:00` : 'No messages'}
        />
      </div>
      <div className={layout.halves}>
        <div>
          <BusyServers report={report} />
          <BusyChannels report={report} />
        </div>
        <div>
          <Bursts report={report} onUser={onUser} />
          <BusyPeople report={report} onUser={onUser} />
        </div>
      </div>
    </>
  );
}

/**
 * Draws one chart for each daily count. Active people get their total from the report, because
 * adding up the days would count somebody who wrote on three days three times.
 */
function EveryDay({ report: { days, totals } }: Pick<ReportProps, 'report'>) {
  const labels = days.map(({ date }) => utcDayLabel(date));
  // Every chart uses the same labels, so the values have to keep the order of `days`. The axis
  // names only its two ends, which requires the days to run from the oldest to today. Without
  // days, the left end stays blank.
  const shared = { labels, axis: [labels[0] ?? '', 'Today'] } as const;
  return (
    <Section title="Every day" sub="UTC days">
      <div className={layout.charts}>
        <BarChart {...shared} title="Channel messages" values={days.map(({ messages }) => messages)} />
        <BarChart
          {...shared}
          title="Direct messages"
          tone="violet"
          values={days.map(({ directMessages }) => directMessages)}
        />
        <BarChart
          {...shared}
          title="Active people"
          tone="mint"
          values={days.map(({ activeUsers }) => activeUsers)}
          total={`${totals.activeUsers} different`}
        />
        <BarChart {...shared} title="Uploads" tone="amber" values={days.map(({ uploads }) => uploads)} />
        <BarChart {...shared} title="New accounts" tone="violet" values={days.map(({ joined }) => joined)} />
        <BarChart
          {...shared}
          title="New servers"
          tone="mint"
          values={days.map(({ newServers }) => newServers)}
        />
      </div>
    </Section>
  );
}

type RankedProps = {
  readonly face: ReactNode;
  readonly name: ReactNode;
  readonly detail: string;
  /** Shown as a number, and as a bar in proportion to `max`. */
  readonly value: number;
  /**
   * The value that stands for a full bar. The lists below pass the value of their first entry.
   */
  readonly max: number;
};

/**
 * One line of a ranking. The exact number stands next to the bar, because small values are hard to
 * tell apart by length.
 */
const Ranked = ({ face, name, detail, value, max }: RankedProps) => (
  <li>
    {face}
    <span className="grow">
      <b className="truncate">{name}</b>
      {detail}
    </span>
    <Meter value={value} max={max} />
    <span className={styles.value}>{value.toLocaleString()}</span>
  </li>
);

/**
 * Expects the busiest server first. With 200 and 50 messages, `max` is 200 and the second bar
 * stands for a quarter. In another order, a value could exceed `max`.
 */
const BusyServers = ({ report: { topServers } }: Pick<ReportProps, 'report'>) => (
  <Section title="Busiest servers" sub="channel messages">
    {topServers.length === 0 && <AdminEmptyState icon={<Activity />} title="No channel messages yet" />}
    <ol className={styles.ranking}>
      {topServers.map(({ id, name, iconUrl, members, messages }) => (
        <Ranked
          key={id}
          face={<ServerFace name={name} url={iconUrl} />}
          name={name}
          detail={formatCount(members, 'member')}
          value={messages}
          max={topServers[0]?.messages ?? 0}
        />
      ))}
    </ol>
  </Section>
);

/**
 * Works like the ranking of servers, with the first channel as the scale. Channels have no
 * picture, so a number sign takes its place, hidden from screen readers because it adds nothing to
 * the name.
 */
const BusyChannels = ({ report: { topChannels } }: Pick<ReportProps, 'report'>) => (
  <Section title="Busiest channels">
    {topChannels.length === 0 && <AdminEmptyState icon={<Hash />} title="No channel messages yet" />}
    <ol className={styles.ranking}>
      {topChannels.map(({ id, name, server, messages }) => (
        <Ranked
          key={id}
          face={
            <span className={styles.channel} aria-hidden="true">
              #
            </span>
          }
          name={name}
          detail={server}
          value={messages}
          max={topChannels[0]?.messages ?? 0}
        />
      ))}
    </ol>
  </Section>
);

/**
 * Lists people who sent many messages within a minute. The report decides from which rate a minute
 * counts, and the constant above only decides the colour: a peak of 29 is a warning and 30 is bad.
 * The hint writes out that 30 as text, so it has to change together with the constant.
 */
const Bursts = ({ report: { bursts, burstPerMinute }, onUser }: ReportProps) => (
  <Section title="Message bursts" sub={`7 days · ${burstPerMinute}+ a minute`}>
    {bursts.length === 0 && (
      <AdminEmptyState
        icon={<ShieldCheck />}
        tone="ok"
        title="No bursts"
        hint={`Nobody sent ${burstPerMinute} or more messages in one minute. 30 in a minute raises an alert right away.`}
      />
    )}
    <ol className={styles.ranking}>
      {bursts.map(({ user, minutes, last, peak }) => (
        <li key={user.id}>
          <FaceButton person={user} onUser={onUser} />
          <span className="grow">
            <b className="truncate">{user.displayName}</b>
            {formatCount(minutes, 'minute')}, last {formatRelativeInside(last)}
          </span>
          <Tag size="large" kind={peak >= FLOOD_PER_MINUTE ? 'bad' : 'warn'}>
            {peak} in a minute
          </Tag>
        </li>
      ))}
    </ol>
  </Section>
);

/**
 * Ranks people by channel messages and DMs together, while the detail line keeps the two apart.
 * The picture is a button that opens the account, but the name beside it is plain text.
 */
function BusyPeople({ report: { topSenders }, onUser }: ReportProps) {
  // Only the first sum is used, as the scale for all bars, so the report has to list the largest
  // sum first. Somebody with 40 channel messages and 10 DMs counts as 50. An empty list has no
  // first sum, hence the fallback to 0 below.
  const sums = topSenders.map(({ messages, directMessages }) => messages + directMessages);
  return (
    <Section title="Most active people" sub="channels · DMs">
      {topSenders.length === 0 && <AdminEmptyState icon={<Users />} title="Nobody has sent anything yet" />}
      <ol className={styles.ranking}>
        {topSenders.map(({ user, bot, messages, directMessages }) => (
          <Ranked
            key={user.id}
            face={<FaceButton person={user} onUser={onUser} />}
            name={
              <>
                {user.displayName} {bot && <Tag>Bot</Tag>}
              </>
            }
            detail={`${messages.toLocaleString()} in channels · ${directMessages.toLocaleString()} DMs`}
            value={messages + directMessages}
            max={sums[0] ?? 0}
          />
        ))}
      </ol>
    </Section>
  );
}
