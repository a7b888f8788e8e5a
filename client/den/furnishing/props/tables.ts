import type { PropFamily } from '../toolkit/propToolkit.ts';

/** Tables and the gaming desk. */
export const tables: PropFamily = () => ({});
