import { useEffect, useRef, useState } from 'react';
import { showLateFailure } from '../notifications/toastMessage.ts';
import { getFailureText, UNKNOWN_ERROR_TEXT } from '../requests/failure.ts';

/**
 * If the view closes this soon after a failure, the user hasn't read the error text yet, so a toast shows it again. Someone
 * who closes the view later needs no toast.
 */
const UNSEEN_MS = 1_000;

/**
 * Pass this as `changed` if an action must start even while the last one is running, such as for a choice that can be
 * changed back immediately.
 */
export const ALWAYS_RUN = null;

/** Identifies what an action changes, if a view can change several things. */
export type ActionTarget = string | typeof ALWAYS_RUN;

/**
 * Pass this as `actionName` if a failure doesn't matter to someone who has left the view, because it is shown elsewhere, or
 * because the action changes nothing, as with a refresh.
 */
export const NO_LATE_NOTICE = null;

export type ActionInfo = {
  /**
   * Name of the action, such as "Blocking Sam", for the toast that appears if the action fails after the user has
   * left. See `showLateFailure`.
   */
  readonly actionName: string | typeof NO_LATE_NOTICE;
  /** Shown if the failure has no text of its own. */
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
  /** The last failure for each `changed`, until the next try. */
  const failed = useRef(new Map<ActionTarget, { readonly at: number; showLater(): void }>());
  const isMounted = useRef(true);
  useEffect(() => {
    isMounted.current = true;
    const failures = failed.current;
    return () => {
      isMounted.current = false;
      for (const { at, showLater } of failures.values()) if (Date.now() - at < UNSEEN_MS) showLater();
    };
  }, []);

  /**
   * Runs an action. If the action returns a text, that is shown as a success; other results are ignored. A failure is shown
   * until the next try, or as a toast if the view closes before the user can have read it. Does nothing while another
   * action for the same `changed` is running. Returns true if the action succeeded and the view is still open. Only then
   * may the caller open or close something else.
   */
  async function run(
    { actionName, errorText = UNKNOWN_ERROR_TEXT, changed = '' }: ActionInfo,
    action: () => Promise<unknown>,
  ): Promise<boolean> {
    const updateRunning = () => setRunningIds([...running.current]);
    const id = changed ?? Symbol();
    if (running.current.has(id)) return false;
    running.current.add(id);
    updateRunning();
    setOutcome(null);
    failed.current.delete(changed);
    try {
      const text = await action();
      // Keeps the error text of another action that has failed in the meantime.
      if (text && typeof text === 'string') setOutcome(last => (last?.isError ? last : { text, changed }));
      return isMounted.current;
    } catch (failure) {
      const showLater = () => {
        if (actionName !== NO_LATE_NOTICE)
          showLateFailure(actionName, failure, explain(failure, UNKNOWN_ERROR_TEXT));
      };
      if (isMounted.current) {
        setOutcome({ text: explain(failure, errorText), isError: true, changed });
        failed.current.set(changed, { at: Date.now(), showLater });
      } else showLater();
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
     * The last error text if the failed action was about one of `things`. For views that show the error
     * next to the item it is about.
     */
    getErrorFor: (...things: readonly string[]) =>
      outcome?.isError && things.includes(outcome.changed ?? '') ? outcome.text : '',
    setOutcome,
    /** False after the view has closed. For an `action` that opens something when it succeeds. */
    isMounted: () => isMounted.current,
    run,
  };
}
