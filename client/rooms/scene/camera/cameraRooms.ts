import { Box3, Vector3 } from 'three';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { SceneTheme } from '../surroundings/sceneTheme.ts';
import { getCampfireAim } from './campfireAim.ts';
import { JUST_AHEAD, type SeatedAim } from './views.ts';

type SeatedCamera = {
  /** Maximum distance between the camera and a seated person. */
  readonly maxDistance: number;
  readonly walls: Box3 | null;
  /**
   * Limits for the camera's first position behind a seated person, so that it is in front of
   * everything that hangs on the walls.
   */
  readonly clear: Box3 | null;
  /**
   * Returns the first view over the shoulder of a person on this seat. By default, the camera looks at a point
   * just ahead of the person.
   */
  aim?(seat: FloorPoint, heading: number): SeatedAim;
};

/** How far things on the walls, such as window frames, reach into the room. */
const ON_WALLS = 0.35;

function room(maxDistance: number, [x, top, north, south]: [number, number, number, number]): SeatedCamera {
  const walls = new Box3(new Vector3(-x, 0.3, north), new Vector3(x, top, south));
  return { maxDistance, walls, clear: walls.clone().expandByScalar(-ON_WALLS) };
}

const SEATED_CAMERAS: Readonly<Record<Exclude<SceneTheme, 'Den'>, SeatedCamera>> = {
  Lounge: room(36, [10.75, 4.75, -12.75, 12.75]),
  NightLounge: room(32, [9.75, 5.3, -9.75, 9.75]),
  GameRoom: room(36, [11.75, 5.3, -9.75, 9.75]),
  Campfire: { maxDistance: 44, walls: null, clear: null, aim: getCampfireAim },
  // In the cinema, people look at the screen.
  Cinema: { ...room(30, [9.3, 8.2, -11.4, 13.8]), aim: () => ({ ...JUST_AHEAD, ahead: 3.8, height: 1.9 }) },
  Plain: { maxDistance: 36, walls: null, clear: null },
};

/** Half the width of a den, unless its owner has changed it. */
const USUAL_DEN_HALF = 6;

/** Larger dens are shown from farther away. */
const denScale = (denHalf: number): number => denHalf / USUAL_DEN_HALF;

export function seatedCameraFor(theme: SceneTheme, denHalf = USUAL_DEN_HALF): SeatedCamera {
  if (theme !== 'Den') return SEATED_CAMERAS[theme];
  const wall = denHalf - 0.25;
  return room(18 * denScale(denHalf), [wall, 3.2, -wall, wall]);
}

/** The view of the whole room: the camera's height and z coordinate, and its minimum and maximum distance. */
const OVERVIEWS: Readonly<
  Partial<Record<SceneTheme, readonly [height: number, depth: number, nearest: number, farthest: number]>>
> = {
  Campfire: [38, 26, 10, 70],
  Den: [25, -19, 10, 45],
  Plain: [58, 14, 14, 90],
};

export function getOverview(theme: SceneTheme, denHalf = USUAL_DEN_HALF) {
  const [height, depth, minDistance, farthest] = OVERVIEWS[theme] ?? [25, 19, 10, 45];
  const isDen = theme === 'Den';
  const scale = isDen ? denScale(denHalf) : 1;
  return {
    target: new Vector3(0, isDen ? 0.5 : 0, 0),
    position: new Vector3(isDen ? 3 : 0, height, depth).multiplyScalar(scale),
    lens: {
      fov: 43,
      minDistance,
      maxDistance: farthest * scale,
      minPolar: 0.12,
      maxPolar: Math.PI / (isDen ? 3 : 1.9),
    },
  };
}
