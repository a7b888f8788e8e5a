import type { ReactNode } from 'react';
import { Failure } from './Failure.tsx';

type LoadedProps<Data> = {
  /** What was asked for: its data once they are there, and why the newest load failed. */
  readonly from: {
    readonly data: Data | undefined;
    readonly error: string;
    /** The data are what was there before another question: if that was nothing, it says nothing about this one. */
    readonly isEarlier?: boolean;
    reload(): Promise<unknown>;
  };
  readonly loading: ReactNode;
  /** Stands there when there is nothing, never when nothing could be loaded. */
  readonly empty: ReactNode;
  readonly children: (data: Data) => ReactNode;
};

/** A list from the server, or what there is to say instead. What was shown stays when a later load fails. */
export function Loaded<Data extends readonly unknown[]>({
  from,
  loading,
  empty,
  children,
}: LoadedProps<Data>) {
  const { data, error, isEarlier, reload } = from;
  const isAwaited = data === undefined || (isEarlier && data.length === 0);
  return (
    <>
      {error && <Failure text={error} onRetry={reload} />}
      {isAwaited ? !error && loading : data.length === 0 ? empty : children(data)}
    </>
  );
}
