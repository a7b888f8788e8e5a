import type { PropFamily } from '../toolkit/propToolkit.ts';

/** Rugs. */
export const rugs: PropFamily = () => ({});
