import { type PerspectiveCamera, Vector3 } from 'three';
import type { FloorPoint } from '#rules/rooms/floor.ts';
import type { RoomCamera, ScreenPlace } from '../camera/roomCamera.ts';
import type { TvAnchor } from '../loungeScene.ts';
import { isWallBetween } from '../movement/wallBetween.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import type { SceneTheme } from '../surroundings/sceneTheme.ts';
import type { Viewport } from '../view/viewport.ts';

/** Up to here the television is as loud as it gets, and from there on silent. */
const LOUD_WITHIN = 5;
const SILENT_FROM = 18;
/** How near one must be to use its controls. */
const CONTROLS_WITHIN = 10;
const BELOW_SCREEN = 10;

const loudnessAt = (metres: number): number =>
  Math.min(1, Math.max(0, 1 - (metres - LOUD_WITHIN) / (SILENT_FROM - LOUD_WITHIN)));

type TvReachOptions = {
  readonly theme: SceneTheme;
  readonly plan: RoomPlan;
  readonly camera: RoomCamera;
  readonly viewport: Viewport;
  readonly screen: ScreenPlace;
  readonly own: () => FloorPoint | null;
  readonly onGain: ((gain: number) => void) | undefined;
  readonly onAnchor: ((anchor: TvAnchor) => void) | undefined;
};

/** What the television is for the user where they are: how loud, whether in sight, and where its controls belong. */
export function createTvReach(options: TvReachOptions) {
  const { theme, plan, camera: rig, viewport, screen, own, onGain, onAnchor } = options;
  const { camera } = rig;
  const anchor = { x: 0, y: 0, visible: false };
  const point = new Vector3();
  /** Stays while the connection is away: the film goes on, and must be heard. */
  let distance = Number.POSITIVE_INFINITY;

  /** Behind a den's wall; from above one sees over it. */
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
    /** Dens have no ceiling from above, and their television would be seen from behind. */
    isShown: () => theme !== 'Den' || rig.view !== 'overview' || rig.isScreenFocused || isInFront(camera),
    update(): void {
      const place = own();
      if (place) distance = Math.hypot(place.x - screen.centre.x, place.z - screen.centre.z);
      onGain?.(rig.isScreenFocused || theme === 'Cinema' ? 1 : loudnessAt(distance));
      if (onAnchor) updateAnchor();
    },
  };
}
