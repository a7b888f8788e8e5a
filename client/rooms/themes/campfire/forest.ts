import {
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  type Group,
  IcosahedronGeometry,
  InstancedMesh,
  type Matrix4,
  type MeshStandardMaterial,
  Object3D,
} from 'three';
import { mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';
import { CAMPFIRE_HILL, CAMPFIRE_PATHS, campfireEarthHeight } from '#rules/rooms/campfire.ts';
import { toRadians } from '#rules/rooms/floor.ts';
import type { Triple } from '#scene/pieces.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { CLEARINGS } from './ground/clearings.ts';

const MAX_TREES = 170;
const ATTEMPTS = 900;
/**
 * Number of attempts to plant a tree in the forest around the camp. All later attempts plant trees
 * between the places of the camp.
 */
const OUTER_ATTEMPTS = 500;
const CROWNS = ['#2f5a45', '#3a6a4a', '#284d42'] as const;
const NEEDLES = ['#21463b', '#2a5444'] as const;
const TRUNK = '#4b3122';
/** Trees farther away than this need no collider, because people can't reach them. */
const REACH = 30;

/** True if a point is far enough from the fire, the hill, the clearings and the trails. */
function isFreeForTrees(x: number, z: number): boolean {
  if (Math.hypot(x, z) < 9) return false;
  if (Math.hypot(x - CAMPFIRE_HILL.x, z - CAMPFIRE_HILL.z) < CAMPFIRE_HILL.foot + 1.5) return false;
  if (CLEARINGS.some(spot => Math.hypot(x - spot.x, z - spot.z) < spot.radius + 2.2)) return false;
  return !CAMPFIRE_PATHS.some(({ angle, length }) => {
    const [ahead, aside] = [Math.sin(toRadians(angle)), Math.cos(toRadians(angle))];
    const along = x * ahead + z * aside;
    return along >= 0 && along <= length + 2 && Math.abs(x * aside - z * ahead) <= 2.6;
  });
}

/** Collects the positions of a shape, and draws all copies as one instanced mesh. */
function createStand(kit: RoomKit, shape: BufferGeometry, material: MeshStandardMaterial) {
  const places: Matrix4[] = [];
  const one = new Object3D();
  return {
    put(at: Triple, size: Triple, turn: Triple = [0, 0, 0]): void {
      one.position.set(...at);
      one.scale.set(...size);
      one.rotation.set(...turn);
      one.updateMatrix();
      places.push(one.matrix.clone());
    },
    show(parent: Group): void {
      const all = new InstancedMesh(shape, material, places.length);
      for (const [at, place] of places.entries()) all.setMatrixAt(at, place);
      all.receiveShadow = true;
      parent.add(all);
      kit.track(all);
    },
  };
}

/** Plants two kinds of trees. They only appear after all of them have been planted. */
function createTrees(kit: RoomKit) {
  const paint = (color: string) => kit.surface({ color, roughness: 0.95, flatShading: true });
  const facets = new IcosahedronGeometry(1, 1).deleteAttribute('normal').deleteAttribute('uv');
  const crown = kit.track(mergeVertices(facets));
  const cone = kit.track(new ConeGeometry(1, 1, 7));
  const trunk = createStand(kit, kit.track(new CylinderGeometry(0.7, 1, 1, 7)), paint(TRUNK));
  const crowns = CROWNS.map(color => createStand(kit, crown, paint(color)));
  const needles = NEEDLES.map(color => createStand(kit, cone, paint(color)));
  const { random } = kit;

  function plantPine(x: number, y: number, z: number, scale: number): void {
    trunk.put([x, y + 0.6 * scale, z], [0.2 * scale, 1.2 * scale, 0.2 * scale]);
    for (const [layer, radius] of [1.9, 1.4, 0.9].entries())
      needles[layer % 2]?.put(
        [x, y + (1.6 + 1.15 * layer) * scale, z],
        [radius * scale, 1.9 * scale, radius * scale],
      );
  }
  function plantLeafy(x: number, y: number, z: number, scale: number): void {
    trunk.put([x, y + 1.3 * scale, z], [0.24 * scale, 2.6 * scale, 0.24 * scale]);
    const leaves = crowns[Math.floor(random() * CROWNS.length)];
    for (const [at, height] of [3, 3.7, 3].entries()) {
      const middle: Triple = [x + (at - 1) * 0.7 * scale, y + height * scale, z + (random() - 0.5) * scale];
      const size = (1.2 + 0.5 * random()) * scale;
      leaves?.put(middle, [size, size, size], [3 * random(), 3 * random(), 0]);
    }
  }
  return {
    placeCampTree(x: number, z: number): void {
      const scale = 0.8 + 0.7 * random();
      const plant = random() < 0.4 ? plantPine : plantLeafy;
      plant(x, campfireEarthHeight(x, z), z, scale);
      if (Math.hypot(x, z) < REACH) kit.collider([0.6, 3, 0.6], [x, 1.5, z]);
    },
    show(parent: Group): void {
      for (const stand of [trunk, ...crowns, ...needles]) stand.show(parent);
    },
  };
}

/** Plants the forest around the clearing. It is the same on every client. */
export function plantForest(kit: RoomKit, root: Group): void {
  const trees = createTrees(kit);
  let planted = 0;
  for (let attempt = 0; attempt < ATTEMPTS && planted < MAX_TREES; attempt++) {
    const angle = 2 * Math.PI * kit.random();
    const distance = attempt < OUTER_ATTEMPTS ? 22 + 24 * kit.random() : 9 + 16 * kit.random();
    const [x, z] = [Math.sin(angle) * distance, Math.cos(angle) * distance];
    if (!isFreeForTrees(x, z)) continue;
    trees.placeCampTree(x, z);
    planted += 1;
  }
  trees.show(root);
}
