import { afterAll } from 'vitest';

/**
 * After a file's last test its page is gone, and with it all that it still waited for. A timer that rang now would find no
 * `window`, and fail the whole run though every test had passed.
 */
let isOver = false;
const { setTimeout: begin } = globalThis;

globalThis.setTimeout = ((callback: (...args: unknown[]) => void, ms?: number, ...args: unknown[]) =>
  begin(() => isOver || callback(...args), ms)) as typeof setTimeout;

afterAll(() => {
  isOver = true;
  // What it prints from now on would arrive when the run no longer listens.
  for (const print of ['log', 'warn', 'error'] as const) console[print] = () => undefined;
});
