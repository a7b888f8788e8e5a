/** A request that is turned down. The text reaches the person who asked. */
export class Refusal extends Error {
  readonly status: number;

  constructor(status: number, text: string) {
    super(text);
    this.status = status;
  }
}

/** Gives a value from outside with its type, or refuses the request it came in. */
export type Check<T> = (value: unknown, name: string) => T;

function wrong(name: string, what: string): Refusal {
  return new Refusal(400, `${name} ${what}.`);
}

export function text(longest = 200): Check<string> {
  return (value, name) => {
    if (typeof value !== 'string') throw wrong(name, 'must be a text');
    // The one of these refusals that people can run into.
    if (value.length > longest) throw new Refusal(400, `That is too long: ${longest} characters at most.`);
    return value;
  };
}

/** A text with something in it, without the blanks around it. Otherwise the person reads the refusal. */
export function filled(longest: number, refusal: string): Check<string> {
  return (value, name) => {
    const given = text(longest)(value, name).trim();
    if (!given) throw new Refusal(400, refusal);
    return given;
  };
}

export const number: Check<number> = (value, name) => {
  if (typeof value !== 'number' || !Number.isFinite(value)) throw wrong(name, 'must be a number');
  return value;
};

/** A file that was uploaded here, or nothing. Another site's address would tell that site everybody who looks. */
export const ownUpload: Check<string> = (value, name) => {
  const path = text(500)(value, name);
  if (path !== '' && !/^\/api\/uploads\/[\w.-]+$/.test(path))
    throw wrong(name, 'must be an upload of this server');
  return path;
};

export const flag: Check<boolean> = (value, name) => {
  if (typeof value !== 'boolean') throw wrong(name, 'must be true or false');
  return value;
};

/** A date and time, as ISO text. */
export const moment: Check<string> = (value, name) => {
  if (typeof value !== 'string' || Number.isNaN(Date.parse(value)))
    throw wrong(name, 'must be a date and time');
  return new Date(value).toISOString();
};

export function oneOf<T extends string>(...allowed: readonly T[]): Check<T> {
  return (value, name) => {
    const found = allowed.find(one => one === value);
    if (found === undefined) throw wrong(name, `must be one of ${allowed.join(', ')}`);
    return found;
  };
}

export function orNull<T>(check: Check<T>): Check<T | null> {
  return (value, name) => (value === null || value === undefined ? null : check(value, name));
}

export function optional<T>(check: Check<T>): Check<T | undefined> {
  return (value, name) => (value === undefined ? undefined : check(value, name));
}

export function either<One, Other>(one: Check<One>, other: Check<Other>): Check<One | Other> {
  return (value, name) => {
    try {
      return one(value, name);
    } catch {
      return other(value, name);
    }
  };
}

export function list<T>(check: Check<T>, longest = 1000): Check<readonly T[]> {
  return (value, name) => {
    if (!Array.isArray(value)) throw wrong(name, 'must be a list');
    if (value.length > longest) throw wrong(name, `must have at most ${longest} entries`);
    return value.map((one, index) => check(one, `${name}[${index}]`));
  };
}

/** Takes the named fields and leaves everything else behind. Absent optional fields stay absent. */
export function record<T extends object>(fields: { readonly [Name in keyof T]-?: Check<T[Name]> }): Check<T> {
  return (value, name) => {
    if (typeof value !== 'object' || value === null || Array.isArray(value))
      throw wrong(name, 'must be a record');
    const given = new Map<string, unknown>(Object.entries(value));
    const taken = Object.entries<Check<unknown>>(fields)
      .map(([field, check]) => [field, check(given.get(field), field)] as const)
      .filter(([, one]) => one !== undefined);
    return Object.fromEntries(taken) as T;
  };
}
