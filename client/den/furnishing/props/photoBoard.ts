import type { PropFamily } from '../toolkit/propToolkit.ts';

/** The board with the owner's photos. */
export const photoBoard: PropFamily = () => ({});
