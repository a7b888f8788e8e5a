import { askBeforeUnload } from '../platform/reloadApp.ts';

/** An answer usually comes at once. Nobody is asked for that moment: what was sent arrives without the page. */
const ANSWERED_WITHIN_MS = 1_000;

/** What must not be forgotten would be lost with the page: while it has no answer, the browser asks before that closes. */
export async function holdPage<Answer>(answer: Promise<Answer>): Promise<Answer> {
  const dueAt = performance.now() + ANSWERED_WITHIN_MS;
  const release = askBeforeUnload(() => !navigator.onLine || performance.now() > dueAt);
  try {
    return await answer;
  } finally {
    release();
  }
}
