import type { Page } from 'playwright-core';

/**
 * Gives the milliseconds that the page's thread has worked since. Only its own time on a processor counts, so the
 * figure is much the same while other programs keep the machine busy.
 */
export async function watchWork(page: Page): Promise<() => Promise<number>> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const total = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0) * 1000;
  };
  const before = await total();
  return async () => (await total()) - before;
}

/**
 * The longest piece of work of a page, in milliseconds. A frame is one such piece, from its scripts to its painting.
 * The time between two frames says less: it also grows while the browser takes in what the server sends.
 */
export function longestTask(trace: Buffer): number {
  type TraceEvent = { name: string; pid: number; tid: number; tdur?: number; args: { name?: string } };
  const events: TraceEvent[] = JSON.parse(trace.toString()).traceEvents;
  const threadOf = ({ pid, tid }: TraceEvent) => `${pid} ${tid}`;
  const pageThreads = new Set(
    events.filter(({ args }) => args.name === 'CrRendererMain').map(event => threadOf(event)),
  );
  const tasks = events.filter(event => pageThreads.has(threadOf(event)));
  return Math.max(...tasks.map(({ tdur = 0 }) => tdur / 1000));
}

export const middle = (values: readonly number[]) =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;
