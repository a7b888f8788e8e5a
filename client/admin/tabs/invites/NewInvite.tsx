/*
 * Shows a fresh invite code with a button to copy it and one to dismiss it.
 */
import { Ticket } from 'lucide-react';
import { useCopied } from '#core/page/useCopied.ts';
import { Button } from '#ui/controls/Button.tsx';
import styles from './invites.module.css';

/**
 * The parent owns the code. Calling onDone makes it drop the code, which removes this notice, so
 * nothing here has to be reset.
 */
type NewInviteProps = { readonly code: string; onDone(): void };

/** Shows a new invite code. The full code can't be shown again later. */
export function NewInvite({ code, onDone }: NewInviteProps) {
  const { isCopied, copy } = useCopied();
  return (
    <div className={styles.fresh} role="status">
      <Ticket className="icon-large" />
      <p className="grow">
        New sign-up invite: <code>{code}</code> · one use, 7 days. Copy it now: it is only shown in full once.
      </p>
      <Button kind="warm" onClick={() => copy(code)}>
        {isCopied ? 'Copied' : 'Copy'}
      </Button>
      <Button kind="quiet" onClick={onDone}>
        Done
      </Button>
    </div>
  );
}
