import { Failure } from './Failure.tsx';

type Load = {
  readonly error: string;
  reload(): unknown;
  /** Added before the reason, if it isn't clear on its own. */
  readonly lead?: string;
  /** Button text, used if nothing else has failed for the same reason. */
  readonly action?: string;
};

/**
 * Errors of a view that loads several things. If they have the same reason, it is shown once, and
 * one button reloads them all.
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
