import { Failure } from './Failure.tsx';

type Load = {
  readonly error: string;
  reload(): unknown;
  /** Stands before the reason, where that is not clear by itself. */
  readonly lead?: string;
  /** What the button says that tries only this one again. */
  readonly action?: string;
};

/** What of several things in one view could not be loaded. A reason that they share is told once, and all are tried again. */
export function Failures({ of }: { readonly of: readonly Load[] }) {
  const reasons = new Set(of.map(({ error }) => error).filter(Boolean));
  return [...reasons].map(reason => {
    const failed = of.filter(({ error }) => error === reason);
    const { lead = '', action } = (failed.length === 1 && failed[0]) || {};
    return (
      <Failure
        key={reason}
        text={lead + reason}
        action={action}
        onRetry={() => Promise.all(failed.map(load => load.reload()))}
      />
    );
  });
}
