/*
 * Shows what floats above the page or reports something: menus, popovers, toasts, banners, empty
 * hints and loading placeholders. Menus, popovers and the toast appear twice, once drawn in place
 * for a steady look and once opened by a button. The open ones depend on state in their component,
 * which holds either an anchor or a flag, and they are unmounted when it is cleared.
 */
import {
  BellOff,
  CalendarPlus,
  CheckCheck,
  CircleAlert,
  Info,
  Settings,
  Trash2,
  UserPlus,
  Wifi,
  X,
} from 'lucide-react';
import { type MouseEvent, useState } from 'react';
import { Button } from '../controls/Button.tsx';
import { IconButton } from '../controls/IconButton.tsx';
import { Menu, MenuItem } from '../layers/Menu.tsx';
import { Popover } from '../layers/Popover.tsx';
import type { Anchor } from '../layers/usePlacement.ts';
import { Banner } from '../notices/Banner.tsx';
import { EmptyHint } from '../notices/EmptyHint.tsx';
import { NoteLine } from '../notices/NoteLine.tsx';
import { Skeleton } from '../notices/Skeleton.tsx';
import { Toast, ToastStack } from '../notices/Toast.tsx';
import { Avatar } from '../people/Avatar.tsx';
import { Card } from '../rows/Card.tsx';
import { SectionLabel } from '../rows/SectionLabel.tsx';
import { theo } from './people.ts';
import { Section } from './Section.tsx';

/**
 * Used both in the drawn menu and in the one that opens, so the two can't drift apart. The items
 * have no handlers and do nothing of their own here.
 */
const menuItems = (
  <>
    <SectionLabel>The Back Porch</SectionLabel>
    <MenuItem icon={<CheckCheck />}>Mark as Read</MenuItem>
    <hr />
    <MenuItem icon={<UserPlus />}>Invite People</MenuItem>
    <MenuItem icon={<BellOff />}>Mute Server</MenuItem>
    <hr />
    <MenuItem icon={<Settings />}>Server Settings</MenuItem>
    <MenuItem icon={<CalendarPlus />}>Create Event</MenuItem>
    <MenuItem icon={<Trash2 />} danger>
      Delete Server
    </MenuItem>
  </>
);

/**
 * Content for the drawn popover and the opened one. The figures are fixed samples and are not
 * measured.
 */
const connection = (
  <>
    <b className="heading">Connected</b>
    <dl className="kit-list">
      <dt>Ping</dt>
      <dd>24 ms</dd>
      <dt>Packet loss</dt>
      <dd>0.1 %</dd>
      <dt>Jitter</dt>
      <dd>3 ms</dd>
      <dt>Route</dt>
      <dd>Direct</dd>
    </dl>
    <Button size="small" block>
      Copy diagnostics
    </Button>
  </>
);

/**
 * One state holds both whether the menu is open and where. Undefined is closed, an element places
 * the menu at the button, and a point places it at the pointer. A left click toggles, while a
 * right click sets a new point even if the menu is already open.
 */
export function Menus() {
  const [menuAt, setMenuAt] = useState<Anchor>();
  const openAtPointer = (event: MouseEvent) => {
    // Keeps the browser's own context menu from appearing together with this one.
    event.preventDefault();
    setMenuAt({ x: event.clientX, y: event.clientY });
  };
  return (
    <Section title="Menu">
      <div className="float menu">{menuItems}</div>
      <div className="kit-row">
        <Button
          onContextMenu={openAtPointer}
          onClick={({ currentTarget }) => setMenuAt(open => (open ? undefined : currentTarget))}
        >
          Open, or right-click
        </Button>
      </div>
      {menuAt && (
        <Menu at={menuAt} label="The Back Porch" onClose={() => setMenuAt(undefined)}>
          {menuItems}
        </Menu>
      )}
    </Section>
  );
}

/**
 * Toggles like the button in Menus. The click handler takes currentTarget out of the event at
 * once, because React clears that field after the handler and the state updater may run later.
 */
export function Popovers() {
  const [at, setAt] = useState<Anchor>();
  return (
    <Section title="Popover and tip">
      <div className="float popover">{connection}</div>
      <div className="kit-row">
        <span className="tip">Pinned messages</span>
        <Button onClick={({ currentTarget }) => setAt(open => (open ? undefined : currentTarget))}>
          Open
        </Button>
      </div>
      {at && (
        <Popover at={at} label="Connection" onClose={() => setAt(undefined)}>
          {connection}
        </Popover>
      )}
    </Section>
  );
}

/**
 * The button sets the flag and the cross in the toast clears it. The toast drawn in place has the
 * same cross, so it dismisses the floating copy but stays on the page itself.
 */
export function Notices() {
  const [floating, setFloating] = useState(false);
  // Built once per render and placed up to twice below: always in the row, and in the stack while
  // floating is true.
  const toast = (
    <Toast
      picture={<Avatar {...theo} size={44} />}
      overline="PLAY TOGETHER"
      title="Theo is playing Paper Harbor"
      text="You play it too"
      end={
        <IconButton label="Dismiss game notification" onClick={() => setFloating(false)}>
          <X className="icon-small" />
        </IconButton>
      }
    />
  );
  return (
    <Section title="Toast and banners" wide>
      <div className="kit-row">
        {toast}
        <Button onClick={() => setFloating(true)}>Float in</Button>
      </div>
      <div className="stack">
        <Banner
          icon={<Info />}
          end={
            <IconButton label="Close announcement">
              <X className="icon-small" />
            </IconButton>
          }
        >
          Server update tonight at eleven.
        </Banner>
        <Banner level="warn" icon={<Wifi />}>
          Reconnecting…
        </Banner>
        <Banner
          level="error"
          icon={<CircleAlert />}
          end={
            <Button size="small" kind="quiet">
              Retry
            </Button>
          }
        >
          Upload failed.
        </Banner>
        <NoteLine text="Your den is open." />
        <NoteLine text="That name is taken." isError />
      </div>
      {floating && <ToastStack label="Friend activity notifications">{toast}</ToastStack>}
    </Section>
  );
}

/**
 * Two ways to fill a place without content: a hint with something to do next, and a skeleton while
 * data is on its way.
 */
export const Waiting = () => (
  <Section title="Empty and loading">
    <Card>
      <EmptyHint emoji="🌙" text="All quiet. Start a voice room and your friends will see it here.">
        <Button>Open The Back Porch</Button>
      </EmptyHint>
    </Card>
    <Skeleton rows={2} />
  </Section>
);
