import type { PropFamily } from '../toolkit/propToolkit.ts';

/** What hangs on a wall: pictures, signs, mirror and clock. */
export const wallPieces: PropFamily = () => ({});
