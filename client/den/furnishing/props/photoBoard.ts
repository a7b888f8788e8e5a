import type { PropFamily } from '../toolkit/propToolkit.ts';

/** The board with the owner's photos. The one that hangs by itself comes as an item, too, with the den's photos as its pins. */
export const photoBoard: PropFamily = () => ({});
