import { create } from 'zustand';
import type { ProfileUpdate } from '#contract/people/account.ts';
import type {
  AuthResult,
  ChosenStatus,
  GoogleInviteAnswer,
  Registration,
  User,
} from '#contract/people/session.ts';
import { ignoreFailure, withTimeout } from '../async.ts';
import { createLoader } from '../loading/loader.ts';
import { reuseIfEqual } from '../records/equalRecords.ts';
import { api } from '../requests/api.ts';
import { getFailureText } from '../requests/failure.ts';
import {
  checkUser,
  SESSION_EXPIRED,
  subscribeSessionExpired,
  subscribeUserReplaced,
} from '../requests/session/refresh.ts';
import { consumeSaved, consumeStep, saveForNextPage } from '../storage/storage.ts';
import { restartOnUserChange } from './restartOnUserChange.ts';
import { restoreUser, restoreUserLater } from './restoreUser.ts';

/**
 * The window shows a splash screen while the status is 'loading', the workspace for 'authenticated', and the sign-in card
 * for 'unauthenticated'. The other fields show what the card is waiting for.
 */
type SessionState = {
  /** 'loading' until `bootstrap` has finished. */
  readonly status: 'loading' | 'authenticated' | 'unauthenticated';
  readonly user: User | null;
  /**
   * True while the sign-in card is shown only because the server can't be reached. The stored session continues as
   * soon as the server answers.
   */
  readonly isWaiting: boolean;
  /** The error text of the last failed action. */
  readonly error: string | null;
  /** Set while a sign-in waits for its second factor. */
  readonly pendingMfaChallenge: string | null;
  /** Set while a registration waits for approval or for an invite code. */
  readonly pendingAccessRequest: string | null;
};

type Failed = { readonly ok: false };
type Registered = { readonly ok: true; readonly pendingToken: string; readonly email: string };
type GoogleSignedIn = { readonly ok: true; readonly invite?: GoogleInviteAnswer };

/** If an action fails, it sets `error`, and returns false or a result with `ok: false`. Exceptions are noted below. */
type SessionActions = {
  /** Continues the stored session, if there is one. */
  bootstrap(): Promise<void>;
  login(userName: string, password: string): Promise<boolean>;
  completeMfaLogin(code: string, trustDevice: boolean): Promise<boolean>;
  cancelMfaLogin(): void;
  /** Sends a code by e-mail. `verifyRegistration` needs that code and the `pendingToken`. */
  register(registration: Registration): Promise<Registered | Failed>;
  verifyRegistration(token: string, code: string): Promise<boolean>;
  redeemInvite(inviteCode: string): Promise<boolean>;
  leaveAccessRequest(): void;
  /** If the result has an `invite`, no account uses the Google address yet, and `googleSignup` creates one. */
  googleComplete(state: string, code: string): Promise<GoogleSignedIn | Failed>;
  googleSignup(state: string, registration: Registration): Promise<boolean>;
  /** Does not wait for the server. Never rejects. */
  logout(): Promise<void>;
  /** Rejects if it fails. */
  updateProfile(patch: ProfileUpdate): Promise<void>;
  clearError(): void;
  /** Shows the record that a change has returned, even if an older response arrives later. */
  showUser(user: User): void;
  /** Shows a status that the server has accepted. */
  setStatusLocal(status: ChosenStatus): void;
  refreshUser(): Promise<void>;
};

/** Push notifications need the session, and the session has to start and end them. So they register themselves here. */
type DevicePush = {
  start(): Promise<void>;
  /** Works offline. Returns this device's push token, so that the server can delete it. */
  end(): Promise<string | null>;
};
let devicePush: DevicePush | null = null;
export const registerDevicePush = (push: DevicePush) => {
  devicePush = push;
};

/** The error text to show after the reload that follows a sign-out. */
const LAST_ERROR_KEY = 'quorvel:lastWord';

/** Storage key for the challenge of a sign-in that waits for its second factor. */
export const MFA_KEY = 'quorvel:mfa';

/** Maximum time that a sign-out waits for pushes to end. Browsers end them immediately, without the server. */
const MAX_PUSH_END_MS = 1_000;

/**
 * Ends push notifications to this device. Called at the end of each session, and on startup if there is none, because the
 * next user must not see this one's messages.
 */
async function endPush(): Promise<string | null> {
  try {
    return devicePush && (await withTimeout(MAX_PUSH_END_MS, devicePush.end()));
  } catch (failure) {
    console.debug('Push notifications to this device are stopped on the next start:', failure);
    return null;
  }
}

