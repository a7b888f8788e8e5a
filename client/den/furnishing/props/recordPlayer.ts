import type { PropFamily } from '../toolkit/propToolkit.ts';

/** The record player. */
export const recordPlayer: PropFamily = () => ({});
