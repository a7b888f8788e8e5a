/*
 * Assembles the game room and returns the handle through which it is updated, switched to the
 * overview and disposed. The shell, furniture, lights and game zone are all built through one kit
 * with a fixed seed. Wood grain, batching and halos follow in that order once the pieces exist.
 * Because the builders share one random sequence, swapping two of them can change how the room
 * looks.
 */
import { Group, InstancedMesh, type Scene } from 'three';
import type { Triple } from '#scene/pieces.ts';
import type { BuiltRoom } from '../kit/builtRoom.ts';
import { addHalos } from '../kit/halos.ts';
import { createMotes } from '../kit/motes.ts';
import { createRoomKit, type RoomKit } from '../kit/roomKit.ts';
import { isTableDecor } from '../kit/tableDecor.ts';
import { buildCardVault } from './cardVault/cardVault.ts';
import { furnishEastWall } from './eastWall.ts';
import { furnishSouth, furnishTvCorner, placeGameTables } from './furniture.ts';
import { buildGameZone } from './gameZone/gameZone.ts';
import { placePlants, standFloorLamps } from './plantsAndLamps.ts';
import { hangPosters } from './posters.ts';
import { buildShell, hangCeilingLights, hangPartyLights, layRugs } from './shell.ts';

const SEED = 7331;
/** The colours of materials that get a wood grain. */
const WOODS = [
  '#dd9c64',
  '#e8b07a',
  '#a0582c',
  '#c98a52',
  '#a8683a',
  '#5b2f24',
  '#7a4433',
  '#c9beb2',
  '#8a5a36',
  '#e8b88a',
  '#f1b07f',
  '#e8a370',
  '#e3ab6c',
  '#c9692f',
  '#d67c40',
  '#8d3f17',
  '#7a3514',
  '#5a3420',
  '#6e3a2c',
  '#7a4430',
];
const EVENING = { dusk: '#3a1030', air: '#ffb070' };

function addDust(kit: RoomKit) {
  // Spreads the motes around the centre of the room: x within 11.5, z within 9.5, and y from 0.6
  // to 5.1.
  const places = Array.from(
    { length: 220 },
    (): Triple => [(kit.random() - 0.5) * 23, 0.6 + kit.random() * 4.5, (kit.random() - 0.5) * 19],
  );
  return createMotes(kit, { places, size: 0.03, color: '#fff3dc', opacity: 0.55 });
}

export function buildGameRoom(scene: Scene, colliders: Group): BuiltRoom {
  const root = new Group();
  root.name = 'game-room';
  scene.add(root);
  const kit = createRoomKit(root, colliders, SEED, EVENING);

  const { boards, ceiling } = buildShell(kit);
  layRugs(kit);
  furnishTvCorner(kit);
  placeGameTables(kit);
  const arcades = furnishEastWall(kit);
  furnishSouth(kit);
  placePlants(kit);
  const floorLamps = standFloorLamps(kit);
  hangPosters(kit);
  const vault = buildCardVault(kit);
  const { hanging, halos } = hangCeilingLights(kit);
  const party = hangPartyLights(kit, root);
  const dust = addDust(kit);
  const zone = buildGameZone(kit);
  // Materials are found by colour, so a wooden piece gets its grain only if its exact colour is in
  // WOODS.
  kit.growWood(...WOODS.map(color => kit.material(color)));
  // The function picks the meshes that stay separate. The ceiling, the hanging lights and the
  // table decoration are shown and hidden on their own, which wouldn't work if they were merged
  // with the rest.
  kit.batch(
    mesh =>
      mesh === ceiling ||
      mesh.parent === hanging ||
      mesh instanceof InstancedMesh ||
      isTableDecor(mesh.parent),
    'Game Room',
  );

  addHalos(kit, root, [...arcades, ...floorLamps, ...vault, ...party]);
  // These halos belong to the hanging group, so they disappear together with the lamps in the
  // overview.
  addHalos(kit, hanging, halos);
  root.add(dust.points);
  return {
    ready: kit.loadFloor(boards, 'laminate_floor_02', [6, 5]),
    setOverview(on) {
      ceiling.visible = hanging.visible = !on;
    },
    setGameActivities: zone.setGameActivities,
    update: zone.update,
    dispose() {
      zone.dispose();
      kit.dispose();
    },
  };
}
