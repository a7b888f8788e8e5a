import type { Opaque } from '#contract/opaque.ts';
import { type Check, Invalid, orNull, text, whole } from '#rules/checks.ts';

/** Refuses a request. The user sees `text`. */
export class Refusal extends Error {
  readonly status: number;

  constructor(status: number, text: string) {
    super(text);
    this.status = status;
  }
}

/** Returns the refusal to send for a failure, or null if the failure is an error in the server itself. */
export function getRefusal(failure: unknown): Refusal | null {
  if (failure instanceof Refusal) return failure;
  return failure instanceof Invalid ? new Refusal(400, failure.message) : null;
}

/** For ids that the client sends back as it received them. */
export const opaqueId: Check<Opaque> = text();

const YEARS_AHEAD = 10;
/** Checks for numbers of minutes, hours and days from now. Much larger numbers would lead to an invalid date. */
export const minutesAhead = whole(0, YEARS_AHEAD * 365 * 24 * 60);
export const hoursAhead = whole(1, YEARS_AHEAD * 365 * 24);
export const daysAhead = whole(1, YEARS_AHEAD * 365);

/**
 * Accepts a file uploaded to this server, or an empty text. An address on another site would let that site
 * track everyone who sees it.
 */
export const ownUpload: Check<string> = (value, name) => {
  const path = text(500)(value, name);
  if (path !== '' && !/^\/api\/uploads\/[\w.-]+$/.test(path))
    throw new Invalid(`${name} must be an upload of this server.`);
  return path;
};

/** Accepts the id of an existing entry, or null. Rejects any other id with the message `refusal`. */
export const existingId =
  (entries: ReadonlyMap<string, unknown>, refusal: string): Check<string | null> =>
  (value, name) => {
    const id = orNull(text())(value, name);
    if (id !== null && !entries.has(id)) throw new Refusal(404, refusal);
    return id;
  };

/** Only accepts true. For optional fields that are either true or missing. */
export const isTrue: Check<true> = (value, name) => {
  if (value !== true) throw new Invalid(`${name} must be true.`);
  return value;
};
