import { type Box3, MathUtils, Vector3 } from 'three';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import { getVisibleShare } from '../movement/wallBetween.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import type { Seating } from '../surroundings/seating.ts';

export type View = { readonly position: Vector3; readonly target: Vector3 };
export const createView = (): View => ({ position: new Vector3(), target: new Vector3() });

export type CameraTarget = FloorPoint & { readonly heading: number; readonly seat: number | null };
/** Used until the person has loaded. People arrive in the middle of the room. */
export const NO_TARGET: CameraTarget = { x: 0, z: 0, heading: 0, seat: null };

const TARGET_HEIGHT = 1.65;
const FOLLOW_DISTANCE = 4.4;
const FOLLOW_RISE = 0.45;
const EYES = { standing: 1.55, seated: 1.12 };
/** In first person, the camera turns around a point just in front of the eyes. */
export const EYE_DISTANCE = 0.05;

const getHeading = ({ heading, seat }: CameraTarget, seating: Seating): number =>
  seat === null ? heading : seating.heading(seat);

/** Sets `into` to a point `ahead` metres from a position in the given direction. */
function setBeside(into: Vector3, at: FloorPoint, heading: number, ahead: number, height: number): void {
  into.set(at.x + Math.sin(heading) * ahead, height, at.z + Math.cos(heading) * ahead);
}

export function setEyePoint(into: Vector3, who: CameraTarget, seating: Seating): void {
  const ground = seating.ground(who.x, who.z);
  if (who.seat !== null && seating.lying(who.seat))
    setBeside(into, who, seating.heading(who.seat), -1.5, ground + seating.height(who.seat) + 0.3);
  else into.set(who.x, ground + (who.seat === null ? EYES.standing : EYES.seated), who.z);
}

/** Sets the point that the camera circles while a person stands or walks. */
export function setStandingTarget(into: Vector3, { x, z }: FloorPoint, seating: Seating): void {
  into.set(x, seating.ground(x, z) + TARGET_HEIGHT, z);
}

export function setFirstPersonView({ position, target }: View, who: CameraTarget, seating: Seating): void {
  setEyePoint(position, who, seating);
  setBeside(target, position, getHeading(who, seating), EYE_DISTANCE, position.y);
}

export function setBehindView({ position, target }: View, who: CameraTarget, seating: Seating): void {
  setStandingTarget(target, who, seating);
  setBeside(position, who, getHeading(who, seating), -FOLLOW_DISTANCE, target.y + FOLLOW_RISE);
}

/** The view over the shoulder of a seated person. */
export type SeatedAim = {
  /** The point to look at: metres in front of the person, and above the floor. */
  readonly ahead: number;
  readonly height: number;
  /** The position of the camera: metres behind the person, and above the floor. */
  readonly behind: number;
  readonly rise: number;
  /** The direction of the view. Defaults to the direction that the person faces. */
  readonly heading?: number;
};
export const JUST_AHEAD: SeatedAim = { ahead: 0.8, height: 1, behind: 3, rise: 3 };

/** Sets the view over the shoulder of a seated person, or from the foot of their bed. */
export function setSeatedView(
  { position, target }: View,
  who: CameraTarget,
  seating: Seating,
  aimOver: (seat: FloorPoint, heading: number) => SeatedAim = () => JUST_AHEAD,
): void {
  const { seat } = who;
  const heading = getHeading(who, seating);
  const ground = seating.ground(who.x, who.z);
  if (seat !== null && seating.lying(seat)) {
    setBeside(target, who, heading, -0.8, ground + seating.height(seat) + 0.3);
    setBeside(position, who, heading, 2.2, ground + 2.6);
  } else {
    const aim = aimOver(who, heading);
    const way = aim.heading ?? heading;
    setBeside(target, who, way, aim.ahead, ground + aim.height);
    setBeside(position, who, way, -aim.behind, ground + aim.rise);
  }
}

/** The parts of the user's state that determine the camera's field of view and limits. */
type Stance = {
  readonly isSeated: boolean;
  /** True if the user has chosen first person and isn't looking at a table. */
  readonly isFirstPerson: boolean;
  readonly hasTable: boolean;
};

export type Lens = {
  readonly fov: number;
  readonly minDistance: number;
  readonly maxDistance: number;
  readonly minPolar: number;
  readonly maxPolar: number;
};

/** Returns the camera's field of view and limits while it follows a person. */
export function followLens({ isSeated, isFirstPerson, hasTable }: Stance, seatedMaxDistance: number): Lens {
  if (isFirstPerson)
    return {
      fov: 75,
      minDistance: EYE_DISTANCE,
      maxDistance: EYE_DISTANCE,
      minPolar: 0.3,
      maxPolar: Math.PI - 0.3,
    };
  return isSeated
    ? {
        fov: 43,
        minDistance: 2,
        maxDistance: hasTable ? 4 : seatedMaxDistance,
        minPolar: 0.12,
        maxPolar: 1.45,
      }
    : { fov: 58, minDistance: 3.2, maxDistance: 5.4, minPolar: 0.3, maxPolar: 1.52 };
}

/** Returns the distance at which a screen fills the view. */
export function getScreenDistance(screen: { width: number; height: number }, fov: number, aspect: number) {
  const half = Math.max(screen.height / 2, screen.width / (2 * aspect));
  return (half / Math.tan(MathUtils.degToRad(fov) / 2)) * 1.08;
}

/**
 * Returns the camera's zoom for a window's aspect ratio. Narrow windows show less at the sides, so the camera zooms out.
 */
export const getNarrowZoom = (aspect: number, isDenFromAbove: boolean): number =>
  isDenFromAbove ? Math.min(1.35, aspect / 0.75) : Math.min(1, aspect / 1.35);

/** Returns the distance from a point inside a room to the end of the room in the given direction. */
export function distanceToEnd({ min, max }: Box3, from: Vector3, direction: Vector3): number {
  let least = Infinity;
  for (const axis of ['x', 'y', 'z'] as const) {
    const way = direction[axis];
    if (way !== 0) least = Math.min(least, ((way > 0 ? max : min)[axis] - from[axis]) / way);
  }
  return Math.max(0, least);
}

const OFF_THE_WALL = 0.3;
const MOST_LOWER = 0.5;
const moved = new Vector3();

/**
 * Moves a camera into a room. If that brings it closer to a person's back, the camera also looks farther ahead and from
 * lower down, or the view would only show the person and the floor.
 */
export function moveInside(
  { position, target }: View,
  inside: Box3 | null,
  walls: RoomPlan['barriers'],
): void {
  moved.copy(position);
  inside?.clampPoint(position, position);
  const share = getVisibleShare(walls, target, position);
  if (share < 1) {
    const reach = Math.max(0, share - OFF_THE_WALL / position.distanceTo(target));
    position.lerpVectors(target, position, reach).setY(moved.y);
  }
  moved.subVectors(position, moved).setY(0);
  target.addScaledVector(moved, 0.5);
  position.y -= Math.min(MOST_LOWER, 0.25 * moved.length());
}
