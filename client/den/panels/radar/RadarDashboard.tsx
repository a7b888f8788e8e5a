/*
 * Shows a window with a column of tabs on the left-hand `nav` and the chosen section beside it.
 * All content comes in through `data`; the only state kept here is the open tab. The totals at the
 * top and the counts on the tabs are worked out from the same data, so they agree. `RadarSection`
 * draws the list for the tab, while lost connections and errors are reported above it, whichever
 * tab is open.
 */
import { X } from 'lucide-react';
import { useId, useRef, useState } from 'react';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { getKeys } from '#rules/keys.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import { Count } from '#ui/marks/Count.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import { RowItem } from '#ui/rows/RowItem.tsx';
import styles from './dashboard.module.css';
import { RadarSection, type RadarTab } from './RadarSection.tsx';
import type { RadarPerson } from './radar.ts';
import type { RadarData } from './useRadarData.ts';

/**
 * The type demands an entry for each `RadarTab`, so a new tab without an icon and heading doesn't
 * compile. The key itself is the text on the button, and `heading` is the longer title above the
 * section.
 */
const TABS: Readonly<Record<RadarTab, { readonly icon: string; readonly heading: string }>> = {
  Friends: { icon: '👥', heading: 'Friends online' },
  Activity: { icon: '⚡', heading: "What everyone's up to" },
  Messages: { icon: '💬', heading: 'Recent messages' },
  'Live rooms': { icon: '🎙', heading: 'Live voice rooms' },
};
const TAB_NAMES = getKeys(TABS);

type RadarDashboardProps = { readonly data: RadarData; onClose(): void };

/** Shows the den owner's friends, messages and live rooms in a window. */
export default function RadarDashboard({ data, onClose }: RadarDashboardProps) {
  // Gives the layer hook access to the dialog element. The element has a `tabIndex` of -1, so
  // scripts can focus it but the Tab key skips it.
  const panel = useRef<HTMLDivElement>(null);
  // The selector matches the close button, the only button in the header. Adding another one
  // before it would change which element it finds first.
  useLayer(panel, { onClose, focusFirst: 'header button' });
  // Links the dialog to its visible heading, which gives the dialog its accessible name. A
  // generated ID can't clash with another one on the page.
  const titleId = useId();
  // Also names the scrollable section, through its `aria-label`.
  const [tab, setTab] = useState<RadarTab>('Friends');
  const { connected, people, error, retry } = data;
  // Adds up the counts of all conversations: 2 and 3 give 5, and no entries give 0 because of the
  // start value. The sum can exceed what the Messages tab shows, as that list is cut to its first
  // few conversations.
  const unread = Object.values(data.unread).reduce((sum, count) => sum + count, 0);
  // The number of live rooms reads `--` while data loads or after an error, because 0 would claim
  // that there are none. Only Friends and Messages pass a count to their tab; for the other two
  // the expression is false and React draws nothing. A click on the backdrop closes the window
  // just like the button does.
  return (
    <Overlay>
      <div className="modal">
        <div className={`scrim ${styles.backdrop}`} onClick={onClose} aria-hidden="true" />
        <div
          ref={panel}
          className={`float ${styles.dashboard}`}
          role="dialog"
          aria-modal="true"
          aria-labelledby={titleId}
          tabIndex={-1}
        >
          <header>
            <span className={styles.lights} aria-hidden="true" />
            <span className={styles.caption}>◉ Quorvel · Radar</span>
            <span className={styles.address} aria-hidden="true">
              <i />
              <span className="truncate">quorvel.home/my-room/radar</span>
            </span>
            <IconButton label="Close dashboard" data-tip="Close (Esc)" onClick={onClose}>
              <X />
            </IconButton>
          </header>
          <nav aria-label="Dashboard sections">
            <span className="overline">MY ROOM / PERSONAL DESKTOP</span>
            <h2 className="heading" id={titleId}>
              Your social radar
            </h2>
            <Sweep people={people} />
            {TAB_NAMES.map(name => (
              <RowItem
                key={name}
                icon={<i aria-hidden="true">{TABS[name].icon}</i>}
                end={
                  (name === 'Messages' && <Count n={unread} />) ||
                  (name === 'Friends' && <Count n={people.length} calm />)
                }
                aria-pressed={name === tab}
                aria-current={name === tab || undefined}
                onClick={() => setTab(name)}
              >
                {name}
              </RowItem>
            ))}
            <p className="hint">A little window into your world. Only visible to you.</p>
          </nav>
          <div className={styles.main}>
            <p className={styles.sums}>
              <Sum of={people.length} what="friends online" />
              <Sum of={error || data.loading ? '--' : data.rooms.length} what="live rooms" />
              <Sum of={unread} what="unread messages" />
            </p>
            {!connected && (
              <p className={styles.state} role="status">
                Reconnecting... Live presence and activities are temporarily unavailable.
              </p>
            )}
            {error && <Failure text={error} onRetry={retry} />}
            <section
              className="scroll"
              aria-label={tab}
              // biome-ignore lint/a11y/noNoninteractiveTabindex: lets people scroll by keyboard
              tabIndex={0}
            >
              <h3 className="heading">{TABS[tab].heading}</h3>
              <RadarSection tab={tab} data={data} />
            </section>
            <footer>Live updates from Home. No need to leave your room.</footer>
          </div>
        </div>
      </div>
    </Overlay>
  );
}

/**
 * Accepts a string as well, for the `--` that stands in for an unknown number.
 */
const Sum = ({ of, what }: { of: number | string; what: string }) => (
  <span>
    <b className="heading">{of}</b> {what}
  </span>
);

/** A radar picture with the friends who are online. */
const Sweep = ({ people }: { people: readonly RadarPerson[] }) => (
  <span className={styles.sweep} aria-hidden="true">
    {people.slice(0, 4).map(person => (
      <Avatar key={person.id} {...getAvatarProps(person)} size={22} />
    ))}
  </span>
);
