import { randomBytes } from 'node:crypto';
import type { accountEndpoints } from '#contract/people/account.ts';
import { Refusal, record, text } from '../checks.ts';
import type { Account, Database } from '../database.ts';
import type { Handlers } from '../web/handlers.ts';
import { endAllSessions, newToken } from './tokens.ts';
import { base32, isTotpCode } from './totp.ts';

const TRUST_MS = 30 * 24 * 3_600_000;
const RECOVERY_CODES = 10;

const newRecoveryCodes = () =>
  new Set(Array.from({ length: RECOVERY_CODES }, () => randomBytes(5).toString('hex').toUpperCase()));

const codeCheck = record({ code: text() });

/** Accepts the app's current code or a recovery code. */
export function checkSecondFactor({ secondFactor }: Account, code: string) {
  const given = code.trim();
  if (!secondFactor || isTotpCode(secondFactor.key, given)) return;
  if (!secondFactor.recoveryCodes.delete(given.toUpperCase()))
    throw new Refusal(400, 'That code is not right.');
}

/** Whether a sign-in needs a code: only on devices that the person does not trust. */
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
  const token = newToken();
  signIn.trustedDevices.set(token, { userId, expiresAt: Date.now() + TRUST_MS });
  return token;
}

export const mfaHandlers = {
  getMfaSettings: ({ user: { secondFactor } }) => ({
    enabled: secondFactor?.isOn ?? false,
    recoveryCodesRemaining: secondFactor?.recoveryCodes.size ?? 0,
  }),

  beginMfaSetup({ user }) {
    if (user.secondFactor?.isOn) throw new Refusal(400, 'Your authenticator is set up already.');
    const key = randomBytes(20);
    user.secondFactor = { key, isOn: false, recoveryCodes: new Set() };
    const secret = base32(key);
    const name = encodeURIComponent(user.profile.userName);
    return { secret, otpauthUri: `otpauth://totp/Quorvel:${name}?secret=${secret}&issuer=Quorvel` };
  },

  completeMfaSetup({ user, body }) {
    const { code } = body(codeCheck);
    if (!user.secondFactor) throw new Refusal(400, 'Begin the set-up again.');
    checkSecondFactor(user, code);
    user.secondFactor = { ...user.secondFactor, isOn: true, recoveryCodes: newRecoveryCodes() };
    return { recoveryCodes: [...user.secondFactor.recoveryCodes] };
  },

  regenerateMfaRecoveryCodes({ user, body }) {
    const { code } = body(codeCheck);
    if (!user.secondFactor?.isOn) throw new Refusal(400, 'Set up your authenticator first.');
    checkSecondFactor(user, code);
    user.secondFactor.recoveryCodes = newRecoveryCodes();
    return { recoveryCodes: [...user.secondFactor.recoveryCodes] };
  },

  disableMfa({ database, user, body }) {
    checkSecondFactor(user, body(codeCheck).code);
    user.secondFactor = null;
    endAllSessions(database, user.id);
  },
} satisfies Partial<Handlers<typeof accountEndpoints>>;
