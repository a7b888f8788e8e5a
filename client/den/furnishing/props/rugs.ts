import type { PropFamily } from '../toolkit/propToolkit.ts';

/** Rugs. `floorLayers` knows how thick they are, and lays one over the other. */
export const rugs: PropFamily = () => ({});
