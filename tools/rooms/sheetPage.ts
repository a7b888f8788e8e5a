/*
 * Renders one themed room in a browser page and appends a picture for each shot to the document.
 * The room is built once, awaited and stepped to the wanted moment, then a single camera is aimed
 * anew for each shot. Each shot is rendered twice: first without television and guests to count
 * draws and triangles, then complete for the picture. The highest counts end up in one console
 * line.
 */
import { Group, PCFShadowMap, PerspectiveCamera, Scene, WebGLRenderer } from 'three';
import { wait } from '../../client/core/async.ts';
import { getOverview, seatedCameraFor } from '../../client/rooms/scene/camera/cameraRooms.ts';
import {
  type CameraTarget,
  createView,
  followLens,
  type Lens,
  moveInside,
  setBehindView,
  setFirstPersonView,
  setSeatedView,
} from '../../client/rooms/scene/camera/views.ts';
import { setAtmosphere } from '../../client/rooms/scene/surroundings/atmosphere.ts';
import { ROOM_BUILDERS } from '../../client/rooms/scene/surroundings/roomBuilders.ts';
import type { SceneTheme } from '../../client/rooms/scene/surroundings/sceneTheme.ts';
import { getSeating } from '../../client/rooms/scene/surroundings/seating.ts';
import { groupGameActivities } from '../../client/rooms/themes/gameActivities.ts';
import { createFilmGrade } from '../../client/scene/filmGrade.ts';
import { demoPeople } from '../../localserver/demoData/people.ts';
import { ENTRY_SPOTS, ROOM_LAYOUTS } from '../../rules/rooms/themes.ts';
import { idleTelevision } from '../pictures/idleTelevision.ts';
import { seatPeople } from '../pictures/seatPeople.ts';
import { getPicture } from '../pictures/showFigure.ts';

export type Shot =
  | { readonly kind: 'above' }
  | { readonly kind: 'door' }
  | { readonly kind: 'eyes'; readonly seat: number }
  | { readonly kind: 'seat'; readonly seat: number }
  | { readonly kind: 'from'; readonly position: readonly number[]; readonly target: readonly number[] };

/**
 * Reaches the page as JSON inside a script, so it can hold only plain values.
 */
export type Sheet = {
  readonly theme: Exclude<SceneTheme, 'Den' | 'Plain'>;
  readonly shots: readonly Shot[];
  /** Numbers of the taken seats. */
  readonly people: readonly number[];
  /** Number of games that people in the room are playing. */
  readonly games: number;
  readonly quality: 'high' | 'medium' | 'low';
  /** How long the room has been open. Flames and dust move with time. */
  readonly seconds: number;
  /**
   * Width of one picture before `pixelRatio`: 720 gives 900 real pixels at high quality and 540 at
   * low.
   */
  readonly width: number;
};

const QUALITIES = {
  high: { antialias: true, pixelRatio: 1.25, hasShadows: true },
  medium: { antialias: false, pixelRatio: 1, hasShadows: true },
  low: { antialias: false, pixelRatio: 0.75, hasShadows: false },
};

/**
 * Spread before an entry spot, so these values only fill in what the spot leaves out.
 */
const NOBODY = { x: 0, z: 0, heading: 0, seat: null };

/**
 * Each kind of shot fills the same `view`, which moves the camera at the end. The seated lens
 * chosen first stays for `from` and `seat`; the other kinds replace it.
 */
function aim(camera: PerspectiveCamera, shot: Shot, theme: Sheet['theme']): void {
  const seating = getSeating(ROOM_LAYOUTS[theme]);
  const look = { isSeated: true, isFirstPerson: false, hasTable: false };
  const view = createView();
  let lens: Pick<Lens, 'fov'> = followLens(look, 30);
  if (shot.kind === 'above') {
    const above = getOverview(theme);
    Object.assign(view, above);
    lens = above.lens;
  } else if (shot.kind === 'from') {
    // `fromArray` reads x, y and z, so both lists need three numbers.
    view.position.fromArray([...shot.position]);
    view.target.fromArray([...shot.target]);
  } else if (shot.kind === 'door') {
    setBehindView(view, { ...NOBODY, ...ENTRY_SPOTS[theme][0] }, seating);
    lens = followLens({ ...look, isSeated: false }, 30);
  } else {
    // A number without a seat falls back to the origin of the room.
    const [x, z] = seating.seats[shot.seat] ?? [0, 0];
    const who: CameraTarget = { x, z, heading: seating.heading(shot.seat), seat: shot.seat };
    if (shot.kind === 'eyes') {
      setFirstPersonView(view, who, seating);
      lens = followLens({ ...look, isFirstPerson: true }, 30);
    } else {
      // This `aim` hides the outer function within the block. `moveInside` has to come second,
      // because it adjusts the view that `setSeatedView` has filled.
      const { aim, clear } = seatedCameraFor(theme);
      setSeatedView(view, who, seating, aim);
      moveInside(view, clear, []);
    }
  }
  camera.fov = lens.fov;
  camera.position.copy(view.position);
  // Needs the new position first, since the rotation is worked out from there. A changed `fov` has
  // no effect until the projection matrix is updated.
  camera.lookAt(view.target);
  camera.updateProjectionMatrix();
}

