import type { ComponentProps, ReactNode } from 'react';
import type { LoadedData } from '#core/loading/useLoaded.ts';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { Skeleton } from '#ui/notices/Skeleton.tsx';
import { Table } from '#ui/rows/table/Table.tsx';

type From<Data> = Pick<LoadedData<Data>, 'data' | 'error' | 'isEarlier' | 'reload'>;

type LoadedViewProps<Data> = {
  readonly from: From<Data>;
  readonly loading?: ReactNode;
  readonly children: (data: Data) => ReactNode;
};

/** Like `Loaded`, but for data that isn't a list, so there is no empty state. */
export const LoadedView = <Data,>({ from, loading = WAITING, children }: LoadedViewProps<Data>) => (
  <Loaded
    from={{ ...from, data: from.data === undefined ? undefined : ([from.data] as const) }}
    loading={loading}
    empty={null}
  >
    {([data]) => children(data)}
  </Loaded>
);

export const WAITING = <Skeleton rows={4} />;

type LoadedTableProps<Row> = Omit<ComponentProps<typeof Table<Row>>, 'rows'> & {
  readonly from: From<readonly Row[]>;
};

/** A table that shows its columns while its rows are loading. */
export function LoadedTable<Row>({ from, ...table }: LoadedTableProps<Row>) {
  const show = (rows?: readonly Row[]) => <Table {...table} rows={rows} />;
  return (
    <Loaded from={from} loading={show()} empty={table.empty}>
      {show}
    </Loaded>
  );
}
