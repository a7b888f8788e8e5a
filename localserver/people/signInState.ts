import type { PushPlatform } from '#contract/people/account.ts';
import type { WrongAttempts } from './wrongAttempts.ts';

export type Session = {
  readonly userId: string;
  refreshToken: string;
  /** The previous refresh token. */
  spentToken: string | null;
  /** Live connections. They close when the session ends. */
  readonly connections: Set<{ readonly ip: string; close(): void }>;
  /**
   * Devices that get push notifications. They are removed when the session ends, because a closed page can't remove them,
   * and the next user of the device may be someone else.
   */
  readonly pushTokens: Map<string, PushPlatform>;
};

type SignInState = {
  /** By refresh token, including the previous one. */
  readonly sessions: Map<string, Session>;
  readonly accessTokens: Map<string, { readonly session: Session; readonly expiresAt: number }>;
  /** By the purpose of the e-mailed code, such as `register:<token>` or `reset:<user id>:<address>`. */
  readonly codes: Map<
    string,
    { readonly code: string; readonly expiresAt: number; readonly wrongAttempts: WrongAttempts }
  >;
  /** Registrations whose e-mailed code hasn't been entered yet, by pending token. */
  readonly registrations: Map<string, Registration>;
  /** Request token → id of a registered user who is waiting for access. */
  readonly accessRequests: Map<string, string>;
  /** Challenge token → id of a user who entered the right password, but not the authenticator's code yet. */
  readonly challenges: Map<string, string>;
  readonly trustedDevices: Map<string, { readonly userId: string; readonly expiresAt: number }>;
  /** User id → the new address, which is used once its code has been entered. */
  readonly emailChanges: Map<string, string>;
};

type Registration = {
  readonly id: string;
  readonly createdAt: string;
  readonly note: string;
  readonly userName: string;
  readonly displayName: string;
  readonly email: string;
  readonly passwordHash: string;
  readonly inviteCode: string | null;
};

export function createSignInState(): SignInState {
  return {
    sessions: new Map(),
    accessTokens: new Map(),
    codes: new Map(),
    registrations: new Map(),
    accessRequests: new Map(),
    challenges: new Map(),
    trustedDevices: new Map(),
    emailChanges: new Map(),
  };
}
