import type { PropFamily } from '../toolkit/propToolkit.ts';

/** Living room pieces and decoration. */
export const livingRoom: PropFamily = () => ({});
