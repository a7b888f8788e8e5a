/** What a value must be to cross from the page to the program. */
export type Check<Value> = (value: unknown) => value is Value;

/**
 * Maps a tuple of checks to the tuple of values they accept: `[Check<string>, Check<number>]`
 * gives `[string, number]`.
 */
export type Checked<Checks extends readonly Check<unknown>[]> = {
  [Index in keyof Checks]: Checks[Index] extends Check<infer Value> ? Value : never;
};

export const text: Check<string> = value => typeof value === 'string';
export const truth: Check<boolean> = value => typeof value === 'boolean';
/**
 * Zero passes. Fractions, negatives, `NaN` and numeric strings fail, because `isSafeInteger`
 * converts nothing. `Number()` is there for the compiler, which still sees `unknown`.
 */
export const count: Check<number> = (value): value is number =>
  Number.isSafeInteger(value) && Number(value) >= 0;

/**
 * `const` keeps the literal types, so `oneOf(8, 30)` narrows to `8 | 30`.
 */
export const oneOf =
  <const Values extends readonly unknown[]>(...values: Values): Check<Values[number]> =>
  (value): value is Values[number] =>
    values.includes(value);

export const orNull =
  <Value>(check: Check<Value>): Check<Value | null> =>
  (value): value is Value | null =>
    value === null || check(value);

export const optional =
  <Value>(check: Check<Value>): Check<Value | undefined> =>
  (value): value is Value | undefined =>
    value === undefined || check(value);

/** Fields that are not named here are let through unread. */
export const record =
  <Fields extends object>(
    checks: {
      /**
       * `-?` demands a check even for an optional field. A missing field reaches its check as
       * undefined, so such a check has to accept that.
       */
      readonly [Name in keyof Fields]-?: Check<Fields[Name]>;
    },
  ): Check<Fields> =>
  (value): value is Fields =>
    typeof value === 'object' &&
    value !== null &&
    Object.entries<Check<unknown>>(checks).every(([name, check]) => check(Reflect.get(value, name)));
