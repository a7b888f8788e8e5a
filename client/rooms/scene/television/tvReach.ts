import { type PerspectiveCamera, Vector3 } from 'three';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { RoomCamera, ScreenPosition } from '../camera/roomCamera.ts';
import type { TvAnchor } from '../loungeScene.ts';
import { isWallBetween } from '../movement/wallBetween.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import type { SceneTheme } from '../surroundings/sceneTheme.ts';
import type { Viewport } from '../view/viewport.ts';

/** The television has its full volume up to the first distance, and is silent from the second one, in metres. */
const LOUD_WITHIN = 5;
const SILENT_FROM = 18;
/** Maximum distance at which the television's controls are visible. */
const CONTROLS_WITHIN = 10;
const BELOW_SCREEN = 10;

const getVolume = (metres: number): number =>
  Math.min(1, Math.max(0, 1 - (metres - LOUD_WITHIN) / (SILENT_FROM - LOUD_WITHIN)));

type TvReachOptions = {
  readonly theme: SceneTheme;
  readonly plan: RoomPlan;
  readonly camera: RoomCamera;
  readonly viewport: Viewport;
  readonly screen: ScreenPosition;
  readonly own: () => FloorPoint | null;
  readonly onGain: ((gain: number) => void) | undefined;
  readonly onAnchor: ((anchor: TvAnchor) => void) | undefined;
};

/** Updates the volume of the television and the position of its controls when the user moves. */
export function createTvReach(options: TvReachOptions) {
  const { theme, plan, camera: rig, viewport, screen, own, onGain, onAnchor } = options;
  const { camera } = rig;
  const anchor = { x: 0, y: 0, visible: false };
  const point = new Vector3();
  /**
   * Distance between the user and the screen in metres. Doesn't change while offline, because the film
   * continues and must stay audible.
   */
  let distance = Number.POSITIVE_INFINITY;

  /** True if a den's wall is in the way. In the view from above, the television is visible over the walls. */
  const isHidden = () =>
    !rig.isScreenFocused &&
    rig.view === 'follow' &&
    isWallBetween(plan.walls, camera.position, screen.centre);
  const isInFront = ({ position }: PerspectiveCamera) =>
    point.subVectors(position, screen.centre).dot(screen.facing) > 0;

  function updateAnchor(): void {
    const isNear = rig.isScreenFocused || theme === 'Cinema' || distance < CONTROLS_WITHIN;
    const isFacing = isInFront(camera);
    point.copy(screen.centre).setY(screen.centre.y - screen.height / 2);
    const { x, y, z } = point.project(camera);
    anchor.visible =
      isNear && isFacing && !isHidden() && Math.abs(z) <= 1 && Math.abs(x) <= 1.15 && Math.abs(y) <= 1.15;
    const { width, height } = viewport.size;
    anchor.x = ((x + 1) / 2) * width;
    anchor.y = ((1 - y) / 2) * height + BELOW_SCREEN;
    onAnchor?.(anchor);
  }

  return {
    isHidden,
    /** False in a den's view from above if the camera would see the back of the television. */
    isShown: () => theme !== 'Den' || rig.view !== 'overview' || rig.isScreenFocused || isInFront(camera),
    update(): void {
      const place = own();
      if (place) distance = Math.hypot(place.x - screen.centre.x, place.z - screen.centre.z);
      onGain?.(rig.isScreenFocused || theme === 'Cinema' ? 1 : getVolume(distance));
      if (onAnchor) updateAnchor();
    },
  };
}
