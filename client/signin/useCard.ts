import { useState } from 'react';
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { useAuth } from '#core/session/auth.ts';
import { consumeStep } from '#core/storage/storage.ts';
import { useCardWork } from './card/useCardWork.ts';
import { loadRegistration } from './pendingRegistration.ts';

/**
 * The forms of the card. The last two replace any other form while the session store waits for a
 * second factor or for access.
 */
export type Form =
  | 'login'
  | 'register'
  | 'registerCode'
  | 'forgot'
  | 'reset'
  | 'googleCode'
  | 'googleInvite'
  | 'mfa'
  | 'accessRequest';

const NOTHING_TYPED = {
  userName: '',
  password: '',
  displayName: '',
  email: '',
  inviteCode: '',
  /** Why someone without an invite wants to join. */
  note: '',
  /** A honeypot: people never see this field, but bots fill it in. */
  website: '',
  mfaCode: '',
  /** The code from an e-mail or the browser. */
  code: '',
};

export type Typed = typeof NOTHING_TYPED;

/** Stores the username while the user fetches the code for a new password. */
export const RESET_KEY = 'quorvel:reset';
/** Stores the state of a sign-in that waits for the code from Google's page. */
export const GOOGLE_KEY = 'quorvel:google';

/** The state that all forms of the sign-in card share. Typed text stays when the form changes. */
export function useCard() {
  const session = useAuth();
  const [registration, setRegistration] = useState(loadRegistration);
  const [typed, setTyped] = useState(() => ({ ...NOTHING_TYPED, userName: consumeStep(RESET_KEY) ?? '' }));
  const [google, setGoogle] = useState(() => ({
    state: consumeStep(GOOGLE_KEY) ?? '',
    email: '',
    wantsCodeField: false,
  }));
  const [chosen, setChosen] = useState<Form>(() => {
    if (google.state) return 'googleCode';
    if (typed.userName) return 'reset';
    return registration.pendingToken ? 'registerCode' : 'login';
  });
  const actions = useCardWork();

  const type = actions.whileOpen((change: Partial<Typed>) => setTyped(before => ({ ...before, ...change })));
  /** Moves the session store's error to this card, so that it is shown on the right form. */
  const moveSessionError = (show: (text: string) => void) => {
    const { error, clearError } = useAuth.getState();
    if (error === null) return;
    show(error);
    clearError();
  };
  const awaitedForm = session.pendingMfaChallenge === null ? null : 'mfa';
  const form = session.pendingAccessRequest === null ? (awaitedForm ?? chosen) : 'accessRequest';
  /** Opens another form. Clears the last form's codes and messages, and cancels its sign-in. */
  const show = actions.whileOpen((next: Form, nextInfo: string | null = null) => {
    session.cancelMfaLogin();
    type({ code: '', mfaCode: '' });
    setChosen(next);
    actions.replaceForm(nextInfo);
  });
  return {
    form,
    typed,
    type,
    ...actions,
    // Until the user tries something here, the store's text is not an error, but the reason why they were signed out.
    info: actions.info ?? session.error,
    registration,
    setRegistration: actions.whileOpen(setRegistration),
    google,
    setGoogle: actions.whileOpen(setGoogle),
    /** True if the browser brings the user back to the desktop app, so that there is no code to type. */
    awaitsGoogleReturn: getDesktopBridge().deepLink !== undefined && !google.wantsCodeField,

    work(action: () => Promise<unknown>) {
      moveSessionError(actions.showInfo);
      return actions.work(async () => {
        await action();
        moveSessionError(actions.showError);
      });
    },

    show,

    toLogin() {
      if (form === 'accessRequest') {
        session.leaveAccessRequest();
        type({ inviteCode: '' });
      }
      show('login');
    },
  };
}

export type SignInCard = ReturnType<typeof useCard>;
export type FormProps = { readonly card: SignInCard };
