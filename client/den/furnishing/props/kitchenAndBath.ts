import type { PropFamily } from '../toolkit/propToolkit.ts';

/** Kitchen and bathroom. */
export const kitchenAndBath: PropFamily = () => ({});
