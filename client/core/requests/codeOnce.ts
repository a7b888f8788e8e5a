import { fateOf, isRefused } from './failure.ts';

/**
 * For what takes a code that works once. A code that the server refuses may have been used up by a try whose answer got
 * lost, and browsers repeat such a try by themselves, so that nobody hears of the loss: `whenUsed` looks, and goes on
 * from there. It is told whether this code is known to have had a try without an answer. Should it be refused, too, the
 * code was wrong.
 */
export function codeOnce() {
  let unanswered: string | null = null;
  return async <Result>(
    code: string,
    take: () => Promise<Result>,
    whenUsed?: (isUnanswered: boolean) => Promise<Result>,
  ): Promise<Result> => {
    try {
      return await take();
    } catch (failure) {
      if (fateOf(failure) === 'unknown') unanswered = code;
      if (!isRefused(failure) || !whenUsed) throw failure;
      const isUnanswered = unanswered === code;
      // That explains one refusal. The next one is about a code that is wrong.
      unanswered = null;
      return whenUsed(isUnanswered).catch(later => {
        throw isRefused(later) ? failure : later;
      });
    }
  };
}
