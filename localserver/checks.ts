import { type Check, Invalid, orNull, text, whole } from '#rules/checks.ts';

/** A request that is turned down. The text reaches the person who asked; `more` goes along for their client. */
export class Refusal extends Error {
  readonly status: number;
  readonly more: Readonly<Record<string, string>>;

  constructor(status: number, text: string, more = {}) {
    super(text);
    this.status = status;
    this.more = more;
  }
}

/** What a failure tells the person who asked; null when it is a fault of the server's own. */
export function refusalOf(failure: unknown): Refusal | null {
  if (failure instanceof Refusal) return failure;
  return failure instanceof Invalid ? new Refusal(400, failure.message) : null;
}

const YEARS_AHEAD = 10;
/** How far ahead something may lie or last. Beyond what a calendar holds, no date could be made of it. */
export const minutesAhead = whole(0, YEARS_AHEAD * 365 * 24 * 60);
export const hoursAhead = whole(1, YEARS_AHEAD * 365 * 24);
export const daysAhead = whole(1, YEARS_AHEAD * 365);

/** What a field without seconds calls now may be over by the time it arrives. */
const FORGIVEN_MS = 2 * 60_000;

/** For the moment of something planned. Whose clock is slow would otherwise do at once what is meant for later. */
export function checkNotOver(moment: string) {
  if (Date.parse(moment) < Date.now() - FORGIVEN_MS)
    throw new Refusal(400, "That time has already passed. Check this device's clock.");
}

/** A file that was uploaded here, or nothing. Another site's address would tell that site everybody who looks. */
export const ownUpload: Check<string> = (value, name) => {
  const path = text(500)(value, name);
  if (path !== '' && !/^\/api\/uploads\/[\w.-]+$/.test(path))
    throw new Invalid(`${name} must be an upload of this server.`);
  return path;
};

/** The id of something that is there, or none. Otherwise the person reads `refusal`. */
export const idIn =
  (known: ReadonlyMap<string, unknown>, refusal: string): Check<string | null> =>
  (value, name) => {
    const id = orNull(text())(value, name);
    if (id !== null && !known.has(id)) throw new Refusal(404, refusal);
    return id;
  };

/** For what can only be confirmed. */
export const isTrue: Check<true> = (value, name) => {
  if (value !== true) throw new Invalid(`${name} must be true.`);
  return value;
};
