import { TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import { create } from 'zustand';
import type { MfaRecoveryCodes, MfaSetup } from '#contract/people/account.ts';
import { TOLD_HERE_ONLY, useAction } from '#core/asking/useAction.ts';
import { useLoaded } from '#core/asking/useLoaded.ts';
import { wait } from '#core/async.ts';
import { lazyComponent } from '#core/lazyComponent.ts';
import { useOpenDialogs } from '#core/navigation/screens.ts';
import { api } from '#core/requests/api.ts';
import { failureText, isRefused } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import { takeStep } from '#core/storage.ts';
import { useLeftForNextPage } from '#core/useLeftForNextPage.ts';
import { typedCode } from '#rules/text/typedCode.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Banner } from '#ui/notices/Banner.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import settings from '../settings.module.css';
import styles from './account.module.css';
import { tellUnseenCodes, useRecoveryCodes } from './recoveryCodes.ts';

const QrCode = lazyComponent(() => import('./QrCode.tsx'));

const LOOK_AGAIN_MS = 1_000;
const CODE_LENGTH = 6;

/**
 * New recovery codes are shown once, in the answer to the code that makes them. When that answer got lost, nobody has
 * seen the new ones and the old ones may be dead. It holds until new ones are shown, also when the settings are closed.
 */
const useLostCodes = create(() => ({ areLost: false }));

const bringIntoView = (part: Element | null) => part?.scrollIntoView();

type MfaSettingsProps = {
  readonly isSought?: boolean | undefined;
  /** Asks first where something unsent would be deleted. */
  onSignOut(): unknown;
};

/** A second factor for signing in: a code from an authenticator, or one of the codes kept for the day it is lost. */
export function MfaSettings({ isSought, onSignOut }: MfaSettingsProps) {
  const {
    data: state,
    error,
    reload,
    replace,
  } = useLoaded('mfa', {
    load: () => api.getMfaSettings(),
    explain: failure => failureText(failure, 'Could not load MFA settings.'),
  });
  const setupKey = useAuth(({ user }) => `quorvel:mfaSetup:${user?.id}`);
  // The key itself is not kept: by then the app has it.
  const [setup, setSetup] = useState<MfaSetup | 'begun' | null>(() =>
    takeStep(setupKey) === null ? null : 'begun',
  );
  useLeftForNextPage(setupKey, setup && 'begun');
  const [typed, setTyped] = useState('');
  const recoveryCodes = useRecoveryCodes(({ shown }) => shown);
  const areLost = useLostCodes(lost => lost.areLost);
  const { busy, outcome, isThere, run } = useAction();
  const code = typedCode(typed);

  const begin = () =>
    run({ deed: TOLD_HERE_ONLY, otherwise: 'Could not start MFA setup.' }, async () => {
      setSetup(await api.beginMfaSetup());
      setTyped('');
    });
  const showCodes = (codes: readonly string[]) => {
    setSetup(null);
    setTyped('');
    useRecoveryCodes.setState({ shown: codes });
    replace({ enabled: true, recoveryCodesRemaining: codes.length });
    useLostCodes.setState({ areLost: false });
    // The settings ask about them before they close. These came after that.
    if (!isThere() && !useOpenDialogs.getState().settings) tellUnseenCodes();
  };
  /**
   * Shows the codes. Where their answer got lost, nobody has seen the new ones: that may look like a refusal, since
   * browsers make a request again by themselves when its connection breaks.
   */
  const takeCodes = async (ask: () => Promise<MfaRecoveryCodes>, news: string) => {
    try {
      showCodes((await ask()).recoveryCodes);
      return news;
    } catch (failure) {
      const isAnswered = isRefused(failure);
      if (!isAnswered) useLostCodes.setState({ areLost: true });
      const look = () => api.getMfaSettings();
      // What has cut off the answer may not be over yet.
      const now = await look().catch(() => wait(LOOK_AGAIN_MS).then(look));
      const isNew = !state?.enabled || now.recoveryCodesRemaining > state.recoveryCodesRemaining;
      replace(now);
      if (!now.enabled || (isAnswered && !isNew)) throw failure;
      useLostCodes.setState({ areLost: true });
      setSetup(null);
      setTyped('');
    }
  };
  const enable = () => {
    const news = 'MFA is enabled. Save these recovery codes somewhere safe.';
    const take = () => takeCodes(() => api.completeMfaSetup(code), news);
    return run({ deed: 'Turning on MFA', otherwise: 'Could not enable MFA.' }, take);
  };
  const replaceCodes = () => {
    const news = 'Previous recovery codes have been replaced. Save these new codes.';
    const take = () => takeCodes(() => api.regenerateMfaRecoveryCodes(code), news);
    return run(
      { deed: 'Replacing your recovery codes', otherwise: 'Could not regenerate recovery codes.' },
      take,
    );
  };
  const disable = () => {
    const leave = () => useAuth.getState().leaveAfter(() => api.disableMfa(code), 'MFA may already be off.');
    return run({ deed: 'Turning off MFA', otherwise: 'Could not disable MFA.' }, leave);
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
          <Button busy={busy && 'Please wait…'} onClick={begin}>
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
              // Apps show it in two halves.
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
