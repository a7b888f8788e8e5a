import { randomBytes } from 'node:crypto';
import type { accountEndpoints } from '#contract/people/account.ts';
import { record, text } from '#rules/checks.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { logEvent } from '../installation/record/auditLog.ts';
import type { Handlers } from '../web/handlers.ts';
import type { ClientInfo } from '../web/http.ts';
import type { Account, SecondFactor } from './accounts.ts';
import { createToken, signOutEverywhere } from './tokens.ts';
import { base32, findTimeStep, nextCode, withoutBlanks } from './totp.ts';
import { countWrongAttempt, createWrongAttempts, getLockedUntil } from './wrongAttempts.ts';

const TRUST_MS = 30 * 24 * 3_600_000;
const RECOVERY_CODES = 10;

const newRecoveryCodes = () =>
  new Set(Array.from({ length: RECOVERY_CODES }, () => randomBytes(5).toString('hex').toUpperCase()));

const normalizeRecoveryCode = (code: string) => withoutBlanks(code).toUpperCase();

const codeCheck = record({ code: text() });

/**
 * True if the authenticator app shows this code now. Each code works only once, so someone who saw it can't use it again.
 */
export function redeemAppCode(secondFactor: SecondFactor, code: string): boolean {
  const step = findTimeStep(secondFactor.key, code);
  if (step === undefined || step <= secondFactor.usedStep) return false;
  secondFactor.usedStep = step;
  return true;
}

/**
 * Throws unless the code is a recovery code or the current one from the authenticator app. Accounts without a
 * second factor need no code.
 */
export function checkSecondFactor(database: Database, account: Account, code: string, client: ClientInfo) {
  const { secondFactor } = account;
  if (!secondFactor) return;
  const { recoveryCodes, wrongAttempts } = secondFactor;
  if (getLockedUntil(wrongAttempts)) throw new Refusal(400, 'Too many wrong codes. Try again in 15 minutes.');
  if (redeemAppCode(secondFactor, code) || recoveryCodes.delete(normalizeRecoveryCode(code))) {
    wrongAttempts.count = 0;
    return;
  }
  if (countWrongAttempt(wrongAttempts)) logEvent(database, 'auth.mfa_locked', { target: account, client });
  throw new Refusal(400, 'That code is incorrect.');
}

/**
 * Like `checkSecondFactor`, but rejects recovery codes. Used where new recovery codes are created: someone who finds one
 * code could otherwise replace all of them and lock the owner out.
 */
function checkAppCode(database: Database, account: Account, code: string, client: ClientInfo) {
  if (account.secondFactor?.recoveryCodes.has(normalizeRecoveryCode(code)))
    throw new Refusal(400, "You can't use a recovery code to get new ones. Enter a code from your app.");
  checkSecondFactor(database, account, code, client);
}

/** Shows the next code to people who try the demo household, because they don't have its users' authenticator apps. */
export function showNextCode({ outbox }: Database, { profile, secondFactor }: Account) {
  if (!secondFactor) return;
  const { code, from } = nextCode(secondFactor.key, secondFactor.usedStep);
  outbox.onAuthenticatorCode?.(profile.userName, code, new Date(from));
}

/** True if signing in needs a code. Devices that the person trusts don't need one. */
export function needsSecondFactor(
  { signIn }: Database,
  { id, secondFactor }: Account,
  deviceToken: string | null,
) {
  if (!secondFactor?.isOn) return false;
  const trusted = signIn.trustedDevices.get(deviceToken ?? '');
  return trusted?.userId !== id || trusted.expiresAt <= Date.now();
}

export function trustDevice({ signIn }: Database, userId: string): string {
  const token = createToken();
  signIn.trustedDevices.set(token, { userId, expiresAt: Date.now() + TRUST_MS });
  return token;
}

export const mfaHandlers = {
  getMfaSettings: ({ user: { secondFactor } }) => ({
    enabled: secondFactor?.isOn ?? false,
    recoveryCodesRemaining: secondFactor?.recoveryCodes.size ?? 0,
  }),

  beginMfaSetup({ database, user }) {
    if (user.secondFactor?.isOn) throw new Refusal(400, 'Your authenticator app is already set up.');
    const key = randomBytes(20);
    user.secondFactor = {
      key,
      isOn: false,
      recoveryCodes: new Set(),
      usedStep: 0,
      wrongAttempts: createWrongAttempts(),
    };
    showNextCode(database, user);
    const secret = base32(key);
    const name = encodeURIComponent(user.profile.userName);
    return { secret, otpauthUri: `otpauth://totp/Quorvel:${name}?secret=${secret}&issuer=Quorvel` };
  },

  completeMfaSetup({ database, user, client, body }) {
    const { code } = body(codeCheck);
    if (!user.secondFactor) throw new Refusal(400, 'Please start the setup again.');
    checkAppCode(database, user, code, client);
    user.secondFactor = { ...user.secondFactor, isOn: true, recoveryCodes: newRecoveryCodes() };
    logEvent(database, 'auth.mfa_enabled', { actor: user, client });
    return { recoveryCodes: [...user.secondFactor.recoveryCodes] };
  },

  regenerateMfaRecoveryCodes({ database, user, client, body }) {
    const { code } = body(codeCheck);
    if (!user.secondFactor?.isOn) throw new Refusal(400, 'Set up your authenticator app first.');
    checkAppCode(database, user, code, client);
    user.secondFactor.recoveryCodes = newRecoveryCodes();
    return { recoveryCodes: [...user.secondFactor.recoveryCodes] };
  },

  disableMfa({ database, user, client, body }) {
    checkSecondFactor(database, user, body(codeCheck).code, client);
    logEvent(database, 'auth.mfa_disabled', { actor: user, client });
    user.secondFactor = null;
    signOutEverywhere(database, user.id);
  },
} satisfies Partial<Handlers<typeof accountEndpoints>>;
