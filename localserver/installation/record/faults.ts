import { getRefusal } from '../../checks.ts';
import type { Database } from '../../database.ts';

const MAX_KEPT = 500;

/** Records unexpected errors in the server. Refused requests are not errors. */
export function logFault({ installation: { faults } }: Database, failure: unknown) {
  if (getRefusal(failure) || failure instanceof URIError) return;
  faults.unshift({ at: new Date().toISOString(), text: String(failure).slice(0, 300) });
  faults.splice(MAX_KEPT);
}
