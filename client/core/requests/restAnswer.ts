import { parseStored } from '../storage/storage.ts';
import { Failure, type FailureKind, UNREACHABLE_TEXT } from './failure.ts';

type RestAnswer = { readonly status: number; readonly body: string };

/** These responses mean "not now". The server has not handled the request. */
const NOT_NOW = [408, 429];

/** Only a 4xx is a refusal. After a 5xx, the request may have been carried out in part. */
function getKindOfStatus(status: number): FailureKind {
  if (NOT_NOW.includes(status)) return 'unsent';
  return status >= 400 && status < 500 ? 'refused' : 'unknown';
}

/** Returns the server's response, or undefined if it is empty. Throws a `Failure` with the server's text for an error. */
export function readRestAnswer({ status, body }: RestAnswer): unknown {
  const isOk = status >= 200 && status < 300;
  if (isOk && body === '') return undefined;
  const answer = parseStored(body);
  if (isOk && answer !== undefined) return answer;
  const { error } = Object(answer);
  if (typeof error === 'string' && error) throw new Failure(getKindOfStatus(status), error, status);
  // A proxy has answered with its own page.
  const isUnreachable = isOk || [502, 503, 504].includes(status);
  throw new Failure(getKindOfStatus(status), isUnreachable ? UNREACHABLE_TEXT : '', status);
}
