/*
 * Drives one perspective camera and its orbit controls from a few pieces of state: the chosen
 * view, first person, being seated, an open table and the TV. Setters change that state, then
 * either jump to the resulting pose or glide there; while the TV fills the view, changes to the
 * followed pose wait until it closes. `update` has to run once per frame, and its order matters:
 * it undoes the last wall correction, follows the avatar or advances a glide, lets the controls
 * act, and finally pulls the camera in front of walls again.
 */
import { MathUtils, MOUSE, PerspectiveCamera, Spherical, Vector3 } from 'three';
import { OrbitControls } from 'three/addons/controls/OrbitControls.js';
import type { CameraView, TableFocus } from '../loungeScene.ts';
import { createSmoothFollow } from '../movement/smoothFollow.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import type { SceneTheme } from '../surroundings/sceneTheme.ts';
import { createCameraCollision } from './cameraCollision.ts';
import { createCameraMove } from './cameraMove.ts';
import { getOverview, seatedCameraFor } from './cameraRooms.ts';
import {
  type CameraTarget,
  EYE_DISTANCE,
  followLens,
  getNarrowZoom,
  getScreenDistance,
  type Lens,
  moveInside,
  NO_TARGET,
  setBehindView,
  setEyePoint,
  setFirstPersonView,
  setSeatedView,
  setStandingTarget,
  type View,
} from './views.ts';

/** Radians per pixel of mouse movement. */
const LOOK_SPEED = 0.0025;
/** How quickly the camera follows a walking person. Higher values are faster. */
const TRAILING = 7;
/** How quickly the first-person view rises on stairs. Higher values are faster. */
const CLIMBING = 12;
/**
 * If a wall pulls the camera closer to its target than this, the user's body is hidden.
 */
const HEAD_ROOM = 0.9;
/**
 * The limits are wide so that `controls.update()` doesn't change the distance that `fitScreen` has
 * calculated.
 */
const SCREEN_LENS: Lens = { fov: 43, minDistance: 0.1, maxDistance: 100, minPolar: 0, maxPolar: Math.PI };

export type ScreenPosition = {
  readonly centre: Vector3;
  /** A unit vector that points from the screen into the room. */
  readonly facing: Vector3;
  readonly width: number;
  readonly height: number;
};

type RoomCameraOptions = {
  readonly canvas: HTMLCanvasElement;
  readonly theme: SceneTheme;
  /**
   * The room is kept by reference. New seating or barriers take effect by themselves, but a new
   * `denHalf` reaches the seated camera and its walls only through `measureRoom`.
   */
  readonly room: Pick<RoomPlan, 'seating' | 'denHalf' | 'barriers'>;
  /** Returns the user's avatar, or null until it is loaded. */
  who(): CameraTarget | null;
  readonly screen: ScreenPosition;
  onViewChange(view: CameraView): void;
  onScreenFocusChange(focused: boolean): void;
};

/**
 * Creates the camera of a room. It follows the user, sees through their eyes, or shows the whole room, a table or the TV.
 */
