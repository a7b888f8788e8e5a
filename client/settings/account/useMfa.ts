import { useState } from 'react';
import { create } from 'zustand';
import type { MfaRecoveryCodes, MfaSetup } from '#contract/people/account.ts';
import { useAction } from '#core/actions/useAction.ts';
import { wait } from '#core/async.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { api } from '#core/requests/api.ts';
import { getFailureText, isRefused } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import { normalizeCode } from '#rules/text/typedCode.ts';

const RETRY_MS = 1_000;

/**
 * `areLost` is true if there may be new recovery codes that nobody has seen. They are shown only once, in the response to
 * the request that creates them. If that response is lost, the old codes may no longer work. Stays true until new codes are
 * shown, even if the settings are closed.
 */
const useLostCodes = create(() => ({ areLost: false }));

export type Mfa = ReturnType<typeof useMfa>;

export function useMfa() {
  const {
    data: state,
    error,
    reload,
    replace,
  } = useLoaded('mfa', {
    load: () => api.getMfaSettings(),
    getErrorText: failure => getFailureText(failure, 'Could not load MFA settings.'),
  });
  const [setup, setSetup] = useState<MfaSetup | null>(null);
  const [typed, setTyped] = useState('');
  /** New recovery codes, which are shown only once. */
  const [recoveryCodes, setRecoveryCodes] = useState<readonly string[] | null>(null);
  const areLost = useLostCodes(lost => lost.areLost);
  const { busy, outcome, run } = useAction();
  const code = normalizeCode(typed);

  const endSetup = () => {
    setSetup(null);
    setTyped('');
  };
  const startSetup = () =>
    run({ errorText: 'Could not start MFA setup.' }, async () => {
      setSetup(await api.beginMfaSetup());
      setTyped('');
    });
  const showCodes = (codes: readonly string[]) => {
    endSetup();
    setRecoveryCodes(codes);
    replace({ enabled: true, recoveryCodesRemaining: codes.length });
    useLostCodes.setState({ areLost: false });
  };
  /**
   * Shows the new codes. If the request fails, checks whether there are codes that nobody has seen, because only the
   * response may have been lost. That can look like a refusal: when a connection breaks, browsers repeat the request by
   * themselves, and the server refuses the repeated one.
   */
  const receiveCodes = async (requestCodes: () => Promise<MfaRecoveryCodes>, successText: string) => {
    try {
      showCodes((await requestCodes()).recoveryCodes);
      return successText;
    } catch (failure) {
      const isAnswered = isRefused(failure);
      if (!isAnswered) useLostCodes.setState({ areLost: true });
      const loadState = () => api.getMfaSettings();
      // The connection may still be down, so try once more.
      const now = await loadState().catch(() => wait(RETRY_MS).then(loadState));
      const isNew = !state?.enabled || now.recoveryCodesRemaining > state.recoveryCodesRemaining;
      replace(now);
      if (!now.enabled || (isAnswered && !isNew)) throw failure;
      useLostCodes.setState({ areLost: true });
      endSetup();
    }
  };
  const enable = () => {
    const successText = 'MFA is enabled. Save these recovery codes somewhere safe.';
    const receive = () => receiveCodes(() => api.completeMfaSetup(code), successText);
    return run({ errorText: 'Could not enable MFA.' }, receive);
  };
  const replaceCodes = () => {
    const successText = 'Previous recovery codes have been replaced. Save these new codes.';
    const receive = () => receiveCodes(() => api.regenerateMfaRecoveryCodes(code), successText);
    return run({ errorText: 'Could not regenerate recovery codes.' }, receive);
  };
  const disable = () => {
    const leave = () =>
      useAuth.getState().signOutAfter(() => api.disableMfa(code), 'MFA may already be off.');
    return run({ errorText: 'Could not disable MFA.' }, leave);
  };

  return {
    /** Undefined until loaded. */
    state,
    error,
    reload,
    setup,
    /** The text in the code field, as it was typed. `code` is the normalized code. */
    typed,
    type: setTyped,
    code,
    recoveryCodes,
    areLost,
    busy,
    outcome,
    startSetup,
    endSetup,
    enable,
    replaceCodes,
    disable,
  };
}
