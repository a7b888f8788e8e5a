import { desktopBridge } from '#core/desktopBridge.ts';

export const formatMegabytes = (bytes: number): string => `${Math.round(bytes / 1024 / 1024)} MB`;

/** Only some browsers tell, and the type library does not know it. */
type MeasuredPerformance = { readonly memory?: { readonly usedJSHeapSize: number } };

/** What this window's scripts hold, where the browser tells. */
export const scriptHeapBytes = (): number | undefined =>
  (globalThis.performance as MeasuredPerformance).memory?.usedJSHeapSize;

/** The lines that say how much memory is in use. */
export async function memoryLines(): Promise<readonly string[]> {
  const report = await desktopBridge()
    .performance?.memory()
    .catch(() => undefined);
  const heap = scriptHeapBytes();
  const lines = [
    report && `${formatMegabytes(report.totalKb * 1024)} used by Quorvel`,
    heap !== undefined && `${formatMegabytes(heap)} used by this window's scripts`,
  ].filter(line => typeof line === 'string');
  return lines.length ? lines : ['This browser does not report memory use.'];
}
