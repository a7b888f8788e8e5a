/**
 * Typed versions of `Object.keys` and `Object.entries`. The compiler ensures that a record has all keys, so a list
 * made from one is complete.
 */

export const getKeys = <Key extends string>(table: Readonly<Record<Key, unknown>>): readonly Key[] =>
  Object.keys(table) as Key[];

export const getEntries = <Key extends string, Entry>(
  table: Readonly<Record<Key, Entry>>,
): readonly (readonly [Key, Entry])[] => Object.entries<Entry>(table) as [Key, Entry][];

/** True if the value is one of the record's own keys. False for inherited names, such as "constructor". */
export const isKeyOf = <Table extends object>(
  table: Table,
  value: unknown,
): value is Extract<keyof Table, string> => typeof value === 'string' && Object.hasOwn(table, value);

/** Returns the record's entry for this key. Undefined for inherited names, such as "constructor". */
export const getEntry = <Entry>(
  table: Readonly<Partial<Record<string, Entry>>>,
  key: string,
): Entry | undefined => (Object.hasOwn(table, key) ? table[key] : undefined);
