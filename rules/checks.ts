import { isColor } from './isColor.ts';
import { isBlank } from './text/cleanName.ts';

/** Thrown for invalid input. The error message is for whoever sent the input. */
export class Invalid extends Error {}

/** Returns the value as `T`, or throws `Invalid`. `name` identifies the value in the error message. */
export type Check<T> = (value: unknown, name: string) => T;

const wrong = (name: string, what: string) => new Invalid(`${name} ${what}.`);

export function text(longest = 200): Check<string> {
  return (value, name) => {
    if (typeof value !== 'string') throw wrong(name, 'must be text');
    // Users can run into this limit, so the error is written for them.
    if (value.length > longest) throw new Invalid(`That's too long. The limit is ${longest} characters.`);
    return value;
  };
}

/** Text of any length, for values from our own pages. */
export const anyText = text(Number.POSITIVE_INFINITY);

/** Trims a text. Rejects it with `refusal` if it has no visible characters. */
export function filled(longest: number, refusal: string): Check<string> {
  return (value, name) => {
    const given = text(longest)(value, name).trim();
    if (isBlank(given)) throw new Invalid(refusal);
    return given;
  };
}

/** A colour that someone picked. An empty string means none. */
export const color: Check<string> = (value, name) => {
  if (value !== '' && !isColor(value)) throw wrong(name, 'must be a color');
  return value;
};

export const number: Check<number> = (value, name) => {
  if (typeof value !== 'number' || !Number.isFinite(value)) throw wrong(name, 'must be a number');
  return value;
};

/** An integer, 0 or greater. */
export const count: Check<number> = (value, name) => {
  if (!Number.isSafeInteger(value) || Number(value) < 0) throw wrong(name, 'must be a count');
  return Number(value);
};

/** An integer from `least` to `most`. */
export const whole =
  (least: number, most: number): Check<number> =>
  (value, name) => {
    if (!Number.isInteger(value) || Number(value) < least || Number(value) > most)
      throw wrong(name, `must be between ${least} and ${most}`);
    return Number(value);
  };

export const flag: Check<boolean> = (value, name) => {
  if (typeof value !== 'boolean') throw wrong(name, 'must be true or false');
  return value;
};

/**
 * A date and time in ISO format. The year must have four digits, because such strings only sort by time if
 * all years are equally long.
 */
export const moment: Check<string> = (value, name) => {
  const date = new Date(typeof value === 'string' ? value : Number.NaN);
  const year = date.getUTCFullYear();
  if (!(year >= 0 && year <= 9999)) throw wrong(name, 'must be a date and time');
  return date.toISOString();
};

export function oneOf<const T extends string | number>(...allowed: readonly T[]): Check<T> {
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

/** Keeps only the valid entries. For lists that other versions have saved, or that many people contribute to. */
export function listOfValid<T>(check: Check<T>): Check<readonly T[]> {
  return (value, name) => {
    if (!Array.isArray(value)) throw wrong(name, 'must be a list');
    return value.flatMap(one => {
      const valid = validOr(check, one, undefined);
      return valid === undefined ? [] : [valid];
    });
  };
}

function getEntries(value: unknown, name: string): readonly [string, unknown][] {
  if (typeof value !== 'object' || value === null || Array.isArray(value))
    throw wrong(name, 'must be a record');
  return Object.entries(value);
}

/** Like `listOfValid`, for a record with any keys. */
export function mapOfValid<T>(check: Check<T>): Check<Readonly<Record<string, T>>> {
  return (value, name) =>
    Object.fromEntries(
      getEntries(value, name).flatMap(([key, one]) => {
        const valid = validOr(check, one, undefined);
        return valid === undefined ? [] : [[key, valid]];
      }),
    );
}

/** Returns only the fields in `fields`. Optional fields that are missing stay missing. */
export function record<T extends object>(fields: { readonly [Name in keyof T]-?: Check<T[Name]> }): Check<T> {
  return (value, name) => {
    const given = new Map(getEntries(value, name));
    const taken = Object.entries<Check<unknown>>(fields)
      .map(([field, check]) => [field, check(given.get(field), field)] as const)
      .filter(([, one]) => one !== undefined);
    return Object.fromEntries(taken) as T;
  };
}

/** Returns the value as `T`, or `otherwise` if it isn't valid. For values whose sender can't be asked to correct them. */
export function validOr<T, Otherwise>(check: Check<T>, value: unknown, otherwise: Otherwise): T | Otherwise {
  try {
    return check(value, 'value');
  } catch (failure) {
    if (failure instanceof Invalid) return otherwise;
    throw failure;
  }
}
