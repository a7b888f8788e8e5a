/** The keys and entries of a record whose order counts: the compiler asks for each of them. */

export const keysOf = <Key extends string>(table: Readonly<Record<Key, unknown>>): readonly Key[] =>
  Object.keys(table) as Key[];

export const entriesOf = <Key extends string, Entry>(
  table: Readonly<Record<Key, Entry>>,
): readonly (readonly [Key, Entry])[] => Object.entries<Entry>(table) as [Key, Entry][];

/** Whether a text names an entry of a record, and nothing that every object has, such as "constructor". */
export const isKeyOf = <Table extends object>(
  table: Table,
  value: unknown,
): value is Extract<keyof Table, string> => typeof value === 'string' && Object.hasOwn(table, value);

/** What a record says of a text that may be anything. */
export const entryAt = <Entry>(
  table: Readonly<Partial<Record<string, Entry>>>,
  key: string,
): Entry | undefined => (Object.hasOwn(table, key) ? table[key] : undefined);
