import { consumeStep, parseStored, saveStep } from '#core/storage/storage.ts';
import { flag, record, text, validOr } from '#rules/checks.ts';

/** A sign-up that waits for the code from an e-mail. */
const registration = record({ pendingToken: text(), email: text(), isInvited: flag });
export type Registration = ReturnType<typeof registration>;

const KEY = 'quorvel:signup';

/**
 * Saves a sign-up for people who leave the page to get the code. The password isn't saved. Pass null when the sign-up is
 * finished, cancelled or expired.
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
