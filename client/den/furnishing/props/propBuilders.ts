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
 * Furniture by families: each file holds the builders of its pieces, as rows of shape, size, place and colour (see
 * seating.ts). Pieces that move or answer are made the same way in ../showcase. Look at one with
 * `npx tsx tools/den/sheet.ts out.png sofa armchair`. A new family is one more line here.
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
