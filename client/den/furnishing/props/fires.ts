import type { PropFamily } from '../toolkit/propToolkit.ts';

/** Fireplace and fire pit. */
export const fires: PropFamily = () => ({});
