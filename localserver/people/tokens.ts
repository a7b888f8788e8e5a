import { randomBytes, randomInt } from 'node:crypto';
import type { TokenSet } from '#contract/people/session.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from './accounts.ts';
import type { Session } from './signInState.ts';
import { withoutBlanks } from './totp.ts';
import { countWrongAttempt, createWrongAttempts } from './wrongAttempts.ts';

const ACCESS_TOKEN_MS = 10 * 60_000;
const CODE_MS = 15 * 60_000;

export function checkPassword(password: string) {
  if (password.length < 8) throw new Refusal(400, 'Your password must have at least 8 characters.');
}

export function createToken(): string {
  return randomBytes(32).toString('hex');
}

function issueTokens({ signIn }: Database, session: Session): TokenSet {
  const accessToken = createToken();
  const expiresAt = Date.now() + ACCESS_TOKEN_MS;
  signIn.sessions.set(session.refreshToken, session);
  signIn.accessTokens.set(accessToken, { session, expiresAt });
  return {
    accessToken,
    refreshToken: session.refreshToken,
    accessTokenExpiresAt: new Date(expiresAt).toISOString(),
  };
}

export function openSession(database: Database, userId: string): TokenSet {
  return issueTokens(database, {
    userId,
    refreshToken: createToken(),
    spentToken: null,
    connections: new Set(),
    pushTokens: new Map(),
  });
}

/**
 * Returns new tokens. The old refresh token keeps working until the new one is used, because the client has no other
 * token if the response is lost.
 */
export function renewSession(database: Database, refreshToken: string): TokenSet {
  const session = database.signIn.sessions.get(refreshToken);
  if (!session) throw new Refusal(401, 'Your session expired. Please sign in again.');
  if (refreshToken !== session.spentToken) {
    database.signIn.sessions.delete(session.spentToken ?? '');
    session.spentToken = refreshToken;
    session.refreshToken = createToken();
  }
  return issueTokens(database, session);
}

export function endSession({ signIn }: Database, refreshToken: string) {
  const session = signIn.sessions.get(refreshToken);
  if (!session) return;
  signIn.sessions.delete(session.refreshToken);
  signIn.sessions.delete(session.spentToken ?? '');
  for (const connection of session.connections) connection.close();
}

/** Signs the person out on all devices. */
export function endAllSessions(database: Database, userId: string) {
  for (const [refreshToken, session] of database.signIn.sessions)
    if (session.userId === userId) endSession(database, refreshToken);
}

/** Returns the session that an access token belongs to, if both are still valid. */
export function findSession(
  { signIn }: Database,
  accessToken: string | null | undefined,
): Session | undefined {
  const access = accessToken ? signIn.accessTokens.get(accessToken) : undefined;
  if (!access || access.expiresAt <= Date.now()) return undefined;
  return signIn.sessions.has(access.session.refreshToken) ? access.session : undefined;
}

export const findAccountByToken = (database: Database, accessToken: string | undefined) =>
  database.accounts.get(findSession(database, accessToken)?.userId ?? '');

/** E-mails a six-digit code that `redeemCode` accepts once. A newer code replaces an older one. */
export function sendCode(database: Database, email: string, purpose: string, subject: string) {
  const code = String(randomInt(1_000_000)).padStart(6, '0');
  database.signIn.codes.set(purpose, {
    code,
    expiresAt: Date.now() + CODE_MS,
    wrongAttempts: createWrongAttempts(),
  });
  database.outbox.mail(email, subject, `Your code is ${code}. It works for 15 minutes.`);
}

/** A password reset code belongs to the address it was sent to. It stops working when the account's address changes. */
export const getResetKey = ({ id, profile }: Account) => `reset:${id}:${profile.email}`;

/** Changes the password, signs the person out everywhere, and invalidates the code for resetting the password. */
export function setPassword(database: Database, account: Account, passwordHash: string) {
  account.passwordHash = passwordHash;
  database.signIn.codes.delete(getResetKey(account));
  signOutEverywhere(database, account.id);
}

/** Rejects if the code is wrong. Too many wrong attempts invalidate the code. */
export function redeemCode({ signIn }: Database, purpose: string, code: string) {
  const sent = signIn.codes.get(purpose);
  const isRight = sent?.code === withoutBlanks(code) && sent.expiresAt > Date.now();
  if (isRight || (sent && countWrongAttempt(sent.wrongAttempts))) signIn.codes.delete(purpose);
  if (!isRight) throw new Refusal(400, 'Invalid or expired code.');
}

/**
 * Signs the person out on all devices, cancels unfinished sign-ins, and makes every device ask for the
 * authenticator's code again.
 */
export function signOutEverywhere(database: Database, userId: string) {
  endAllSessions(database, userId);
  for (const [token, device] of database.signIn.trustedDevices) {
    if (device.userId === userId) database.signIn.trustedDevices.delete(token);
  }
  for (const [token, challengedId] of database.signIn.challenges) {
    if (challengedId === userId) database.signIn.challenges.delete(token);
  }
  for (const [token, waitingId] of database.signIn.accessRequests) {
    if (waitingId === userId) database.signIn.accessRequests.delete(token);
  }
}
