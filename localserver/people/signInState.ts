import type { PushPlatform } from '#contract/people/account.ts';
import type { Tries } from './tries.ts';

export type Session = {
  readonly userId: string;
  refreshToken: string;
  /** The refresh token before this one. */
  spentToken: string | null;
  /** Live connections, which end with the session. */
  readonly connections: Set<{ readonly ip: string; close(): void }>;
  /** Where pushes go. They end with the session: a closed page cannot ask for it, and its next user is somebody else. */
  readonly pushTokens: Map<string, PushPlatform>;
};

/** Every token and code that opens something. */
type SignInState = {
  /** By refresh token, the spent one included. */
  readonly sessions: Map<string, Session>;
  /** By refresh token: what its user reads who was put out. */
  readonly endReasons: Map<string, string>;
  readonly accessTokens: Map<string, { readonly session: Session; readonly expiresAt: number }>;
  /** By what the e-mailed code proves, such as `register:<token>` or `reset:<user id>:<address>`. */
  readonly codes: Map<string, { readonly code: string; readonly expiresAt: number; readonly tries: Tries }>;
  /** Registrations whose e-mailed code was not entered yet, by pending token. */
  readonly registrations: Map<string, Registration>;
  /** By request token: the user id of a registered person who was not admitted yet. */
  readonly accessRequests: Map<string, string>;
  /** By challenge token: the user id of somebody whose password was right and whose second code is missing. */
  readonly challenges: Map<string, string>;
  readonly trustedDevices: Map<string, { readonly userId: string; readonly expiresAt: number }>;
  /** By user id: the address that counts once its code was entered. */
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

export function newSignInState(): SignInState {
  return {
    sessions: new Map(),
    endReasons: new Map(),
    accessTokens: new Map(),
    codes: new Map(),
    registrations: new Map(),
    accessRequests: new Map(),
    challenges: new Map(),
    trustedDevices: new Map(),
    emailChanges: new Map(),
  };
}
