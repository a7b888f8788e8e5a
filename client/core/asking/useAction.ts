import { useEffect, useRef, useState } from 'react';
import { showLateFailure } from '../notifications/toastMessage.ts';
import { getFailureText, UNKNOWN_ERROR_TEXT } from '../requests/failure.ts';

/**
 * Whoever leaves so soon after a failure takes what they did for done. Later they have seen it, beside what they pressed: who
 * reads that an invite code does not work, and cancels, is not told so again.
 */
const UNSEEN_MS = 1_000;

/** In place of what is changed, where every press counts, as in a choice that may be changed back at once. */
export const ALWAYS_RUN = null;

/** Names what an action changes, where a view can change several things. */
export type ActionTarget = string | typeof ALWAYS_RUN;

/** In place of a deed, where nobody who has left misses it: its failure shows elsewhere, or it was to change nothing. */
export const NO_LATE_NOTICE = null;

/** What is done, in words. */
export type ActionInfo = {
  /** Names the action, as in "Blocking Sam", for someone who leaves before it fails. See `showLateFailure`. */
  readonly actionName: string | typeof NO_LATE_NOTICE;
  /** Shown for a failure without a text of its own. */
  readonly otherwise?: string;
  readonly changed?: ActionTarget;
};

/** How an action went. */
export type Outcome = { readonly text: string; readonly isError?: boolean; readonly changed?: ActionTarget };

/** What somebody does in a view, and how it went. `getErrorText` finds the words for a failure. */
export function useAction(explain: (failure: unknown, otherwise: string) => string = getFailureText) {
  const [underWay, setUnderWay] = useState<readonly unknown[]>([]);
  const [outcome, setOutcome] = useState<Outcome | null>(null);
  // The state is late for a second press within the same moment.
  const running = useRef(new Set<unknown>());
  /** The last failure of each thing, until it is tried again. */
  const failed = useRef(new Map<ActionTarget, { readonly at: number; tell(): void }>());
  const there = useRef(true);
  useEffect(() => {
    there.current = true;
    const failures = failed.current;
    return () => {
      there.current = false;
      for (const { at, tell } of failures.values()) if (Date.now() - at < UNSEEN_MS) tell();
    };
  }, []);

  /**
   * A text that `action` gives is shown as its success; anything else it gives is ignored. A failure is shown until the next
   * try, or told by a toast once the view is gone, also when that was too soon to have seen it. A second press for the same
   * `changed` does nothing while the first is under way, and the outcome can be shown beside what was changed. Gives whether
   * it has succeeded and the view is still there: only then may something close or open.
   */
  async function run(
    { actionName, otherwise = UNKNOWN_ERROR_TEXT, changed = '' }: ActionInfo,
    action: () => Promise<unknown>,
  ): Promise<boolean> {
    const mark = () => setUnderWay([...running.current]);
    const press = changed ?? Symbol();
    if (running.current.has(press)) return false;
    running.current.add(press);
    mark();
    setOutcome(null);
    failed.current.delete(changed);
    try {
      const text = await action();
      // Something else may have failed meanwhile.
      if (text && typeof text === 'string') setOutcome(last => (last?.isError ? last : { text, changed }));
      return there.current;
    } catch (failure) {
      const tell = () => {
        if (actionName !== NO_LATE_NOTICE)
          showLateFailure(actionName, failure, explain(failure, UNKNOWN_ERROR_TEXT));
      };
      if (there.current) {
        setOutcome({ text: explain(failure, otherwise), isError: true, changed });
        failed.current.set(changed, { at: Date.now(), tell });
      } else tell();
      return false;
    } finally {
      running.current.delete(press);
      mark();
    }
  }
  return {
    busy: underWay.length > 0,
    isBusyWith: (changed: string) => underWay.includes(changed),
    outcome,
    /** The reason of the last failure, for parts that show nothing else. */
    error: outcome?.isError ? outcome.text : '',
    /** The same, where a view shows one of several things: what became of another is told elsewhere. */
    getErrorFor: (...things: readonly string[]) =>
      outcome?.isError && things.includes(outcome.changed ?? '') ? outcome.text : '',
    setOutcome,
    /** For an `action` that has to open something with what it was answered. */
    isMounted: () => there.current,
    run,
  };
}
