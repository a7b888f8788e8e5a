import { consumeStep, parseStored, saveStep } from '#core/storage/storage.ts';
import { flag, record, text, validOr } from '#rules/checks.ts';

/** A sign-up that waits for its e-mailed code. */
const registration = record({ pendingToken: text(), email: text(), isInvited: flag });
export type Registration = ReturnType<typeof registration>;

const KEY = 'quorvel:signup';

/**
 * Kept for people who leave the page to fetch the code, without the password. Null once it is finished, given up or
 * expired.
 */
export function saveRegistration(pending: Registration | null): void {
  if (pending) saveStep(KEY, JSON.stringify(pending));
  else consumeStep(KEY);
}

export function loadRegistration(): Registration {
  const kept = validOr(registration, parseStored(consumeStep(KEY)), null);
  saveRegistration(kept);
  return kept ?? { pendingToken: '', email: '', isInvited: false };
}
