import { getFailureKind, isRefused } from './failure.ts';

/**
 * For what takes a code that works once. A code that the server refuses may have been used up by a try whose answer got
 * lost, and browsers repeat such a try by themselves, unnoticed. So after a refusal `whenUsed` looks for what the first try
 * has made, and goes on with that. Its argument says whether a try with this code is known to have had no answer. If it is
 * refused as well, the code was wrong.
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
      if (getFailureKind(failure) === 'unknown') unanswered = code;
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
