import { getFailureKind, isRefused } from './failure.ts';

/**
 * Use this for a code that works only once. A code that the server refuses may have been used by an earlier try whose
 * response was lost. Browsers can also repeat a request by themselves. So after a refusal, `whenUsed` looks for what the
 * first try has created, and continues with that. `isUnanswered` is true if an earlier try with this code got no response.
 * If `whenUsed` is refused as well, the code was wrong.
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
      // A lost response explains only one refusal. If the next try is refused, the code is wrong.
      unanswered = null;
      return whenUsed(isUnanswered).catch(later => {
        throw isRefused(later) ? failure : later;
      });
    }
  };
}
