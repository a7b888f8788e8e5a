/*
 * Builds dens in a browser page, draws them from the requested views, and reports build times,
 * drawing times and what the renderer keeps in memory. `drawDens` shares one renderer and camera
 * between all dens, while each den has its own scene, seating and colliders. A den is built once
 * or several times in that scene, given time to settle, and then photographed view by view. The
 * hour is set by replacing methods of `Date`, which affects the whole page and so happens before
 * anything is built.
 */
import { Group, PCFShadowMap, PerspectiveCamera, Scene, WebGLRenderer } from 'three';
import { wait } from '../../client/core/async.ts';
import { buildDenRoom } from '../../client/den/furnishing/buildDenRoom.ts';
import { getOverview } from '../../client/rooms/scene/camera/cameraRooms.ts';
import { setAtmosphere } from '../../client/rooms/scene/surroundings/atmosphere.ts';
import { getSeating } from '../../client/rooms/scene/surroundings/seating.ts';
import { createFilmGrade } from '../../client/scene/filmGrade.ts';
import type { DenLayout } from '../../contract/places/denLayout.ts';
import { denHalfSize } from '../../rules/den/room/size.ts';
import { styledDoorWalls } from '../../rules/den/room/walls.ts';
import { denSeatLayout } from '../../rules/den/seats/denSeatLayout.ts';
import { idleTelevision } from '../pictures/idleTelevision.ts';
import { seatPeople } from '../pictures/seatPeople.ts';
import { getPicture, showFigure } from '../pictures/showFigure.ts';

type Place = readonly [x: number, y: number, z: number];
type Sheet = {
  readonly dens: readonly { readonly name: string; readonly layout: DenLayout }[];
  /**
   * When empty, the views `room` and `back` are drawn.
   */
  readonly looks: readonly string[];
  readonly hour: number;
  readonly size: number;
  readonly music: boolean;
  readonly open: boolean;
  /**
   * Total number of builds, so 1 means that nothing is built again.
   */
  readonly rebuilds: number;
  /** Number of people to seat. */
  readonly people: number;
  /**
   * Replaces all named views with a single one from this position.
   */
  readonly from?: Place;
  readonly to?: Place;
};

/** Camera position and target of each view, in a den that reaches `half` metres from its middle. */
const LOOKS: Readonly<Record<string, (half: number) => readonly [from: Place, to: Place]>> = {
  // With `half` at 5, the camera stands at (-3.6, 2.2, 3.8). The offsets from `half` keep it
  // inside the walls of dens of different sizes.
  room: half => [
    [-half + 1.4, 2.2, half - 1.2],
    [0.8, 0.9, -1.5],
  ],
  back: half => [
    [half - 1.2, 2.1, -half + 1.4],
    [-0.5, 1, 2],
  ],
  corner: half => [
    [half - 1.5, 2, half - 1.2],
    [-half, 1, -half],
  ],
  // Looks level and straight along z at the wall, because only z differs between the two points.
  window: half => [
    [-3, 1.6, half - 2.6],
    [-3, 1.6, half],
  ],
};

