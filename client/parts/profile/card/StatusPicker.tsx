import { ChevronDown } from 'lucide-react';
import { useState } from 'react';
import { STATUS_OPTIONS } from '#core/people/profileExtras.ts';
import { useAuth } from '#core/session/auth.ts';
import { Button } from '#ui/controls/Button.tsx';
import { StatusDot } from '#ui/people/StatusDot.tsx';
import { StatusMenu } from '../StatusMenu.tsx';
import styles from './profileCard.module.css';

/** How others see the user, for their own card. */
export function StatusPicker() {
  const chosen = useAuth(({ user }) => user?.status);
  const [menuAt, setMenuAt] = useState<Element | null>(null);
  const { value, label } = STATUS_OPTIONS.find(option => option.value === chosen) ?? STATUS_OPTIONS[0];
  return (
    <>
      <Button
        className={styles.status}
        aria-haspopup="menu"
        aria-expanded={menuAt !== null}
        onClick={event => setMenuAt(menuAt ? null : event.currentTarget)}
      >
        <span aria-hidden="true">
          <StatusDot status={value} label={label} />
        </span>
        <span className="grow">{label}</span>
        <ChevronDown className="s" />
      </Button>
      {menuAt && <StatusMenu at={menuAt} onClose={() => setMenuAt(null)} />}
    </>
  );
}
