import { vi } from 'vitest';

/** Gives a busy machine time: by default, `vi.waitFor` would fail after one second. */
const { waitFor } = vi;
vi.waitFor = (callback, options) =>
  waitFor(callback, typeof options === 'number' ? options : { timeout: 20_000, ...options });
