import { Failure } from './Failure.tsx';

type Load = {
  readonly error: string;
  reload(): unknown;
  /** Says what failed. Shown before the error if nothing else has failed for the same reason. */
  readonly lead?: string;
  /** Text of the retry button, if nothing else has failed for the same reason. */
  readonly action?: string;
};

/**
 * Errors of a view that loads several things. If several have the same error, it is shown once, with one
 * button that reloads them all.
 */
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
