import { randomBytes, randomInt } from 'node:crypto';
import type { TokenSet } from '#contract/people/session.ts';
import { Refusal } from '../checks.ts';
import type { House, Session } from '../house.ts';

const ACCESS_TOKEN_MS = 10 * 60_000;
const CODE_MS = 15 * 60_000;

export function checkPassword(password: string) {
  if (password.length < 8) throw new Refusal(400, 'The password needs at least 8 characters.');
}

export function newToken(): string {
  return randomBytes(32).toString('hex');
}

function issueTokens({ signIn }: House, session: Session): TokenSet {
  const accessToken = newToken();
  const expiresAt = Date.now() + ACCESS_TOKEN_MS;
  signIn.sessions.set(session.refreshToken, session);
  signIn.accessTokens.set(accessToken, { session, expiresAt });
  return {
    accessToken,
    refreshToken: session.refreshToken,
    accessTokenExpiresAt: new Date(expiresAt).toISOString(),
  };
}

export function openSession(house: House, userId: string): TokenSet {
  return issueTokens(house, {
    userId,
    refreshToken: newToken(),
    spentToken: null,
    connections: new Set(),
  });
}

/**
 * The answer carries the next refresh token. The one before works until that one is used: when an answer is lost on its
 * way, the client has nothing else to ask with.
 */
export function renewSession(house: House, refreshToken: string): TokenSet {
  const session = house.signIn.sessions.get(refreshToken);
  if (!session) throw new Refusal(401, 'Your session expired. Please sign in again.');
  if (refreshToken !== session.spentToken) {
    house.signIn.sessions.delete(session.spentToken ?? '');
    session.spentToken = refreshToken;
    session.refreshToken = newToken();
  }
  return issueTokens(house, session);
}

export function endSession({ signIn }: House, refreshToken: string) {
  const session = signIn.sessions.get(refreshToken);
  if (!session) return;
  signIn.sessions.delete(session.refreshToken);
  signIn.sessions.delete(session.spentToken ?? '');
  for (const connection of session.connections) connection.close();
}

export function endAllSessions(house: House, userId: string) {
  for (const [refreshToken, session] of house.signIn.sessions) {
    if (session.userId === userId) endSession(house, refreshToken);
  }
}

/** The session that an access token opens, if it is still open. */
export function sessionOf({ signIn }: House, accessToken: string | null | undefined): Session | undefined {
  const access = accessToken ? signIn.accessTokens.get(accessToken) : undefined;
  if (!access || access.expiresAt <= Date.now()) return undefined;
  return signIn.sessions.has(access.session.refreshToken) ? access.session : undefined;
}

/** Who holds this access token, or nobody. */
export const accountOf = (house: House, accessToken: string | undefined) =>
  house.accounts.get(sessionOf(house, accessToken)?.userId ?? '');

/** E-mails a six-digit code that `redeemCode` accepts once. A newer code replaces an older one. */
export function sendCode(house: House, email: string, purpose: string, subject: string) {
  const code = String(randomInt(1_000_000)).padStart(6, '0');
  house.signIn.codes.set(purpose, { code, expiresAt: Date.now() + CODE_MS });
  house.outbox.mail(email, subject, `Your code is ${code}. It works for 15 minutes.`);
}

export function redeemCode({ signIn }: House, purpose: string, code: string) {
  const sent = signIn.codes.get(purpose);
  if (!sent || sent.code !== code || sent.expiresAt <= Date.now()) {
    throw new Refusal(400, 'Invalid or expired code.');
  }
  signIn.codes.delete(purpose);
}
