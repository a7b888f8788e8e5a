/*
 * Builds every themed room without a browser or real downloads and checks what a visitor depends
 * on: free places to enter and stand up, a clear view at the entrance, the same shapes for
 * everyone, and complete disposal. Each test runs once per theme and opens its own scene, so
 * nothing carries over between them. The first test works with the colliders, the second casts
 * rays at the visible meshes, and the third follows the dispose events of geometries, materials
 * and textures.
 */
import { Group, type Material, Mesh, Points, Raycaster, Scene, Texture, TextureLoader, Vector3 } from 'three';
import { beforeEach, expect, test, vi } from 'vitest';
import { serveShippedModels } from '#characters/testing/shippedModels.ts';
import { createCameraCollision } from '#rooms/scene/camera/cameraCollision.ts';
import { seatedCameraFor } from '#rooms/scene/camera/cameraRooms.ts';
import { createView, setBehindView } from '#rooms/scene/camera/views.ts';
import { createSeatObstacle, isBlocked, toObstacle } from '#rooms/scene/movement/obstacles.ts';
import { getSeating } from '#rooms/scene/surroundings/seating.ts';
import { ENTRY_SPOTS, ROOM_LAYOUTS } from '#rules/rooms/themes.ts';
import { getMaterials, getMeshes } from '#scene/models.ts';
import { buildCampfireRoom } from './campfire/campfireRoom.ts';
import { buildCinemaRoom } from './cinema/cinemaRoom.ts';
import { buildGameRoom } from './gameRoom/gameRoom.ts';
import { buildLoungeRoom } from './lounge/loungeRoom.ts';
import { buildNightLoungeRoom } from './nightLounge/nightLoungeRoom.ts';
import { servePaintableCanvases } from './testing/paintableCanvases.ts';

const ROOMS = {
  Lounge: buildLoungeRoom,
  NightLounge: buildNightLoungeRoom,
  GameRoom: buildGameRoom,
  Campfire: buildCampfireRoom,
  Cinema: buildCinemaRoom,
} as const;
const THEMES = Object.keys(ROOMS) as (keyof typeof ROOMS)[];
/** Half the width of a walking person's shoulders. */
const SHOULDERS = 0.3;

beforeEach(() => {
  servePaintableCanvases();
  serveShippedModels();
  // Each call returns a new texture, so the disposal test can follow every loaded texture
  // separately.
  vi.spyOn(TextureLoader.prototype, 'loadAsync').mockImplementation(
    async () => new Texture<HTMLImageElement>(),
  );
});

function open(theme: keyof typeof ROOMS) {
  const scene = new Scene();
  const colliders = new Group();
  const room = ROOMS[theme](scene, colliders);
  return { scene, colliders, room };
}

test.each(THEMES)('%s: people can enter, and stand up from every seat', theme => {
  const { colliders, room } = open(theme);
  const seating = getSeating(ROOM_LAYOUTS[theme]);
  // `toObstacle` can return nothing for a mesh. The empty array makes `flatMap` drop it.
  const obstacles = getMeshes(colliders).flatMap(box => toObstacle(box) ?? []);
  const { x: halfX, z: halfZ } = seating.bounds;
  // Leaves out the seat that the person is getting up from, because its own obstacle would be in
  // the way. With null, every seat counts as an obstacle.
  const around = (seat: number | null) => [
    ...obstacles,
    ...seating.seats.filter((_, other) => other !== seat).map(createSeatObstacle),
  ];
  for (const spot of ENTRY_SPOTS[theme])
    expect(isBlocked(around(null), spot, SHOULDERS), `in at ${spot.x}, ${spot.z}`).toBe(false);
  for (const seat of seating.seats.keys()) {
    // One usable spot is enough. It must lie inside the room's bounds, which are half sizes
    // measured from the centre, and be clear of obstacles for the width of the shoulders.
    const isFree = seating
      .standUpSpots(seat)
      .some(
        spot =>
          Math.abs(spot.x) <= halfX && Math.abs(spot.z) <= halfZ && !isBlocked(around(seat), spot, SHOULDERS),
      );
    expect(isFree, `up from seat ${seat}`).toBe(true);
  }
  room.dispose();
});

test.each(THEMES)('%s: at the entrance, no obstacle is between the camera and the avatar', async theme => {
  const { scene, room } = open(theme);
  // Waits for the room to finish loading, so that things added late are checked too.
  await room.ready;
  // Nothing is rendered here, and rendering is what normally updates the world matrices. The rays
  // need them to find the meshes at their real positions.
  scene.updateMatrixWorld(true);
  const things = getMeshes(scene);
  for (const spot of ENTRY_SPOTS[theme]) {
    const view = createView();
    setBehindView(view, { ...spot, seat: null }, getSeating(ROOM_LAYOUTS[theme]));
    createCameraCollision(view, { barriers: [] }).update(seatedCameraFor(theme).walls, 0);
    // Looks at the target and at points 0.4 to either side of it along x, so that an object which
    // hides only part of the avatar is found as well.
    for (const aside of [-0.4, 0, 0.4]) {
      const way = view.target
        .clone()
        .add(new Vector3(aside, 0, 0))
        .sub(view.position);
      // `normalize` changes the vector itself. The copy keeps `way` at full length, so the ray
      // ends at the target and ignores whatever lies behind it.
      const look = new Raycaster(view.position, way.clone().normalize(), 0, way.length());
      // `things` is already a flat list, so the search doesn't descend into children, which would
      // report some meshes twice. The points show where the obstacle is if the test fails.
      const inTheWay = look.intersectObjects(things, false).map(({ point }) => point.toArray());
      expect(inTheWay, `from ${spot.x}, ${spot.z}`).toEqual([]);
    }
  }
  room.dispose();
});

test.each(THEMES)('%s: everyone sees the same room, and closing it disposes everything', async theme => {
  const [one, other] = [open(theme), open(theme)];
  // Compares up to 1000 vertices of each mesh, in the order of the scene. These are the geometry's
  // own coordinates, so a mesh that only stands elsewhere isn't noticed.
  const shapes = ({ scene }: typeof one) =>
    getMeshes(scene).map(({ geometry }) =>
      Array.from(geometry.getAttribute('position').array.slice(0, 3000)),
    );
  expect(shapes(other)).toEqual(shapes(one));

  await one.room.ready;
  // Runs one frame first, so that resources created during an update are counted too.
  one.room.update?.(0);
  const held = new Set<{ addEventListener(type: 'dispose', heard: () => void): void }>();
  one.scene.traverse(node => {
    if (!(node instanceof Mesh || node instanceof Points)) return;
    held.add(node.geometry);
    for (const material of getMaterials(node as Mesh)) {
      held.add(material);
      // Finds textures that are direct properties of the material, such as `map`. Those nested
      // deeper, as in a shader's uniforms, aren't found.
      for (const value of Object.values(material satisfies Material))
        if (value instanceof Texture) held.add(value);
    }
  });
  // A second set, from which each dispose event removes its sender. Whatever is left at the end
  // was never disposed, and the test fails with it.
  const kept = new Set(held);
  for (const thing of held) thing.addEventListener('dispose', () => kept.delete(thing));
  one.room.dispose();
  expect([...kept]).toEqual([]);
});
