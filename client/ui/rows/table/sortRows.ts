/** Missing values are last in both directions. */
export type Sortable = string | number | undefined;

// Sorts "Room 9" before "Room 10" and ignores capitals.
const collator = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });

const compare = (one: string | number, other: string | number) =>
  typeof one === 'number' && typeof other === 'number' ? one - other : collator.compare(`${one}`, `${other}`);

/** Returns a sorted copy. Equal rows keep their order. */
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
