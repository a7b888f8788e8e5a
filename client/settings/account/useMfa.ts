/*
 * Holds the state of the MFA settings and the actions that change it. Beside the loaded settings
 * it keeps an unfinished setup, the typed code and newly issued recovery codes. Enabling MFA and
 * replacing codes both end in `showCodes`, while disabling ends in a logout. The actions share one
 * `useAction`, and so one `busy` and one `outcome`.
 */
import { useState } from 'react';
import type { MfaSetup } from '#contract/people/account.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { api } from '#core/requests/api.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { useAuth } from '#core/session/auth.ts';
import { normalizeCode } from '#rules/text/typedCode.ts';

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
  const { busy, outcome, run } = useAction();
  const code = normalizeCode(typed);

  // Clears the typed code too, so it isn't carried over into the next form.
  const endSetup = () => {
    setSetup(null);
    setTyped('');
  };
  const startSetup = () =>
    run({ errorText: 'Could not start MFA setup.' }, async () => {
      // Set only once the request has succeeded, so a failed start opens no setup.
      setSetup(await api.beginMfaSetup());
      setTyped('');
    });
  const showCodes = (codes: readonly string[]) => {
    endSetup();
    setRecoveryCodes(codes);
    // Updates the loaded settings without another request. Ten new codes, for example, give
    // `recoveryCodesRemaining: 10`.
    replace({ enabled: true, recoveryCodesRemaining: codes.length });
  };
  const enable = () =>
    run({ errorText: 'Could not enable MFA.' }, async () => {
      showCodes((await api.completeMfaSetup(code)).recoveryCodes);
      return 'MFA is enabled. Save these recovery codes somewhere safe.';
    });
  const replaceCodes = () =>
    run({ errorText: 'Could not regenerate recovery codes.' }, async () => {
      showCodes((await api.regenerateMfaRecoveryCodes(code)).recoveryCodes);
      return 'Previous recovery codes have been replaced. Save these new codes.';
    });
  const disable = () =>
    run({ errorText: 'Could not disable MFA.' }, async () => {
      await api.disableMfa(code);
      // Reached only if disabling succeeded. With a wrong code the request rejects first, and the
      // user stays signed in.
      await useAuth.getState().logout();
    });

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
    busy,
    outcome,
    startSetup,
    endSetup,
    enable,
    replaceCodes,
    disable,
  };
}
