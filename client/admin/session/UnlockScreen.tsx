/*
 * Asks the owner for a password and an authenticator code, and passes the resulting token to the
 * console. An account without multi-factor authentication gets a pointer to its security settings
 * instead of the form. A submit sends both values, empties the code field, and then either hands
 * over the token or, if the form has gone in the meantime, ends the new session.
 */
import { ShieldCheck } from 'lucide-react';
import { useState } from 'react';
import type { AdminStatus } from '#contract/installation/adminRecords.ts';
import { useAction } from '#core/actions/useAction.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { Orbit } from '#ui/pages/Orbit.tsx';
import { adminApi } from '../adminApi.ts';
import { formatDateTime } from '../words/formats.ts';
import styles from './unlock.module.css';

type UnlockScreenProps = {
  readonly status: AdminStatus;
  /** Why the console locked. */
  readonly note: string;
  onUnlocked(token: string): void;
  onOpenSecurity(): void;
};

/**
 * Limits what the code field accepts and also decides when the button is enabled, so the two can't
 * disagree.
 */
const CODE_LENGTH = 6;

const SHIELD = (
  <Orbit className={styles.orbit}>
    <ShieldCheck />
  </Orbit>
);

export const UnlockScreen = (props: UnlockScreenProps) =>
  props.status.mfaEnabled ? (
    <UnlockForm {...props} />
  ) : (
    <div className={styles.unlock}>
      <div>
        {SHIELD}
        <h2 className="heading">Turn on multi-factor authentication first</h2>
        <p>
          The admin console only opens for an owner account that uses an authenticator app. Set it up in
          Account &amp; Security, then come back here.
        </p>
        <Button kind="primary" size="large" onClick={props.onOpenSecurity}>
          Open Account &amp; Security
        </Button>
      </div>
    </div>
  );

function UnlockForm({ status: { lockedUntil }, note, onUnlocked }: UnlockScreenProps) {
  const [password, setPassword] = useState('');
  const [code, setCode] = useState('');
  const { busy, error, isMounted, run } = useAction();
  // Only one message is shown. The error of the latest attempt comes first, then the reason for
  // the lock, and the waiting time only if both are empty.
  const text =
    error ||
    note ||
    (lockedUntil && `Too many wrong attempts. Try again after ${formatDateTime(lockedUntil)}.`);

  const unlock = () =>
    run({}, async () => {
      // A code works only once, whether accepted or refused. Keep the text if the user has already typed the next code.
      const clearCode = () => setCode(now => (now === code ? '' : now));
      // Clears the code after success and failure alike, and a failure still reaches `run`. `code`
      // is the value that was sent, while the updater sees the current field. If 111111 was sent
      // and the field now holds 222222, it stays. If it still holds 111111, it is emptied.
      const { token } = await adminApi.adminUnlock(password, code).finally(clearCode);
      if (isMounted()) onUnlocked(token);
      // The console was closed while it was being unlocked, so end the new session.
      else await adminApi.adminLock(token);
    });
  return (
    <div className={styles.unlock}>
      <form
        onSubmit={event => {
          // Without this, the browser would submit the form itself and load the page anew.
          event.preventDefault();
          void unlock();
        }}
      >
        {SHIELD}
        <h2 className="heading">Unlock the admin console</h2>
        <p>
          Enter your password and a new code from your authenticator app. Recovery codes don't work here. The
          console locks after 10 idle minutes, and always after 30.
        </p>
        <Field
          label="Password"
          type="password"
          autoComplete="current-password"
          required
          autoFocus
          value={password}
          onChange={event => setPassword(event.target.value)}
        />
        <Field
          className={styles.code}
          label="Authenticator code"
          inputMode="numeric"
          autoComplete="one-time-code"
          required
          value={code}
          onChange={event => setCode(event.target.value.replace(/\D/g, '').slice(0, CODE_LENGTH))}
        />
        {text && <OutcomeLine isError text={text} />}
        <Button
          type="submit"
          kind="primary"
          size="large"
          block
          busy={busy && 'Checking…'}
          disabled={!password || code.length !== CODE_LENGTH}
        >
          Unlock
        </Button>
      </form>
    </div>
  );
}
