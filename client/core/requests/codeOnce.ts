import { isRefused } from './failure.ts';

/**
 * For what takes a code that works once. A code that the server refuses may have been used up by a try whose answer got
 * lost, and browsers repeat such a try by themselves, so that nobody hears of the loss: `whenUsed` looks, and goes on
 * from there. It is told whether a try is known to have had no answer. Should it be refused, too, the code was wrong.
 */
export function codeOnce() {
  let isUnanswered = false;
  return async <Result>(
    take: () => Promise<Result>,
    whenUsed?: (isUnanswered: boolean) => Promise<Result>,
  ): Promise<Result> => {
    try {
      const result = await take();
      isUnanswered = false;
      return result;
    } catch (failure) {
      if (!isRefused(failure)) isUnanswered = true;
      else if (whenUsed) {
        const wasUnanswered = isUnanswered;
        // That explains one refusal. The next one is about a code that is wrong.
        isUnanswered = false;
        return whenUsed(wasUnanswered).catch(later => {
          throw isRefused(later) ? failure : later;
        });
      }
      throw failure;
    }
  };
}
