import type { Page } from 'playwright-core';

/**
 * Starts to measure the page's work. Returns a function that returns how many milliseconds its main thread has worked since
 * then. Only processor time counts, so other programs on a busy machine hardly change the result.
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
 * Returns the duration of the page's longest task in milliseconds. A frame is one task, from its scripts to its painting.
 * The time between two frames would say less: it also grows while the browser receives data from the server.
 */
export function longestTask(trace: Buffer): number {
  type TraceEvent = { name: string; pid: number; tid: number; tdur?: number; args: { name?: string } };
  const events: TraceEvent[] = JSON.parse(trace.toString()).traceEvents;
  const getThread = ({ pid, tid }: TraceEvent) => `${pid} ${tid}`;
  const pageThreads = new Set(
    events.filter(({ args }) => args.name === 'CrRendererMain').map(event => getThread(event)),
  );
  const tasks = events.filter(event => pageThreads.has(getThread(event)));
  return Math.max(...tasks.map(({ tdur = 0 }) => tdur / 1000));
}

export const median = (values: readonly number[]) =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? 0;
