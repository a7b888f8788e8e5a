import type { PropFamily } from '../toolkit/propToolkit.ts';

/** Bookshelf, display shelf, trophy case and wall shelf. */
export const shelves: PropFamily = () => ({});
