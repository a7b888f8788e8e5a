/*
 * Builds the camp by handing one shared set of pieces to a list of builders, one after the other.
 * That set remembers the lanterns and light strings the builders add.
 */
import type { Group, Material } from 'three';
import type { Halo } from '../../kit/halos.ts';
import type { RoomKit } from '../../kit/roomKit.ts';
import { buildFireside } from './fireside.ts';
import { furnishHilltop } from './hilltop.ts';
import { scatterOddments } from './oddments.ts';
import { createCampPieces } from './pieces.ts';
import { hangHammocks, spreadBlanket } from './restingPlaces.ts';
import { buildStage } from './stage.ts';
import { buildGameTables, buildPicnic } from './tables.ts';
import { buildTentCamp } from './tents.ts';

const PLACES = [
  buildFireside,
  buildGameTables,
  buildTentCamp,
  buildStage,
  buildPicnic,
  spreadBlanket,
  hangHammocks,
  furnishHilltop,
  scatterOddments,
];

/** Builds all places of the camp. Returns the halos of their lamps. */
export function buildCampgroundProps(kit: RoomKit, group: Group, bark: Material): Halo[] {
  const camp = createCampPieces(kit, bark);
  for (const build of PLACES) build(camp);
  // Has to come after the loop, because a lantern added later would get no halo.
  return camp.show(group);
}
