import type { PropBuilders, PropFamily, PropToolkit } from '../toolkit/propToolkit.ts';
import { arcade } from './arcade.ts';
import { fires } from './fires.ts';
import { kitchenAndBath } from './kitchenAndBath.ts';
import { livingRoom } from './livingRoom.ts';
import { photoBoard } from './photoBoard.ts';
import { recordPlayer } from './recordPlayer.ts';
import { rugs } from './rugs.ts';
import { seating } from './seating.ts';
import { shelves } from './shelves.ts';
import { tables } from './tables.ts';
import { wallPieces } from './wallPieces.ts';

/**
 * Furniture by families: each file holds the builders of its pieces, and nothing else needs to know them. A piece is rows
 * of shape, size, place and colour (see seating.ts). What rows can't say is a mesh of its own; shapes and surfaces that
 * return come from `cachedGeometry` and `cachedMaterial`. Pictures are `painted` once and kept from build to build, or
 * drawn into a `canvasTexture` if they change (see wallPieces.ts). Pieces that move or answer are made the same way in
 * ../showcase. Large pieces get a file beside their family's.
 *
 * The den does the rest: it keeps people from walking through, lays the shadow on the floor, marks pieces that take a
 * click, and merges by surface whatever stands still: the fewer surfaces, the better. Look at a piece, at what
 * it costs and at its neighbours with `npx tsx tools/den/sheet.ts out.png sofa armchair`.
 */
const FAMILIES: readonly PropFamily[] = [
  seating,
  tables,
  shelves,
  rugs,
  livingRoom,
  fires,
  recordPlayer,
  photoBoard,
  wallPieces,
  kitchenAndBath,
  arcade,
];

/** The builder of each piece of furniture that only stands there. */
export const createPropBuilders = (tools: PropToolkit): PropBuilders =>
  Object.assign({}, ...FAMILIES.map(family => family(tools)));
