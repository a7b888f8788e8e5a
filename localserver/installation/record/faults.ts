import { refusalOf } from '../../checks.ts';
import type { Database } from '../../database.ts';

const MOST_KEPT = 500;

/** Keeps what went wrong in the server itself. What people were refused is no fault. */
export function noteFault({ installation: { faults } }: Database, failure: unknown) {
  if (refusalOf(failure) || failure instanceof URIError) return;
  faults.unshift({ at: new Date().toISOString(), text: String(failure).slice(0, 300) });
  faults.splice(MOST_KEPT);
}
