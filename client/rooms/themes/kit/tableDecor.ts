const PREFIX = 'table-decor-';

/** Returns the name of the decoration on a game table. A board on the table uses it to hide the decoration. */
export const getTableDecorName = (table: number): string => `${PREFIX}${table}`;

export const isTableDecor = (part: { readonly name: string } | null): boolean =>
  part?.name.startsWith(PREFIX) ?? false;
