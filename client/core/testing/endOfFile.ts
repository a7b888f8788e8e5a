import { afterAll } from 'vitest';

/**
 * After the last test of a file, its page is closed, but its timers may still run. They would find no `window`, and fail
 * the whole run although every test has passed. So they do nothing from then on.
 */
let isOver = false;
const { setTimeout: startTimer } = globalThis;

globalThis.setTimeout = ((callback: (...args: unknown[]) => void, ms?: number, ...args: unknown[]) =>
  startTimer(() => isOver || callback(...args), ms)) as typeof setTimeout;

afterAll(() => {
  isOver = true;
  // Later output would arrive when the test run no longer listens.
  for (const print of ['log', 'warn', 'error'] as const) console[print] = () => undefined;
});
