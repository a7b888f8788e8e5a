import { ArrowDown, ArrowUp } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { joinClasses } from '../../joinClasses.ts';
import { type Sortable, sortRows } from './sortRows.ts';
import './table.css';

export type Column<Row> = {
  id: string;
  title: string;
  cell(row: Row): ReactNode;
  /** Returns the value to sort by. Columns without it can't be sorted. */
  sortBy?(row: Row): Sortable;
  /** Aligns the column's numbers on the right. */
  isNumber?: boolean;
  /** Hidden if the table is narrow, but shown on cards. */
  isExtra?: boolean;
};

type TableProps<Row> = {
  /** Accessible name, such as "Accounts". */
  label: string;
  /** The first column names the row, and becomes the title if the row is shown as a card. */
  columns: readonly [Column<Row>, ...Column<Row>[]];
  /** Undefined while loading. */
  rows: readonly Row[] | undefined;
  getId(row: Row): string;
  actions?(row: Row): ReactNode;
  /** Shown instead of the table if there are no rows. */
  empty: ReactNode;
  /** Id of the row whose details are open. */
  selected?: string;
};

const WAITING = [0, 1, 2, 3];

/** A table with sortable columns. If there is no room for columns, each row becomes a card. */
export function Table<Row>({ label, columns, rows, getId, actions, empty, selected }: TableProps<Row>) {
  const [{ by, isDown }, setOrder] = useState<{ by?: string; isDown?: boolean }>({});
  const sorter = columns.find(column => column.id === by)?.sortBy;
  const sorted = rows && sorter ? sortRows(rows, sorter, isDown) : rows;
  if (rows?.length === 0) return empty;
  return (
    <div className="data-table">
      <table aria-label={label} aria-busy={!rows}>
        <thead>
          <tr>
            {columns.map(({ id, title, sortBy, isNumber, isExtra }) => {
              const isSorted = id === by;
              const Arrow = isSorted && isDown ? ArrowDown : ArrowUp;
              return (
                <th
                  key={id}
                  scope="col"
                  className={joinClasses(isNumber && 'number', isExtra && 'extra')}
                  aria-sort={isSorted ? (isDown ? 'descending' : 'ascending') : undefined}
                >
                  {sortBy ? (
                    <button type="button" onClick={() => setOrder({ by: id, isDown: isSorted && !isDown })}>
                      {title}
                      <Arrow className="icon-tiny" />
                    </button>
                  ) : (
                    title
                  )}
                </th>
              );
            })}
            {actions && (
              <th scope="col">
                <span className="visually-hidden">Actions</span>
              </th>
            )}
          </tr>
        </thead>
        <tbody>
          {sorted?.map(row => (
            <tr key={getId(row)} aria-selected={getId(row) === selected || undefined}>
              {columns.map(({ id, title, cell, isNumber, isExtra }) => (
                <td
                  key={id}
                  data-title={title}
                  className={joinClasses(isNumber && 'number', isExtra && 'extra')}
                >
                  {cell(row)}
                </td>
              ))}
              {actions && <td className="actions">{actions(row)}</td>}
            </tr>
          ))}
          {!sorted &&
            WAITING.map(line => (
              <tr key={line} className="waiting">
                {columns.map(({ id, isExtra }) => (
                  <td key={id} className={joinClasses(isExtra && 'extra')}>
                    <i className="skeleton-bar" />
                  </td>
                ))}
                {actions && <td />}
              </tr>
            ))}
        </tbody>
      </table>
      {!rows && (
        <span className="visually-hidden" role="status">
          Loading
        </span>
      )}
    </div>
  );
}
