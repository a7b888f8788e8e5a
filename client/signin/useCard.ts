import { useState } from 'react';
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { useAuth } from '#core/session/auth.ts';
import { consumeStep } from '#core/storage/storage.ts';
import { useCardWork } from './card/useCardWork.ts';
import { loadRegistration } from './pendingRegistration.ts';

/** What the card asks for. The last two come from the session store, which waits for them whatever was shown before. */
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
  /** Why somebody without an invite wants to join. */
  note: '',
  /** A field that people never see. */
  website: '',
  mfaCode: '',
  /** From an e-mail, or from the browser. */
  code: '',
};

export type Typed = typeof NOTHING_TYPED;

/** The name of somebody who waits for the code to a new password. */
export const RESET_KEY = 'quorvel:reset';
/** The state of a sign-in that waits for the code from Google's page. */
export const GOOGLE_KEY = 'quorvel:google';

/** What the forms of the sign-in card share: what was typed lasts from one to the next. */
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
  /** Moves the text that the session store keeps for this card to the form it belongs to. */
  const takeSessionText = (show: (text: string) => void) => {
    const { error, clearError } = useAuth.getState();
    if (error === null) return;
    show(error);
    clearError();
  };
  const awaited = session.pendingMfaChallenge === null ? null : 'mfa';
  const form = session.pendingAccessRequest === null ? (awaited ?? chosen) : 'accessRequest';
  /** Goes to another form. What the last one had to say is over, and so are its code and its way in. */
  const show = actions.whileOpen((next: Form, news: string | null = null) => {
    session.cancelMfaLogin();
    type({ code: '', mfaCode: '' });
    setChosen(next);
    actions.leave(news);
  });
  return {
    form,
    typed,
    ...actions,
    // Until the user tries something here, the store's text is the reason why they were signed out, not a failure.
    info: actions.info ?? session.error,
    registration,
    setRegistration: actions.whileOpen(setRegistration),
    google,
    setGoogle: actions.whileOpen(setGoogle),
    /** The browser brings the person back into the desktop application, so that there is no code to type. */
    awaitsGoogleReturn: getDesktopBridge().deepLink !== undefined && !google.wantsCodeField,

    type(change: Partial<Typed>) {
      type(change);
      // The sign-in that still waits was for somebody else, or for a slip of the keys.
      const isOther = change.userName !== undefined && change.userName.trim() !== typed.userName.trim();
      if (actions.busy && form === 'login' && isOther) show('login');
    },

    work(action: () => Promise<unknown>) {
      takeSessionText(actions.tell);
      return actions.work(async () => {
        await action();
        takeSessionText(actions.fail);
      });
    },

    show,

    /** Back to the first form, from wherever the person is. */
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
