import type { PropFamily } from '../toolkit/propToolkit.ts';

/** The arcade cabinet. */
export const arcade: PropFamily = () => ({});
