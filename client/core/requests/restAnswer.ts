import { parseStored } from '../storage/storage.ts';
import { Failure, type FailureKind, UNREACHABLE_TEXT } from './failure.ts';

type RestAnswer = { readonly status: number; readonly body: string };

/** A portal or a proxy may answer in the server's place, with a page of its own and the time of its own clock. */
export const isFromServer = ({ status, headers }: Response): boolean =>
  status === 204 || headers.get('Content-Type')?.includes('json') === true;

/** For what got no answer. */
export const createNoAnswerFailure = (cause?: unknown) => new Failure('unknown', UNREACHABLE_TEXT, 0, cause);

/** Answers that mean "not now": the server has not looked at what it was asked. */
const NOT_NOW = [408, 429];

/** Only a 4xx is a refusal. After a 5xx of the server or a proxy, the request may have been carried out in part. */
function fateOfStatus(status: number): FailureKind {
  if (NOT_NOW.includes(status)) return 'unsent';
  return status >= 400 && status < 500 ? 'refused' : 'unknown';
}

/** What the server has answered; nothing for a 204. Else the failure, in the server's own words if it has any. */
export function readRestAnswer({ status, body }: RestAnswer): unknown {
  if (status === 204) return undefined;
  const answer = parseStored(body);
  const isOk = status >= 200 && status < 300;
  if (isOk && answer !== undefined) return answer;
  const { error } = Object(answer);
  if (typeof error === 'string' && error) throw new Failure(fateOfStatus(status), error, status);
  // A proxy's page, in the server's place.
  const isAway = isOk || [502, 503, 504].includes(status);
  throw new Failure(fateOfStatus(status), isAway ? UNREACHABLE_TEXT : '', status);
}