export function createRoomCamera(options: RoomCameraOptions) {
  const { canvas, theme, room, who, screen, onViewChange, onScreenFocusChange } = options;
  const camera = new PerspectiveCamera(44, 1, 0.1, 180);
  camera.position.set(4, 3.2, 5.2);
  const controls = new OrbitControls(camera, canvas);
  controls.target.set(0, 0.85, 0);
  // The target belongs to the followed person or the chosen view, so users can't pan it away. The
  // right button, which normally pans, rotates instead.
  controls.enablePan = false;
  controls.enableDamping = true;
  controls.dampingFactor = 0.08;
  controls.mouseButtons = { LEFT: MOUSE.ROTATE, MIDDLE: MOUSE.ROTATE, RIGHT: MOUSE.ROTATE };

  // These are the live vectors of the camera and the controls, not copies. Whatever the move or
  // the collision writes here moves the camera directly.
  const shown: View = { position: camera.position, target: controls.target };
  const move = createCameraMove(shown);
  const collision = createCameraCollision(shown, room);
  let view: CameraView = 'follow';
  let wantsFirstPerson = false;
  let isSeated = false;
  let table: TableFocus | null = null;
  /** The camera's state before the TV filled the view. */
  let beforeScreen: { readonly position: Vector3; readonly target: Vector3; readonly lens: Lens } | null =
    null;
  /**
   * True if the user's seat or view has changed while the TV filled the view. The camera then doesn't
   * return to `beforeScreen`.
   */
  let isOutdated = false;
  let isInputEnabled = true;
  let isMouseCaptured = false;

  const offset = new Vector3();
  const walk = createSmoothFollow(TRAILING);
  // Still holds the previous frame's value while `update` runs, which shows when trailing begins
  // anew.
  let isTrailing = false;
  const turn = new Spherical();

  let seated = seatedCameraFor(theme, room.denHalf);
  // Tells which pose and lens to use when following, even while the overview or the TV is shown.
  // `isFirstPerson` is stricter: it is true only when the eyes are what the user sees now.
  const hasEyes = () => wantsFirstPerson && table === null;
  const isFirstPerson = () => hasEyes() && view === 'follow' && beforeScreen === null;

  function updateControls(): void {
    // During a glide the controls are off, as a drag would work against the interpolated position.
    controls.enabled = isInputEnabled && beforeScreen === null && !move.isRunning();
    controls.enableRotate = controls.enableDamping = !isMouseCaptured;
  }
  /** Stops the camera's inertia after a drag. */
  function settle(): void {
    // With damping off, `update` uses up the remaining rotation at once and clears it. Otherwise
    // it would go on turning the next view. `updateControls` then restores the damping.
    controls.enableDamping = false;
    controls.update();
    updateControls();
  }
  function updateLens(): void {
    const isStanding = view === 'follow' && (!isSeated || hasEyes());
    camera.zoom =
      beforeScreen || isStanding ? 1 : getNarrowZoom(camera.aspect, theme === 'Den' && view === 'overview');
    // Three.js ignores changes to the field of view, zoom and aspect ratio until this is called.
    camera.updateProjectionMatrix();
  }
  function applyLens({ fov, minDistance, maxDistance, minPolar, maxPolar }: Lens): void {
    camera.fov = fov;
    controls.minDistance = minDistance;
    controls.maxDistance = maxDistance;
    controls.minPolarAngle = minPolar;
    controls.maxPolarAngle = maxPolar;
    updateLens();
  }
  const applyFollowLens = () =>
    applyLens(
      followLens({ isSeated, isFirstPerson: hasEyes(), hasTable: table !== null }, seated.maxDistance),
    );
  function goBehind(into: View): void {
    const set = hasEyes() ? setFirstPersonView : setBehindView;
    set(into, who() ?? NO_TARGET, room.seating);
  }
  function aimAtFollowed(into: View): void {
    const avatar = who();
    // The order of these cases decides what wins: standing or first person comes before a table,
    // and a table comes before the view over the shoulder. A table therefore has no effect on
    // someone who stands.
    if (!isSeated || hasEyes() || !avatar) goBehind(into);
    else if (table) {
      into.target.set(...table.target);
      into.position.set(...table.position);
    } else {
      setSeatedView(into, avatar, room.seating, seated.aim);
      // Has to come second, because it corrects the pose that `setSeatedView` has just written,
      // for example when a seat has its back to a wall.
      moveInside(into, seated.clear, room.barriers);
    }
  }
  function moveToFollowed(): void {
    settle();
    // The move copies the current pose as its start, so any leftover rotation has to be settled
    // first. The lens changes at once, while the position glides.
    move.start(aimAtFollowed);
    applyFollowLens();
    updateControls();
  }
  /** Shows the user immediately, without a transition. */
  function jumpToFollowed(): void {
    // Makes `update` restart its smoothing from the new place.
    isTrailing = false;
    collision.drop();
    move.drop();
    aimAtFollowed(shown);
    applyFollowLens();
    updateControls();
    // Turns the camera towards its new target and applies the limits of the new lens.
    controls.update();
  }
  /**
   * Updates the view after the user's position or camera view has changed. While the TV fills the
   * view, the update has to wait.
   */
  function refollow(show: () => void): void {
    // Nothing is lost in the overview: the state is already stored, and `setView` reads it when
    // the user returns to following.
    if (view !== 'follow') return;
    if (beforeScreen) isOutdated = true;
    else show();
  }
  function fitScreen(): void {
    // Depends on the current field of view and aspect ratio, so the lens must be applied before
    // this runs.
    const distance = getScreenDistance(screen, camera.fov, camera.aspect);
    controls.target.copy(screen.centre);
    camera.position.copy(screen.centre).addScaledVector(screen.facing, distance);
  }

  function setView(next: CameraView): void {
    collision.drop();
    settle();
    // The stored pose is discarded rather than restored, since the new view sets its own. This has
    // to happen before the lens and controls are updated, as both check `beforeScreen`.
    if (beforeScreen) {
      beforeScreen = null;
      onScreenFocusChange(false);
    }
    view = next;
    onViewChange(view);
    if (view === 'follow') {
      jumpToFollowed();
      return;
    }
    move.drop();
    const { position, target, lens } = getOverview(theme, room.denHalf);
    camera.position.copy(position);
    controls.target.copy(target);
    applyLens(lens);
    updateControls();
    controls.update();
  }

  return {
    camera,
    controls,
    get view() {
      return view;
    },
    get isScreenFocused() {
      return beforeScreen !== null;
    },
    get hasTable() {
      return table !== null;
    },
    /**
     * True if the user's own body would be in the way: in first person, at a game table, and while a wall keeps the
     * camera close to their head.
     */
    hidesOwnBody: () =>
      isFirstPerson() ||
      (table !== null && isSeated && view === 'follow') ||
      (collision.isPulledIn && camera.position.distanceTo(controls.target) < HEAD_ROOM),
    isMoving: move.isRunning,
    /** The direction of the camera, measured like people's headings. */
    heading: () => Math.atan2(controls.target.x - camera.position.x, controls.target.z - camera.position.z),
    setView,
    setFirstPerson(on: boolean): void {
      if (on === wantsFirstPerson) return;
      wantsFirstPerson = on;
      // Going from the eyes back over the shoulder of a seated person is a glide. The other
      // changes are immediate.
      refollow(isSeated && !on ? moveToFollowed : jumpToFollowed);
    },
    // The parameter hides the outer `seated`, which holds the camera settings for the theme.
    setSeated(seated: boolean): void {
      isSeated = seated;
      refollow(moveToFollowed);
    },
    setTable(focus: TableFocus | null): void {
      table = focus;
      // For someone standing in third person, a table changes neither the pose nor the lens, so no
      // move is started.
      if (isSeated || wantsFirstPerson) refollow(moveToFollowed);
    },
    setScreenFocus(on: boolean): void {
      if (on === (beforeScreen !== null)) return;
      move.drop();
      collision.drop();
      if (on) {
        settle();
        isOutdated = false;
        // The vectors are cloned because `fitScreen` is about to overwrite the originals.
        beforeScreen = {
          position: camera.position.clone(),
          target: controls.target.clone(),
          lens: {
            fov: camera.fov,
            minDistance: controls.minDistance,
            maxDistance: controls.maxDistance,
            minPolar: controls.minPolarAngle,
            maxPolar: controls.maxPolarAngle,
          },
        };
        applyLens(SCREEN_LENS);
        fitScreen();
      } else if (beforeScreen) {
        const { position, target, lens } = beforeScreen;
        // Cleared before `applyLens`, so that the zoom is calculated for the restored view and not
        // for the TV.
        beforeScreen = null;
        camera.position.copy(position);
        controls.target.copy(target);
        applyLens(lens);
        // Replaces the pose and lens just restored, because the user has changed seat or position
        // since they were stored.
        if (isOutdated) jumpToFollowed();
      }
      updateControls();
      controls.update();
      onScreenFocusChange(on);
    },
    /** Call this when the avatar has jumped to another position, where it may be seated. */
    catchUp(seated: boolean): void {
      isSeated = seated;
      refollow(jumpToFollowed);
    },
    measureRoom(): void {
      seated = seatedCameraFor(theme, room.denHalf);
    },
    /** Turns the camera with a captured mouse. */
    look(right: number, down: number): void {
      offset.subVectors(camera.position, controls.target);
      turn.setFromVector3(offset);
      // 200 pixels to the right turn the camera by 0.5 radians. Moving the mouse down reduces
      // `phi`, which raises the camera around its target so that it looks further down.
      turn.theta -= right * LOOK_SPEED;
      turn.phi = MathUtils.clamp(
        turn.phi - down * LOOK_SPEED,
        controls.minPolarAngle,
        controls.maxPolarAngle,
      );
      camera.position.copy(controls.target).add(offset.setFromSpherical(turn));
      controls.update();
    },
    setMouseCaptured(on: boolean): void {
      isMouseCaptured = on;
      updateControls();
    },
    setInputEnabled(on: boolean): void {
      isInputEnabled = on;
      updateControls();
    },
    resize(aspect: number): void {
      camera.aspect = aspect;
      updateLens();
      // A different window shape needs a different distance to fit the TV.
      if (!beforeScreen) return;
      fitScreen();
      controls.update();
    },
    update(step: number, now: number): void {
      // Comes first so that following and the controls start from the intended distance. Otherwise
      // the shortened distance would be taken as the user's choice.
      collision.undo();
      const avatar = who();
      const followsWalker = view === 'follow' && !isSeated && !beforeScreen && !move.isRunning();
      if (avatar && isFirstPerson() && !move.isRunning()) {
        offset.subVectors(camera.position, controls.target);
        // Without a direction to keep, the view falls back to looking along +z.
        if (offset.lengthSq() < 1e-10) offset.set(0, 0, -1);
        const { y } = camera.position;
        setEyePoint(camera.position, avatar, room.seating);
        // Only the height is smoothed; x and z follow at once. At 30 frames per second, a step of
        // 0.3 m raises the eyes by about 0.1 m in the first frame.
        camera.position.y = MathUtils.damp(y, camera.position.y, CLIMBING, step);
        controls.target.copy(camera.position).sub(offset.setLength(EYE_DISTANCE));
      } else if (avatar && followsWalker) {
        // Keeping the offset from the target preserves the angle and distance that the user has
        // chosen.
        offset.subVectors(camera.position, controls.target);
        setStandingTarget(walk.to, avatar, room.seating);
        if (!isTrailing) walk.start();
        walk.moveFollower(controls.target, step);
        camera.position.copy(controls.target).add(offset);
      }
      isTrailing = followsWalker && !isFirstPerson();
      if (move.isRunning()) {
        // The controls don't run during a glide, so the camera has to be turned to its target
        // here. On arrival they are switched on again and take over in the same frame.
        if (move.update(now)) updateControls();
        else camera.lookAt(controls.target);
      }
      if (!move.isRunning()) controls.update();
      // Has to follow `controls.update()`, which would push the camera back out to the minimum
      // distance of 3.2 m.
      if (isTrailing) collision.update(seated.walls, step);
      else collision.drop();
      camera.updateMatrixWorld();
    },
    describe: () => ({
      cameraView: view,
      cameraYaw: controls.getAzimuthalAngle(),
      cameraPitch: controls.getPolarAngle(),
      cameraDistance: controls.getDistance(),
      cameraTargetX: controls.target.x,
      cameraTargetZ: controls.target.z,
      cameraTransition: move.isRunning(),
      screenFocused: beforeScreen !== null,
    }),
    // Removes the listeners that the controls have added to the canvas.
    dispose: () => controls.dispose(),
  };
}

export type RoomCamera = ReturnType<typeof createRoomCamera>;
