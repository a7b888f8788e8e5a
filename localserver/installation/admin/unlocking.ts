/*
 * Checks the owner's password and authenticator code, and opens or closes their admin console. An
 * unlock stores a new token in database.installation.consoles, where guardConsole looks it up on
 * later requests; locking deletes that entry. Wrong attempts are counted on user.wrongUnlocks,
 * which the status, the limit and the reset after a success all share.
 */
import type { adminEndpoints } from '#contract/installation/admin.ts';
import { record, text } from '#rules/checks.ts';
import { Refusal } from '../../checks.ts';
import { redeemAppCode, showNextCode } from '../../people/mfa.ts';
import { passwordMatches } from '../../people/passwords.ts';
import { createToken } from '../../people/tokens.ts';
import { countWrongAttempt, getLockedUntil } from '../../people/wrongAttempts.ts';
import type { Handlers } from '../../web/handlers.ts';
import { logEvent } from '../record/auditLog.ts';
import { hasMfa } from './people.ts';

export const unlockingHandlers = {
  adminStatus({ database, user }) {
    if (hasMfa(user)) showNextCode(database, user);
    return { mfaEnabled: hasMfa(user), lockedUntil: getLockedUntil(user.wrongUnlocks) };
  },

  async adminUnlock({ database, user, client, body }) {
    const { password, code } = body(record({ password: text(), code: text() }));
    const { secondFactor, wrongUnlocks } = user;
    if (!secondFactor?.isOn) {
      logEvent(database, 'admin.unlock_no_mfa', { actor: user, client });
      throw new Refusal(400, 'Turn on multi-factor authentication first.');
    }
    const isRight = await passwordMatches(password, user);
    // Check the limit after the password, not before: checking the password takes a while, and parallel attempts
    // would get around the limit.
    if (getLockedUntil(wrongUnlocks))
      throw new Refusal(429, 'Too many wrong attempts. Try again in 15 minutes.');
    // The password is tested first, so a wrong one leaves the code unredeemed. Both kinds of
    // mistake count towards the same limit and get the same message, which doesn't tell which part
    // was wrong.
    if (!isRight || !redeemAppCode(secondFactor, code)) {
      logEvent(database, 'admin.unlock_failed', { actor: user, client });
      if (countWrongAttempt(wrongUnlocks)) logEvent(database, 'admin.unlock_locked', { actor: user, client });
      showNextCode(database, user);
      throw new Refusal(400, 'Wrong password or code. Each code works only once.');
    }
    wrongUnlocks.count = 0;
    const token = createToken();
    const now = Date.now();
    // Both times start equal. guardConsole moves lastUsed forward but leaves unlockedAt alone, so
    // the console closes 30 minutes after this moment at the latest.
    database.installation.consoles.set(token, { userId: user.id, unlockedAt: now, lastUsed: now });
    logEvent(database, 'admin.unlock', { actor: user, client });
    return { token };
  },

  adminLock({ database, user, client, adminSession = '' }) {
    database.installation.consoles.delete(adminSession);
    logEvent(database, 'admin.lock', { actor: user, client });
    showNextCode(database, user);
  },
} satisfies Partial<Handlers<typeof adminEndpoints>>;
