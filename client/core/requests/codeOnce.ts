import { isRefusal } from './lookFirst.ts';

/**
 * For what takes a code that works once. When the server refuses a code after a try whose answer got lost, that try may
 * have used it up: `whenUsed` then goes on from there. Should it be refused, too, the code was wrong after all.
 */
export function codeOnce() {
  let isUnanswered = false;
  return async <Result>(take: () => Promise<Result>, whenUsed?: () => Promise<Result>): Promise<Result> => {
    try {
      const result = await take();
      isUnanswered = false;
      return result;
    } catch (failure) {
      if (!isRefusal(failure)) isUnanswered = true;
      else if (isUnanswered && whenUsed)
        return whenUsed().catch(later => {
          throw isRefusal(later) ? failure : later;
        });
      throw failure;
    }
  };
}
