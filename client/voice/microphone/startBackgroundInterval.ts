/**
 * Calls `run` at a fixed interval, even while the page is in the background. Browsers then slow down the page's own timers
 * to one call a second, but not those of workers. Returns a function that stops it.
 */
export function startBackgroundInterval(ms: number, run: () => void): () => void {
  let timer: ReturnType<typeof setInterval> | undefined;
  const runHere = () => {
    timer ??= setInterval(run, ms);
  };
  let worker: Worker | undefined;
  try {
    worker = new Worker(new URL('./ticks.ts', import.meta.url), { type: 'module' });
    worker.onmessage = run;
    // The worker's code is only loaded now, and may be missing on the server.
    worker.onerror = runHere;
    worker.postMessage(ms);
  } catch {
    runHere();
  }
  return () => {
    // A message may already be on its way.
    if (worker) worker.onmessage = null;
    worker?.terminate();
    clearInterval(timer);
  };
}
