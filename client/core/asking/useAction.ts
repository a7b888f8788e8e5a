import { useEffect, useRef, useState } from 'react';
import { tellNews } from '../notices/news.ts';
import { failureText, WENT_WRONG } from '../requests/failure.ts';

/** What is said of an action, and what that was about. */
export type Notice = { readonly text: string; readonly isError?: boolean; readonly about?: string | null };

/** What somebody does in a view, and how it went. `explain` finds the words for a failure. */
export function useAction(explain: (failure: unknown, otherwise: string) => string = failureText) {
  const [underWay, setUnderWay] = useState<readonly unknown[]>([]);
  const [notice, setNotice] = useState<Notice | null>(null);
  // The state is late for a second press within the same moment.
  const running = useRef(new Set<unknown>());
  const there = useRef(false);
  useEffect(() => {
    there.current = true;
    return () => {
      there.current = false;
    };
  }, []);

  /**
   * A text that `action` gives tells of its success; whatever else it gives is nobody's concern. `otherwise` stands for a
   * failure without words, whose reason stays until the next try. `about` names what is changed, where a view can change
   * several things: a second press does nothing while the first one for the same is under way. It is null where every
   * press counts, as in a choice that may be changed back at once. Gives whether it has succeeded and the view is still
   * there: only then may something close or open, since whoever has left is busy elsewhere.
   */
  async function run(
    otherwise: string,
    action: () => Promise<unknown>,
    about: string | null = '',
  ): Promise<boolean> {
    const mark = () => setUnderWay([...running.current]);
    const press = about ?? Symbol();
    if (running.current.has(press)) return false;
    running.current.add(press);
    mark();
    setNotice(null);
    try {
      const text = await action();
      // Something else may have failed meanwhile.
      if (text && typeof text === 'string') setNotice(last => (last?.isError ? last : { text, about }));
      return there.current;
    } catch (failure) {
      setNotice({ text: explain(failure, otherwise), isError: true, about });
      return false;
    } finally {
      running.current.delete(press);
      mark();
    }
  }
  return {
    busy: underWay.length > 0,
    isBusyWith: (about: string) => underWay.includes(about),
    notice,
    /** The reason of the last failure, for parts that show nothing else. */
    error: notice?.isError ? notice.text : '',
    /** The same, where a view shows one of several things: what became of another is told elsewhere. */
    errorAbout: (...abouts: readonly string[]) =>
      notice?.isError && abouts.includes(notice.about ?? '') ? notice.text : '',
    setNotice,
    /** For an `action` that has to open something with what it was answered. */
    isThere: () => there.current,
    run,
    /**
     * For an `action` that keeps somebody away, or from something: whoever has left by the time that it fails has taken it
     * for done, and is told. `deed` names it, as in "Blocking Sam".
     */
    orTell: (deed: string, action: () => Promise<unknown>) => () =>
      action().catch(failure => {
        if (!there.current)
          tellNews({ title: `${deed} may have failed`, text: explain(failure, WENT_WRONG) });
        throw failure;
      }),
  };
}