/** Draws each den from each view, with the same lights as in the client. */
export async function drawDens({ dens, looks, ...sheet }: Sheet): Promise<void> {
  Date.prototype.getHours = () => sheet.hour;
  Date.prototype.getMinutes = () => 10;
  const renderer = new WebGLRenderer({ antialias: true, preserveDrawingBuffer: true });
  // Keeps a ratio of 8 to 5: a width of 900 gives 562.5, rounded to 563.
  const height = Math.round(sheet.size * 0.625);
  renderer.setSize(sheet.size, height);
  renderer.setPixelRatio(1);
  renderer.toneMapping = createFilmGrade();
  renderer.shadowMap.enabled = true;
  renderer.shadowMap.type = PCFShadowMap;
  const camera = new PerspectiveCamera(55, sheet.size / height, 0.1, 100);

  for (const { name, layout } of dens) {
    const scene = new Scene();
    setAtmosphere('Den', scene, renderer);
    scene.add(idleTelevision('Den', layout));
    const seating = getSeating(denSeatLayout(layout));
    // Fills the seats in the order of the map. `slice` stops at the last seat when more people are
    // asked for.
    await seatPeople(scene, seating, [...seating.seats.keys()].slice(0, sheet.people));
    const colliders = new Group();
    const times: number[] = [];
    const buildRoom = () => {
      const started = performance.now();
      const room = buildDenRoom(scene, colliders, layout, console.log);
      room.setDoors(sheet.open ? new Set() : styledDoorWalls(layout), false);
      // Covers the build and the doors only. The music and the mirrors below are not part of the
      // time.
      times.push(Math.round(performance.now() - started));
      room.setMusicPlaying(sheet.music);
      for (const { reflector, fallback } of room.mirrors) {
        reflector.visible = true;
        fallback.visible = false;
      }
      return room;
    };
    let room = buildRoom();
    // Every build is measured from this same place, so that the drawing times can be compared. The
    // views set the camera again later.
    camera.position.set(-4, 2, 5);
    camera.lookAt(1, 1, -1);
    const logMemory = (when: string) => {
      const started = performance.now();
      renderer.render(scene, camera);
      // Waits for the graphics commands, which `render` may only have queued. Otherwise the time
      // would leave out much of the drawing.
      renderer.getContext().finish();
      const drawn = Math.round(performance.now() - started);
      const { geometries, textures } = renderer.info.memory;
      const kept = `${renderer.info.programs?.length} shaders, ${geometries} geometries, ${textures} textures`;
      console.log(`${name}, ${when}: drawn in ${drawn} ms, ${kept}, ${colliders.children.length} colliders`);
    };
    // With three rebuilds, the first two are logged and disposed here, and the third stays for the
    // pictures. Rendering before `dispose` matters, because that is when geometries and textures
    // reach the renderer and there is something to free.
    for (let build = 1; build < sheet.rebuilds; build++) {
      logMemory(`build ${build}`);
      room.dispose();
      // The next build goes into the same scene and collider group, so leftovers would be drawn
      // and counted twice.
      scene.getObjectByName('den')?.removeFromParent();
      colliders.clear();
      room = buildRoom();
    }
    // Images load later, and earlier builds also take a moment to free their memory.
    await wait(sheet.rebuilds > 1 ? 1200 : 100);
    // Advances the room by 125 steps of 16 ms without drawing them, so that the pictures show it
    // about two seconds in.
    for (let time = 0; time < 2000; time += 16) room.update?.(time);
    if (sheet.rebuilds > 1) logMemory('in the end');

    const places = looks.length > 0 ? looks : ['room', 'back'];
    for (const look of sheet.from ? ['own'] : places) {
      room.setOverview(look === 'above');
      // `own` and `above` have no entry in `LOOKS` and get these defaults. For `above`, the
      // overview camera then replaces them.
      const [from, to] = LOOKS[look]?.(denHalfSize(layout)) ?? [
        sheet.from ?? [0, 2, 5],
        sheet.to ?? [0, 1, 0],
      ];
      camera.position.set(...from);
      // Undoes the field of view that an earlier `above` has set, since all views share the
      // camera.
      camera.fov = 55;
      camera.lookAt(...to);
      if (look === 'above') {
        const above = getOverview('Den', denHalfSize(layout));
        camera.position.copy(above.position);
        camera.lookAt(above.target);
        camera.fov = above.lens.fov;
      }
      // Without this call, three.js would go on using the previous field of view.
      camera.updateProjectionMatrix();
      renderer.render(scene, camera);
      const { calls, triangles } = renderer.info.render;
      const label = `${name}, ${look} · ${times.join(', ')} ms · ${calls} draws, ${triangles} triangles`;
      showFigure(label, getPicture(renderer));
    }
    room.dispose();
  }
}
