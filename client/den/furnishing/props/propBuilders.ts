import type { PropBuilders, PropFamily, PropToolkit } from '../toolkit/propToolkit.ts';
import { arcade } from './arcade/arcade.ts';
import { fires } from './fires/fires.ts';
import { bathroom } from './kitchenAndBath/bathroom.ts';
import { kitchen } from './kitchenAndBath/kitchen.ts';
import { keepsakes } from './livingRoom/keepsakes.ts';
import { lamps } from './livingRoom/lamps.ts';
import { livingRoom } from './livingRoom/livingRoom.ts';
import { plants } from './livingRoom/plants.ts';
import { recordPlayer } from './livingRoom/recordPlayer.ts';
import { rugs } from './livingRoom/rugs.ts';
import { seating } from './seats/seating.ts';
import { shelves } from './shelves/shelves.ts';
import { tables } from './tables/tables.ts';
import { photoBoard } from './wall/photoBoard.ts';
import { wallPieces } from './wall/wallPieces.ts';

/**
 * Furniture, grouped by families. Each file contains the builders of its pieces, and no other code needs to know them. A
 * piece is a list of rows with a shape, size, position and colour (see seats/). Anything that rows can't describe is a mesh
 * of its own. Get repeated geometries and materials from `cachedGeometry` and `cachedMaterial`. Use `painted` for pictures
 * that never change, which are reused by later builds, and `canvasTexture` for those that do (see wall/). Pieces that move
 * or respond to clicks are made in the same way in ../showcase. Large pieces get their own file. The den does the rest: it
 * adds collisions and shadows, marks clickable pieces, and merges everything that stands still by material, so use few
 * materials. To see a piece, its cost and the pieces next to it, run `npx tsx tools/den/sheet.ts out.png sofa armchair`
 */
const FAMILIES: readonly PropFamily[] = [
  seating,
  tables,
  shelves,
  livingRoom,
  keepsakes,
  lamps,
  plants,
  rugs,
  fires,
  recordPlayer,
  photoBoard,
  wallPieces,
  kitchen,
  bathroom,
  arcade,
];

/** Creates the builders of all furniture that doesn't move or respond to clicks. */
export const createPropBuilders = (tools: PropToolkit): PropBuilders =>
  Object.assign({}, ...FAMILIES.map(family => family(tools)));
