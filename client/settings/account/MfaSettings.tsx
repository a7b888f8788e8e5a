import { TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import { create } from 'zustand';
import type { MfaRecoveryCodes, MfaSetup } from '#contract/people/account.ts';
import { NO_LATE_NOTICE, useAction } from '#core/actions/useAction.ts';
import { wait } from '#core/async.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { useOpenDialogs } from '#core/navigation/screens.ts';
import { api } from '#core/requests/api.ts';
import { getFailureText, isRefused } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import { consumeStep } from '#core/storage/storage.ts';
import { useSaveForNextPage } from '#core/storage/useSaveForNextPage.ts';
import { normalizeCode } from '#rules/text/typedCode.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Banner } from '#ui/notices/Banner.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import settings from '../settings.module.css';
import styles from './account.module.css';
import { showUnseenCodes, useRecoveryCodes } from './recoveryCodes.ts';

const QrCode = lazyComponent(() => import('./QrCode.tsx'));

const RETRY_MS = 1_000;
const CODE_LENGTH = 6;

/**
 * True if there may be new recovery codes that nobody has seen. They are shown only once, in the answer to the request
 * that creates them. If that answer is lost, the old codes may no longer work. Stays true until new codes are shown, even
 * if the settings are closed.
 */
const useLostCodes = create(() => ({ areLost: false }));

const bringIntoView = (part: Element | null) => part?.scrollIntoView();

type MfaSettingsProps = {
  readonly isSought?: boolean | undefined;
  /** Signs out, but asks first if something unsent would be deleted. */
  onSignOut(): unknown;
};

/** Turns on signing in with a second factor: a code from an authenticator app, or a recovery code if the app is lost. */
export function MfaSettings({ isSought, onSignOut }: MfaSettingsProps) {
  const {
    data: state,
    error,
    reload,
    replace,
  } = useLoaded('mfa', {
    load: () => api.getMfaSettings(),
    getErrorText: failure => getFailureText(failure, 'Could not load MFA settings.'),
  });
  const setupKey = useAuth(({ user }) => `quorvel:mfaSetup:${user?.id}`);
  // After a reload, only remembers that the setup has started. The secret key isn't saved, because the app already has it.
  const [setup, setSetup] = useState<MfaSetup | 'begun' | null>(() =>
    consumeStep(setupKey) === null ? null : 'begun',
  );
  useSaveForNextPage(setupKey, setup && 'begun');
  const [typed, setTyped] = useState('');
  const recoveryCodes = useRecoveryCodes(({ shown }) => shown);
  const areLost = useLostCodes(lost => lost.areLost);
  const { busy, outcome, isMounted, run } = useAction();
  const code = normalizeCode(typed);

  const startSetup = () =>
    run({ actionName: NO_LATE_NOTICE, otherwise: 'Could not start MFA setup.' }, async () => {
      setSetup(await api.beginMfaSetup());
      setTyped('');
    });
  const showCodes = (codes: readonly string[]) => {
    setSetup(null);
    setTyped('');
    useRecoveryCodes.setState({ shown: codes });
    replace({ enabled: true, recoveryCodesRemaining: codes.length });
    useLostCodes.setState({ areLost: false });
    // Open settings ask about the codes before they close. These codes arrived after that.
    if (!isMounted() && !useOpenDialogs.getState().settings) showUnseenCodes();
  };
  /**
   * Shows the new codes. If their answer was lost, checks whether there are codes that nobody has seen. This can look like
   * a refusal, because browsers repeat a request by themselves when its connection breaks.
   */
  const receiveCodes = async (requestCodes: () => Promise<MfaRecoveryCodes>, successText: string) => {
    try {
      showCodes((await requestCodes()).recoveryCodes);
      return successText;
    } catch (failure) {
      const isAnswered = isRefused(failure);
      if (!isAnswered) useLostCodes.setState({ areLost: true });
      const loadState = () => api.getMfaSettings();
      // Whatever interrupted the answer may not be over yet.
      const now = await loadState().catch(() => wait(RETRY_MS).then(loadState));
      const isNew = !state?.enabled || now.recoveryCodesRemaining > state.recoveryCodesRemaining;
      replace(now);
      if (!now.enabled || (isAnswered && !isNew)) throw failure;
      useLostCodes.setState({ areLost: true });
      setSetup(null);
      setTyped('');
    }
  };
  const enable = () => {
    const successText = 'MFA is enabled. Save these recovery codes somewhere safe.';
    const receive = () => receiveCodes(() => api.completeMfaSetup(code), successText);
    return run({ actionName: 'Turning on MFA', otherwise: 'Could not enable MFA.' }, receive);
  };
  const replaceCodes = () => {
    const successText = 'Previous recovery codes have been replaced. Save these new codes.';
    const receive = () => receiveCodes(() => api.regenerateMfaRecoveryCodes(code), successText);
    return run(
      { actionName: 'Replacing your recovery codes', otherwise: 'Could not regenerate recovery codes.' },
      receive,
    );
  };
  const disable = () => {
    const leave = () =>
      useAuth.getState().signOutAfter(() => api.disableMfa(code), 'MFA may already be off.');
    return run({ actionName: 'Turning off MFA', otherwise: 'Could not disable MFA.' }, leave);
  };

  return (
    <section ref={isSought ? bringIntoView : undefined}>
      <h3 className="heading">Multi-factor authentication</h3>
      <div className={settings.form}>
        <p className="hint">
          {state?.enabled
            ? `Authenticator MFA is on.${areLost ? '' : ` ${state.recoveryCodesRemaining} recovery codes remain.`}`
            : 'Protect sign-ins with an authenticator app. You can trust a device for 30 days when you sign in.'}
        </p>
        {error && <Failure text={error} onRetry={reload} />}
        {!state && !error && <p role="status">Loading MFA settings…</p>}
        {state && !state.enabled && !setup && (
          <Button busy={busy && 'Please wait…'} onClick={startSetup}>
            Set up authenticator
          </Button>
        )}
        {setup && state && !state.enabled && (
          <form
            ref={bringIntoView}
            className={settings.form}
            onSubmit={event => {
              event.preventDefault();
              if (code.length === CODE_LENGTH) void enable();
            }}
          >
            {setup !== 'begun' && (
              <>
                <p>
                  Scan this QR code with your authenticator app, or add the account manually with this setup
                  key:
                </p>
                <div className={styles.qr}>
                  <QrCode link={setup.otpauthUri} />
                </div>
                <code className={styles.secret}>{setup.secret}</code>
              </>
            )}
            <Field
              label="Enter the 6-digit code from the app"
              autoComplete="one-time-code"
              inputMode="numeric"
              value={typed}
              // Apps show the code with a space in the middle.
              onChange={event => setTyped(event.target.value.replace(/\D/g, '').slice(0, CODE_LENGTH))}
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
              <Button
                kind="quiet"
                disabled={busy}
                onClick={() => {
                  setSetup(null);
                  setTyped('');
                }}
              >
                Cancel
              </Button>
            </div>
          </form>
        )}
        {state?.enabled && !recoveryCodes && (
          <>
            {areLost && (
              <Banner icon={<TriangleAlert />} level="warn">
                Your recovery codes may have been replaced before you could see them. Enter a new code from
                your authenticator app and press “Replace recovery codes”.
              </Banner>
            )}
            <Field
              label="Authenticator code"
              hint="Use a recovery code instead only when disabling MFA. Recovery codes cannot regenerate themselves."
              autoComplete="one-time-code"
              value={typed}
              onChange={event => setTyped(event.target.value)}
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
        )}
        {recoveryCodes && (
          <>
            <p>These codes are shown only once. Each code can be used one time.</p>
            <ul className={styles.codes}>
              {recoveryCodes.map(recoveryCode => (
                <li key={recoveryCode}>{recoveryCode}</li>
              ))}
            </ul>
            {state?.enabled && (
              <Button
                onClick={() => {
                  useRecoveryCodes.setState({ shown: null });
                  onSignOut();
                }}
              >
                I saved them — sign out
              </Button>
            )}
          </>
        )}
        {outcome && <OutcomeLine {...outcome} />}
      </div>
    </section>
  );
}
