/*
 * Puts the whole campfire room together and returns the handle that the caller uses to animate and
 * dispose of it. A single kit is passed through all the builders, which add their meshes, lights
 * and colliders with it. The ground comes first, then the props, forest, sky and fire. Batching
 * follows when these exist, and the textures load last, into materials that are already in use.
 * The room is therefore returned before its textures have arrived.
 */
import { DoubleSide, Group, InstancedMesh, type Scene } from 'three';
import {
  CAMPFIRE_BLANKET_SPOT,
  CAMPFIRE_CHAIR_CIRCLE,
  CAMPFIRE_HILL,
  CAMPFIRE_PICNIC_SPOT,
  CAMPFIRE_PLATFORM,
  CAMPFIRE_TABLE_CENTRES,
  campfireEarthHeight,
} from '#rules/rooms/campfire.ts';
import { SIDES } from '#scene/pieces.ts';
import type { BuiltRoom } from '../kit/builtRoom.ts';
import { addHalos, type Halo } from '../kit/halos.ts';
import { createRoomKit } from '../kit/roomKit.ts';
import { isTableDecor } from '../kit/tableDecor.ts';
import { buildCampgroundProps } from './camp/campgroundProps.ts';
import { DARK_WOOD, LIGHT_WOOD, WOOD } from './camp/pieces.ts';
import { lightCampfire } from './fire.ts';
import { releaseFireflies } from './fireflies.ts';
import { plantForest } from './forest.ts';
import { layMeadow } from './ground/earth.ts';
import { layPlaza } from './ground/plaza.ts';
import { layTrails } from './ground/trails.ts';
import { strewTrailside } from './ground/trailside.ts';
import { addNightSky, MOONLIGHT } from './nightSky.ts';

const SEED = 9137;
const FIRELIGHT = { dusk: '#0c1230', air: '#ff8a4a' };

/** A point light for each place of the camp: position, strength and range. */
const CAMP_LIGHTS = [
  [CAMPFIRE_CHAIR_CIRCLE, 7, 8],
  [CAMPFIRE_PLATFORM, 6, 7],
  [CAMPFIRE_TABLE_CENTRES[0], 7, 7],
  [CAMPFIRE_PICNIC_SPOT, 6, 7],
  [CAMPFIRE_BLANKET_SPOT, 6, 7],
  [CAMPFIRE_HILL, 7, 8],
  [{ x: -1, z: 18.5 }, 5, 7],
] as const;
/**
 * Two halos around the fire: a small, strong one and a wide, faint one.
 */
const FIRE_HALOS: readonly Halo[] = [
  { at: [0, 0.8, 0], size: 4.4, color: '#ff7a2e', strength: 0.42 },
  { at: [0, 0.6, 0], size: 11, color: '#ff6a2c', strength: 0.08 },
];

export function buildCampfireRoom(scene: Scene, colliders: Group): BuiltRoom {
  const root = new Group();
  root.name = 'campfire';
  scene.add(root);
  const kit = createRoomKit(root, colliders, SEED, FIRELIGHT);
  // Stones and earth lie almost in the plane of the grass. The negative offset pulls them towards
  // the camera in the depth test, so they don't flicker against it. Without depth writes, they
  // also can't hide each other.
  const layer = {
    transparent: true,
    depthWrite: false,
    polygonOffset: true,
    polygonOffsetFactor: -1,
    polygonOffsetUnits: -1,
  };
  const stones = kit.surface({ color: '#c8a27c', roughness: 0.95, ...layer }, 0);
  const bark = kit.surface({ color: '#b98257', roughness: 0.95 });
  const earth = kit.surface(
    { color: '#c9a07c', roughness: 1, vertexColors: true, side: DoubleSide, ...layer },
    0,
  );
  layMeadow(kit);
  layPlaza(kit, stones);
  layTrails(kit, earth);
  strewTrailside(kit);
  const lamps = buildCampgroundProps(kit, root, bark);
  for (const side of SIDES) kit.collider([0.4, 5, 0.4], [side * 2.95, 2.5, -9]);
  plantForest(kit, root);
  const removeSky = addNightSky(kit, scene);
  const burn = lightCampfire(kit);
  // Lights are placed 1.6 above the ground at their own spot, so the one on the hill isn't buried
  // in it.
  for (const [{ x, z }, strength, reach] of CAMP_LIGHTS)
    kit.light([x, campfireEarthHeight(x, z) + 1.6, z], '#ffc27a', strength, reach, 1.4);
  const fireflies = releaseFireflies(kit);
  kit.growWood(...[WOOD, DARK_WOOD, LIGHT_WOOD].map(color => kit.material(color)));
  // Must come after the builders above, so that their meshes exist. The test picks out instanced
  // meshes and the decoration of the tables, which is shown and hidden on its own.
  kit.batch(mesh => mesh instanceof InstancedMesh || isTableDecor(mesh.parent), 'Campfire');
  addHalos(kit, root, [...lamps, ...FIRE_HALOS, MOONLIGHT]);
  root.add(fireflies.points);

  const loads = [
    kit.loadFloor(stones, 'cobblestone_floor_04', [3, 3], 'campground'),
    kit.loadFloor(bark, 'bark_brown_02', [1, 2], 'campground'),
    kit.loadFloor(earth, 'rocky_trail', [1, 1], 'campground'),
  ];
  // `ready` rejects if one of the three textures fails to load.
  return {
    ready: Promise.all(loads).then(() => undefined),
    setOverview: () => undefined,
    update(time) {
      burn(time);
      fireflies.update(time);
    },
    // The sky was added with the scene itself and has its own removal function, so disposing of
    // the kit isn't enough.
    dispose() {
      removeSky();
      kit.dispose();
    },
  };
}
