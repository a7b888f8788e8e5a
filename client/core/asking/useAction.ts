import { useEffect, useRef, useState } from 'react';
import { tellLateFailure } from '../notifications/news.ts';
import { failureText, WENT_WRONG } from '../requests/failure.ts';

/**
 * Whoever leaves so soon after a failure takes what they did for done. Later they have seen it, beside what they pressed: who
 * reads that an invite code does not work, and cancels, is not told so again.
 */
const UNSEEN_MS = 1_000;

/** In place of what is changed, where every press counts, as in a choice that may be changed back at once. */
export const EVERY_PRESS = null;

/** Names what an action changes, where a view can change several things. */
export type Changed = string | typeof EVERY_PRESS;

/** In place of a deed, where nobody who has left misses it: its failure shows elsewhere, or it was to change nothing. */
export const TOLD_HERE_ONLY = null;

/** What is done, in words. */
export type Press = {
  /** Names the action, as in "Blocking Sam", for someone who leaves before it fails. See `tellLateFailure`. */
  readonly deed: string | typeof TOLD_HERE_ONLY;
  /** Shown for a failure without a text of its own. */
  readonly otherwise?: string;
  readonly changed?: Changed;
};

/** How an action went. */
export type Outcome = { readonly text: string; readonly isError?: boolean; readonly changed?: Changed };

/** What somebody does in a view, and how it went. `explain` finds the words for a failure. */
export function useAction(explain: (failure: unknown, otherwise: string) => string = failureText) {
  const [underWay, setUnderWay] = useState<readonly unknown[]>([]);
  const [outcome, setOutcome] = useState<Outcome | null>(null);
  // The state is late for a second press within the same moment.
  const running = useRef(new Set<unknown>());
  /** The last failure of each thing, until it is tried again. */
  const failed = useRef(new Map<Changed, { readonly at: number; tell(): void }>());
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
    { deed, otherwise = WENT_WRONG, changed = '' }: Press,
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
        if (deed !== TOLD_HERE_ONLY) tellLateFailure(deed, failure, explain(failure, WENT_WRONG));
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
    errorAbout: (...things: readonly string[]) =>
      outcome?.isError && things.includes(outcome.changed ?? '') ? outcome.text : '',
    setOutcome,
    /** For an `action` that has to open something with what it was answered. */
    isThere: () => there.current,
    run,
  };
}
