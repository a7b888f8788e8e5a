const PREFIX = 'table-decor-';

/** The name of what lies on a game table: a board that is laid there hides it by that. */
export const tableDecorName = (table: number): string => `${PREFIX}${table}`;

export const isTableDecor = (part: { readonly name: string } | null): boolean =>
  part?.name.startsWith(PREFIX) ?? false;