/**
 * With `games` at 2, three people play: the first two get the first title and the third gets the
 * second. The six titles limit `games` to six.
 */
const GAMES = [
  'Rocket League',
  'Stardew Valley',
  'Paper Harbor',
  'Chess',
  'Tetris',
  'The Long Way Home Again',
];
/** Two people play the first game, and one person plays each of the others. */
const gamers = (games: number) =>
  demoPeople.slice(0, games && games + 1).map(({ userName, displayName, accentColor }, at) => ({
    id: userName,
    name: displayName,
    color: accentColor,
    game: GAMES[Math.max(0, at - 1)],
  }));

/** Builds a room as users see it, and draws each shot. */
export async function drawRoom(sheet: Sheet): Promise<void> {
  const { theme, shots, quality, seconds, width } = sheet;
  const { antialias, pixelRatio, hasShadows } = QUALITIES[quality];
  const height = Math.round(width / 1.6);
  const renderer = new WebGLRenderer({ antialias, preserveDrawingBuffer: true });
  renderer.setPixelRatio(pixelRatio);
  renderer.setSize(width, height);
  renderer.shadowMap.enabled = hasShadows;
  renderer.shadowMap.type = PCFShadowMap;
  renderer.toneMapping = createFilmGrade();
  // Lets the counters add up until the manual reset before each shot, instead of restarting at
  // every render call.
  renderer.info.autoReset = false;

  const scene = new Scene();
  setAtmosphere(theme, scene, renderer);
  const server = { name: 'The Back Porch', iconUrl: null, bannerUrl: null };
  const started = performance.now();
  const room = ROOM_BUILDERS[theme](scene, new Group(), server);
  // Covers only the builder's synchronous work, not the wait for `ready`.
  const took = Math.round(performance.now() - started);
  await room.ready;
  room.setGameActivities?.(groupGameActivities(gamers(sheet.games)));
  // The board of games is only redrawn every few seconds.
  if (sheet.games > 0) await wait(3100);
  // Replays time in steps of 33 ms: 4 seconds make 122 updates, the last at 3993. With 0 seconds,
  // one update still runs.
  for (let time = 0; time <= seconds * 1000; time += 33) room.update?.(time);

  const television = idleTelevision(theme);
  scene.add(television);
  const guests = await seatPeople(scene, getSeating(ROOM_LAYOUTS[theme]), sheet.people, 1 + seconds);

  const camera = new PerspectiveCamera(43, width / height, 0.1, 180);
  // Each maximum is kept separately, so the two can come from different shots.
  const most = { calls: 0, triangles: 0 };
  for (const shot of shots) {
    aim(camera, shot, theme);
    room.setOverview(shot.kind === 'above');
    television.visible = guests.visible = false;
    renderer.info.reset();
    renderer.render(scene, camera);
    // Read before the second render, which adds to the same counters.
    const { calls, triangles } = renderer.info.render;
    most.calls = Math.max(most.calls, calls);
    most.triangles = Math.max(most.triangles, triangles);
    television.visible = guests.visible = true;
    // Hides the person whose eyes the camera uses. Each guest is set again for every shot, so
    // someone hidden earlier comes back. The children must be in the order of `sheet.people`.
    for (const [at, guest] of guests.children.entries())
      guest.visible = shot.kind !== 'eyes' || sheet.people[at] !== shot.seat;
    renderer.render(scene, camera);
    document.body.append(getPicture(renderer));
  }
  console.log(
    `${theme}, ${quality}: built in ${took} ms, ${most.calls} draws, ${most.triangles} triangles at most`,
  );
}
