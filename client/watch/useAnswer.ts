import { useEffect, useState } from 'react';
import { watchErrorText } from './watchApi.ts';

type Answer<Data> = { readonly key: string | null; readonly data?: Data; readonly error?: string };

/**
 * What the server answers to the newest question, once it has. An answer or a failure belongs to the question it was
 * given to, and never shows under another one. Nothing is asked without a key.
 */
export function useAnswer<Data>(
  key: string | null,
  ask: () => Promise<Data>,
  pauseMs = 0,
): Omit<Answer<Data>, 'key'> {
  const [answer, setAnswer] = useState<Answer<Data>>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the key says all that is asked
  useEffect(() => {
    if (key === null) return;
    let isNewest = true;
    const load = async () => {
      const next = await ask().then(
        data => ({ key, data }),
        failure => ({ key, error: watchErrorText(failure) }),
      );
      if (isNewest) setAnswer(next);
    };
    const timer = pauseMs > 0 ? setTimeout(load, pauseMs) : void load();
    return () => {
      isNewest = false;
      clearTimeout(timer);
    };
  }, [key]);
  return answer && answer.key === key ? answer : {};
}
