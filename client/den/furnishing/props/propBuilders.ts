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
 * Furniture by families: each file holds the builders of its pieces, and nothing else needs to know them. A piece is rows
 * of shape, size, place and colour (see seats/). What rows can't say is a mesh of its own; shapes and surfaces that
 * return come from `cachedGeometry` and `cachedMaterial`. Pictures are `painted` once and kept from build to build, or
 * drawn into a `canvasTexture` if they change (see wall/). Pieces that move or answer are made the same way in
 * ../showcase. Large pieces get a file of their own.
 *
 * The den does the rest: it keeps people from walking through, lays the shadow on the floor, marks pieces that take a
 * click, and merges by surface whatever stands still: the fewer surfaces, the better. Look at a piece, at what
 * it costs and at its neighbours with `npx tsx tools/den/sheet.ts out.png sofa armchair`.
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

/** The builder of each piece of furniture that only stands there. */
export const createPropBuilders = (tools: PropToolkit): PropBuilders =>
  Object.assign({}, ...FAMILIES.map(family => family(tools)));
