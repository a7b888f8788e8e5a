import { useEffect, useRef, useState } from 'react';
import { showLateFailure } from '../notifications/toastMessage.ts';
import { getFailureText, UNKNOWN_ERROR_TEXT } from '../requests/failure.ts';

/**
 * Pass this as `changed` if an action must start even while the last one is running, such as for a choice that can be
 * changed back immediately.
 */
export const ALWAYS_RUN = null;

/** Identifies what an action changes, if a view can change several things. */
export type ActionTarget = string | typeof ALWAYS_RUN;

type ActionInfo = {
  /**
   * Says what failed, such as "Could not remove Maya." Shown if the failure has no text of its own, and in a toast if the
   * view has closed. Leave it out if a failure doesn't matter to someone who has left, as with a refresh.
   */
  readonly errorText?: string;
  readonly changed?: ActionTarget;
};

export type Outcome = { readonly text: string; readonly isError?: boolean; readonly changed?: ActionTarget };

/**
 * Use this for everything that a press starts and that can fail. Tracks which actions are running, and the success or error
 * text to show. `explain` returns the error text of a failure.
 */
export function useAction(explain: (failure: unknown, errorText: string) => string = getFailureText) {
  const [runningIds, setRunningIds] = useState<readonly unknown[]>([]);
  const [outcome, setOutcome] = useState<Outcome | null>(null);
  // A ref, because the state isn't updated yet when a second press follows immediately.
  const running = useRef(new Set<unknown>());
  const isMounted = useRef(true);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);

  /**
   * Runs an action. If the action returns a text, that is shown as a success; other results are ignored. A failure is shown
   * until the next try, or as a toast if the view has closed. Does nothing while another action for the same `changed` is
   * running. Returns true if the action succeeded and the view is still open. Only then may the caller open or close
   * something else.
   */
  async function run(
    { errorText, changed = '' }: ActionInfo,
    action: () => Promise<unknown>,
  ): Promise<boolean> {
    const updateRunning = () => setRunningIds([...running.current]);
    const id = changed ?? Symbol();
    if (running.current.has(id)) return false;
    running.current.add(id);
    updateRunning();
    setOutcome(null);
    try {
      const text = await action();
      // Keeps the error text of another action that has failed in the meantime.
      if (text && typeof text === 'string') setOutcome(last => (last?.isError ? last : { text, changed }));
      return isMounted.current;
    } catch (failure) {
      if (isMounted.current)
        setOutcome({ text: explain(failure, errorText ?? UNKNOWN_ERROR_TEXT), isError: true, changed });
      else if (errorText) showLateFailure(errorText, failure);
      return false;
    } finally {
      running.current.delete(id);
      updateRunning();
    }
  }
  return {
    busy: runningIds.length > 0,
    isBusyWith: (changed: string) => runningIds.includes(changed),
    outcome,
    /** The last error text, for views that show no success text. */
    error: outcome?.isError ? outcome.text : '',
    /**
     * The last error text if the failed action had this `changed`. For views that show the error next to the item it is
     * about.
     */
    getErrorFor: (changed: string) => (outcome?.isError && outcome.changed === changed ? outcome.text : ''),
    setOutcome,
    /** False after the view has closed. For an `action` that opens something when it succeeds. */
    isMounted: () => isMounted.current,
    run,
  };
}
