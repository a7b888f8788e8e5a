/*
 * Lists the status options as radio items in a menu anchored to an element. A click writes the
 * choice to the presence store, while the checked item is read from the signed-in user, so the
 * mark moves only when that user's status changes. Closing is left to the menu, which receives
 * `onClose`.
 */
import { usePresence } from '#core/people/presence.ts';
import { STATUS_OPTIONS } from '#core/people/profileExtras.ts';
import { useAuth } from '#core/session/auth.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import { StatusDot } from '#ui/people/StatusDot.tsx';
import styles from './marks.module.css';

interface StatusMenuProps {
  at: Element;
  onClose(): void;
}

/** Lets the user choose how others see them. */
export function StatusMenu({ at, onClose }: StatusMenuProps) {
  // Undefined when nobody is signed in.
  const chosen = useAuth(state => state.user?.status);
  return (
    <Menu at={at} label="Status" onClose={onClose}>
      {STATUS_OPTIONS.map(({ value, label }) => (
        <MenuItem
          key={value}
          role="menuitemradio"
          aria-checked={value === chosen}
          icon={
            <span className={styles.dotAlone} aria-hidden="true">
              <StatusDot status={value} label={label} />
            </span>
          }
          onClick={() => usePresence.getState().setStatus(value)}
        >
          {label}
        </MenuItem>
      ))}
    </Menu>
  );
}
