/** Missing values stand last in either direction. */
export type Sortable = string | number | undefined;

export type Order = {
  /** The column's id. */
  by: string;
  isDown: boolean;
};

// "Room 9" stands before "Room 10", and capitals make no difference.
const names = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

const compare = (one: string | number, other: string | number) =>
  typeof one === 'number' && typeof other === 'number' ? one - other : names.compare(`${one}`, `${other}`);

/** A sorted copy. Rows that are equal keep their order. */
export function sortRows<Row>(
  rows: readonly Row[],
  sortBy: (row: Row) => Sortable,
  isDown = false,
): readonly Row[] {
  const direction = isDown ? -1 : 1;
  return rows
    .map(row => ({ row, value: sortBy(row) }))
    .sort(({ value: one }, { value: other }) => {
      if (one === undefined || other === undefined)
        return Number(one === undefined) - Number(other === undefined);
      return compare(one, other) * direction;
    })
    .map(({ row }) => row);
}