export const useAuth = create<SessionState & SessionActions>()((set, get) => {
  let stopWaiting = (): void => undefined;

  /** Runs an action. If it fails, shows the error text and returns `failed`. */
  async function attempt<Result>(failed: Result, action: () => Promise<Result>): Promise<Result> {
    stopWaiting();
    try {
      return await action();
    } catch (error) {
      set({ error: getFailureText(error) });
      return failed;
    }
  }

  /** Runs a step of the sign-in. Clears earlier errors first. */
  function step(action: () => Promise<void>): Promise<boolean> {
    set({ error: null });
    return attempt(false, () => action().then(() => true));
  }

  function signIn(user: User): void {
    set({ status: 'authenticated', user, pendingMfaChallenge: null });
    if (devicePush)
      void ignoreFailure(devicePush.start(), 'signing in does not depend on push notifications');
  }

  /** The response either signs the user in or asks for another step. */
  function proceed(answer: AuthResult): void {
    if ('mfaRequired' in answer) set({ pendingMfaChallenge: answer.challengeToken });
    else if ('awaitingApproval' in answer) set({ pendingAccessRequest: answer.requestToken });
    else signIn(answer.user);
  }

  /** Ignores a record that arrives after the user has signed out. */
  function replaceUser(user: User): void {
    const shown = get().user;
    if (shown?.id === user.id) set({ user: reuseIfEqual(shown, user) });
  }

  const record = createLoader({ load: api.me }, next => {
    const { data } = next({ data: undefined, error: '' });
    if (data) replaceUser(data);
  });

  return {
    status: 'loading',
    user: null,
    isWaiting: false,
    error: consumeSaved(LAST_ERROR_KEY),
    pendingMfaChallenge: consumeStep(MFA_KEY),
    pendingAccessRequest: null,

    async bootstrap() {
      addEventListener('storage', () => void ignoreFailure(checkUser(), 'the next refresh checks again'));
      const user = await restoreUser();
      if (user) return signIn(user);
      set({ status: 'unauthenticated', user: null });
      const isStored = await api.hasSession().catch(() => true);
      if (!isStored) void endPush();
      set({ isWaiting: isStored });
      stopWaiting = restoreUserLater(isWaiting => set({ isWaiting }), signIn);
    },

    login(userName, password) {
      set({ pendingMfaChallenge: null });
      return step(async () => proceed(await api.login(userName, password)));
    },

    async completeMfaLogin(code, trustDevice) {
      const challenge = get().pendingMfaChallenge;
      if (challenge === null) return false;
      return step(async () => {
        const { user } = await api.completeMfaLogin(challenge, code, trustDevice);
        signIn(user);
      });
    },

    cancelMfaLogin: () => set({ pendingMfaChallenge: null, error: null }),

    register(registration) {
      set({ error: null });
      return attempt<Registered | Failed>({ ok: false }, async () => ({
        ok: true,
        ...(await api.register(registration)),
      }));
    },

    verifyRegistration: (token, code) => step(async () => proceed(await api.verifyRegistration(token, code))),

    async redeemInvite(inviteCode) {
      const request = get().pendingAccessRequest;
      if (request === null) return false;
      return step(async () => {
        const answer = await api.redeemInvite(request, inviteCode);
        set({ pendingAccessRequest: null });
        proceed(answer);
      });
    },

    leaveAccessRequest: () => set({ pendingAccessRequest: null, error: null }),

    googleComplete(state, code) {
      set({ error: null });
      return attempt<GoogleSignedIn | Failed>({ ok: false }, async () => {
        const answer = await api.googleComplete(state, code);
        if ('needsInvite' in answer) return { ok: true, invite: answer };
        proceed(answer);
        return { ok: true };
      });
    },

    googleSignup: (state, registration) =>
      step(async () => proceed(await api.googleSignup(state, registration))),

    async logout() {
      await api.logout(endPush());
      set({ status: 'unauthenticated', user: null, pendingMfaChallenge: null });
    },

    async updateProfile(patch) {
      record.replace(await api.updateProfile(patch));
    },

    clearError: () => set({ error: null }),

    showUser: record.replace,

    setStatusLocal(status) {
      const { user } = get();
      if (user) record.replace({ ...user, status });
    },

    refreshUser: record.reload,
  };
});

function endSession(error: string | null): void {
  if (error !== null) saveForNextPage(LAST_ERROR_KEY, error);
  useAuth.setState({ status: 'unauthenticated', user: null, error });
}

subscribeSessionExpired(() => {
  void endPush();
  if (useAuth.getState().status === 'authenticated') endSession(SESSION_EXPIRED);
});

subscribeUserReplaced(reason => {
  if (useAuth.getState().status === 'authenticated') endSession(reason);
});

restartOnUserChange(useAuth);
