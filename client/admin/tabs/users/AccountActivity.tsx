/*
 * Draws the activity part of an account's details: a bar chart of messages per day, a list of
 * facts, and the addresses and devices the account was seen with. It keeps no state and loads
 * nothing, because everything comes from the activity record passed in. Clicking an address only
 * reports it through onIp, and the caller decides what to show for it.
 */
import type { AdminAccountActivity } from '#contract/installation/adminRecords.ts';
import { formatCount } from '#core/text/format.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import { BarChart } from '../../parts/Charts.tsx';
import { Facts } from '../../parts/DetailPanel.tsx';
import panel from '../../parts/panel.module.css';
import { deviceLabel } from '../../words/auditWords.ts';
import { formatDateTime, formatRelative, formatRelativeInside, utcDayLabel } from '../../words/formats.ts';

/**
 * onIp receives the address exactly as the record holds it, because it is used to look up events
 * and not just for display.
 */
type AccountActivityProps = { readonly activity: AdminAccountActivity; onIp(ip: string): void };

/** A peak with at least this many messages is highlighted, because nobody types that fast by hand. */
const FAST_PER_MINUTE = 20;

export function AccountActivity({ activity, onIp }: AccountActivityProps) {
  // A peak of 0 reads `None this week`, 19 gives a plain tag, and 20 is the first value that gives
  // a warning tag.
  const { days, messages, directMessages, conversations, lastMessageAt, peakPerMinute } = activity;
  // Labels and bar values are both mapped from days, so they pair up by position. The chart's axis
  // shows the first label on one end and a fixed `Today` on the other, so days has to run from
  // oldest to newest. With no days, the first label falls back to an empty text.
  const labels = days.map(({ date }) => utcDayLabel(date));
  return (
    <>
      <h3 className="heading">Activity, last 30 days</h3>
      <BarChart
        title="Messages sent"
        tone="mint"
        labels={labels}
        values={days.map(day => day.messages)}
        axis={[labels[0] ?? '', 'Today']}
      />
      <Facts
        facts={[
          ['Channel messages', `${messages} in total`],
          ['Direct messages', `${directMessages} in ${formatCount(conversations, 'conversation')}`],
          [
            'Last message',
            <span key="last" data-tip={formatDateTime(lastMessageAt)}>
              {formatRelative(lastMessageAt)}
            </span>,
          ],
          [
            'Fastest minute',
            peakPerMinute === 0 ? (
              'None this week'
            ) : (
              <Tag key="fastest" size="large" kind={peakPerMinute >= FAST_PER_MINUTE ? 'warn' : undefined}>
                {peakPerMinute} in one minute
              </Tag>
            ),
          ],
        ]}
      />
      <h3 className="heading">Addresses</h3>
      {activity.addresses.length === 0 && <p className="hint">None recorded.</p>}
      <ul className={panel.origins}>
        {activity.addresses.map(({ ip, count, last }) => (
          <li key={ip}>
            <button type="button" data-tip="Show everything from this address" onClick={() => onIp(ip)}>
              {ip}
            </button>
            <small>
              {formatCount(count, 'event')} · last {formatRelativeInside(last)}
            </small>
          </li>
        ))}
      </ul>
      <h3 className="heading">Devices</h3>
      {activity.devices.length === 0 && <p className="hint">None recorded.</p>}
      <ul className={panel.origins}>
        {activity.devices.map(({ userAgent, count, last }) => (
          <li key={userAgent} title={userAgent}>
            <span className="truncate">{deviceLabel(userAgent)}</span>
            <small>
              {count} · last {formatRelativeInside(last)}
            </small>
          </li>
        ))}
      </ul>
    </>
  );
}
