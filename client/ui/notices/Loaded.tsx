import type { ReactNode } from 'react';
import { Failure } from './Failure.tsx';

type LoadedProps<Data> = {
  /** The data, if loaded, and the error of the last attempt. */
  readonly from: {
    readonly data: Data | undefined;
    readonly error: string;
    /** True if the data belongs to the previous request. If it is empty, the new request may still find something. */
    readonly isEarlier?: boolean;
    reload(): Promise<unknown>;
  };
  readonly loading: ReactNode;
  /** Shown if the list is empty, but not if loading failed. */
  readonly empty: ReactNode;
  readonly children: (data: Data) => ReactNode;
};

/**
 * Shows a list from the server, or that the list is loading, is empty or could not be loaded. If reloading fails,
 * the old data stays visible.
 */
export function Loaded<Data extends readonly unknown[]>({
  from,
  loading,
  empty,
  children,
}: LoadedProps<Data>) {
  const { data, error, isEarlier, reload } = from;
  const isLoading = data === undefined || (isEarlier && data.length === 0);
  return (
    <>
      {error && <Failure text={error} onRetry={reload} />}
      {isLoading ? !error && loading : data.length === 0 ? empty : children(data)}
    </>
  );
}
