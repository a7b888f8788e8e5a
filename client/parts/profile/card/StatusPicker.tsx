/*
 * Shows the user's own status on a button that opens a menu of the statuses to choose from. The
 * shown status comes from the session store, while a choice goes to the presence store, so the
 * button changes only when the session's user does. A failed change appears as an error line below
 * the button.
 */
import { ChevronDown } from 'lucide-react';
import { useState } from 'react';
import type { ChosenStatus } from '#contract/people/session.ts';
import { ALWAYS_RUN, useAction } from '#core/actions/useAction.ts';
import { usePresence } from '#core/people/presence.ts';
import { STATUS_OPTIONS } from '#core/people/profileExtras.ts';
import { useAuth } from '#core/session/auth.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { StatusDot } from '#ui/people/StatusDot.tsx';
import styles from './profileCard.module.css';

type Option = (typeof STATUS_OPTIONS)[number];

/**
 * Hidden from screen readers, because the label stands beside the dot as text.
 */
const Dot = ({ value, label }: Option) => (
  <span className={styles.statusDot} aria-hidden="true">
    <StatusDot status={value} label={label} />
  </span>
);

export function StatusPicker() {
  const status = useAuth(({ user }) => user?.status);
  const { error, run } = useAction();
  // Both the open state and the anchor: null means closed, otherwise it is the button beside which
  // the menu is placed.
  const [menuAt, setMenuAt] = useState<Element | null>(null);
  const choose = (status: ChosenStatus) =>
    run({ errorText: 'Could not change your status.', changed: ALWAYS_RUN }, () =>
      usePresence.getState().setStatus(status),
    );
  // Falls back to the first option if there is no user or the status isn't in the list. The result
  // is an element of `STATUS_OPTIONS` itself, which is why the menu can find the checked item with
  // `===`.
  const chosen = STATUS_OPTIONS.find(({ value }) => value === status) ?? STATUS_OPTIONS[0];
  return (
    <>
      <Button
        className={styles.status}
        aria-haspopup="menu"
        aria-expanded={menuAt !== null}
        onClick={event => setMenuAt(menuAt ? null : event.currentTarget)}
      >
        <Dot {...chosen} />
        <span className="grow">{chosen.label}</span>
        <ChevronDown className="icon-small" />
      </Button>
      {error && <OutcomeLine isError text={error} />}
      {menuAt && (
        <Menu at={menuAt} label="Status" onClose={() => setMenuAt(null)}>
          {STATUS_OPTIONS.map(option => (
            <MenuItem
              key={option.value}
              role="menuitemradio"
              aria-checked={option === chosen}
              icon={<Dot {...option} />}
              onClick={() => choose(option.value)}
            >
              {option.label}
            </MenuItem>
          ))}
        </Menu>
      )}
    </>
  );
}
