/**
 * Calls back every so many milliseconds, also while the page lies in the background: there browsers let its own timers
 * run once a second, and those of workers as ever. Gives the function that ends it.
 */
export function steadily(ms: number, run: () => void): () => void {
  let timer: ReturnType<typeof setInterval> | undefined;
  const runHere = () => {
    timer ??= setInterval(run, ms);
  };
  let worker: Worker | undefined;
  try {
    worker = new Worker(new URL('./ticks.ts', import.meta.url), { type: 'module' });
    worker.onmessage = run;
    // Its code is loaded only now, and may be gone.
    worker.onerror = runHere;
    worker.postMessage(ms);
  } catch {
    runHere();
  }
  return () => {
    // A call may be on its way already.
    if (worker) worker.onmessage = null;
    worker?.terminate();
    clearInterval(timer);
  };
}
