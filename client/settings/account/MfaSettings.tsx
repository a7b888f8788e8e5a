/*
 * Draws one section whose content follows the values from useMfa. Without state it shows the
 * loading text or the error. With MFA off it shows the setup button or, once setup exists, the
 * form that verifies the first code. With MFA on, the controls for replacing codes and disabling
 * appear until recoveryCodes is set; then the new codes take their place. The forms keep no state
 * of their own, so the typed text and the busy state come from the same hook.
 */
import type { MfaSetup } from '#contract/people/account.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useAuth } from '#core/session/auth.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import settings from '../settings.module.css';
import styles from './account.module.css';
import { type Mfa, useMfa } from './useMfa.ts';

/**
 * The dynamic import keeps the QR library out of this module's own imports.
 */
const QrCode = lazyComponent(() => import('./QrCode.tsx'));

const CODE_LENGTH = 6;

/** Turns multi-factor authentication on or off, and replaces the recovery codes. */
export function MfaSettings() {
  const mfa = useMfa();
  // recoveryCodes is checked separately from state, so new codes are listed even while state is
  // null.
  const { state, error, reload, setup, recoveryCodes, busy, outcome, startSetup } = mfa;
  return (
    <section>
      <h3 className="heading">Multi-factor authentication</h3>
      <div className={settings.form}>
        <p className="hint">
          {state?.enabled
            ? `Authenticator MFA is on. ${state.recoveryCodesRemaining} recovery codes remain.`
            : 'Protect sign-ins with an authenticator app. You can trust a device for 30 days when you sign in.'}
        </p>
        {error && <Failure text={error} onRetry={reload} />}
        {!state && !error && <p role="status">Loading MFA settings…</p>}
        {state && !state.enabled && !setup && (
          <Button busy={busy && 'Please wait…'} onClick={startSetup}>
            Set up authenticator
          </Button>
        )}
        {setup && state && !state.enabled && <SetupForm setup={setup} mfa={mfa} />}
        {state?.enabled && !recoveryCodes && <EnabledControls mfa={mfa} />}
        {recoveryCodes && <CodesOnce codes={recoveryCodes} />}
        {outcome && <OutcomeLine {...outcome} />}
      </div>
    </section>
  );
}

type SetupFormProps = { readonly setup: MfaSetup; readonly mfa: Mfa };

/**
 * The field drops everything but digits before it cuts to six. Pasting "123 4567" gives "1234567"
 * and then "123456"; cutting first would leave only "12345".
 */
function SetupForm({ setup, mfa: { typed, type, code, busy, enable, endSetup } }: SetupFormProps) {
  return (
    <form
      className={settings.form}
      onSubmit={event => {
        event.preventDefault();
        // Guarded here as well as on the button, so enable runs only with a full code.
        if (code.length === CODE_LENGTH) void enable();
      }}
    >
      <p>Scan this QR code with your authenticator app, or add the account manually with this setup key:</p>
      <div className={styles.qr}>
        <QrCode link={setup.otpauthUri} />
      </div>
      <code className={styles.secret}>{setup.secret}</code>
      <Field
        label="Enter the 6-digit code from the app"
        autoComplete="one-time-code"
        inputMode="numeric"
        value={typed}
        // Authenticator apps show the code with a space in the middle.
        onChange={event => type(event.target.value.replace(/\D/g, '').slice(0, CODE_LENGTH))}
      />
      <div className="row">
        <Button
          type="submit"
          kind="primary"
          busy={busy && 'Verifying…'}
          disabled={code.length !== CODE_LENGTH}
        >
          Verify and enable
        </Button>
        <Button kind="quiet" disabled={busy} onClick={endSetup}>
          Cancel
        </Button>
      </div>
    </form>
  );
}

/**
 * The text is passed on unfiltered, unlike in SetupForm, because a recovery code may also be
 * entered here to disable MFA. Both actions share the one field and need a code that isn't empty.
 * There is no form element, so pressing Enter in the field submits neither of them.
 */
function EnabledControls({ mfa: { typed, type, code, busy, replaceCodes, disable } }: { readonly mfa: Mfa }) {
  return (
    <>
      <Field
        label="Authenticator code"
        hint="Use a recovery code instead only when disabling MFA. Recovery codes cannot regenerate themselves."
        autoComplete="one-time-code"
        value={typed}
        onChange={event => type(event.target.value)}
      />
      <div className={styles.buttons}>
        <Button disabled={busy || !code} onClick={replaceCodes}>
          Replace recovery codes
        </Button>
        <Button kind="danger" disabled={busy || !code} onClick={disable}>
          Disable MFA and sign out
        </Button>
      </div>
    </>
  );
}

/**
 * The codes serve as React keys, so they must differ from each other. The only button signs out,
 * and EnabledControls stays hidden as long as these codes are set.
 */
function CodesOnce({ codes }: { readonly codes: readonly string[] }) {
  return (
    <>
      <p>These codes are shown only once. Each code can be used one time.</p>
      <ul className={styles.codes}>
        {codes.map(recoveryCode => (
          <li key={recoveryCode}>{recoveryCode}</li>
        ))}
      </ul>
      <Button onClick={() => void useAuth.getState().logout()}>I saved them — sign out</Button>
    </>
  );
}
