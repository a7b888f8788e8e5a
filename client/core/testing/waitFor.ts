import { vi } from 'vitest';

/** Raises the default timeout of `vi.waitFor`, because one second is too short on a busy machine. */
const { waitFor } = vi;
vi.waitFor = (callback, options) =>
  waitFor(callback, typeof options === 'number' ? options : { timeout: 20_000, ...options });
