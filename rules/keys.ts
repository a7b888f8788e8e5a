/**
 * Typed versions of `Object.keys` and `Object.entries`. Lists made from a record are always complete, because the
 * compiler checks the record.
 */

export const getKeys = <Key extends string>(table: Readonly<Record<Key, unknown>>): readonly Key[] =>
  Object.keys(table) as Key[];

export const getEntries = <Key extends string, Entry>(
  table: Readonly<Record<Key, Entry>>,
): readonly (readonly [Key, Entry])[] => Object.entries<Entry>(table) as [Key, Entry][];

/** True if a text is a key of the record. False for names that every object has, such as "constructor". */
export const isKeyOf = <Table extends object>(
  table: Table,
  value: unknown,
): value is Extract<keyof Table, string> => typeof value === 'string' && Object.hasOwn(table, value);

/** Returns the record's entry for any text. Undefined for names that every object has, such as "constructor". */
export const getEntry = <Entry>(
  table: Readonly<Partial<Record<string, Entry>>>,
  key: string,
): Entry | undefined => (Object.hasOwn(table, key) ? table[key] : undefined);
