import type { RoomCamera } from '../camera/roomCamera.ts';
import type { OwnAvatar } from '../movement/ownAvatar.ts';

type MouseLookOptions = {
  readonly canvas: HTMLCanvasElement;
  readonly camera: RoomCamera;
  readonly own: OwnAvatar;
  readonly onHint: ((text: string) => void) | undefined;
  /** Called when the room releases the mouse. Keys that were held down no longer count. */
  readonly onRelease: () => void;
};

const HINTS = {
  standing: 'Click to look · WASD to move · E to sit · Alt: toggle cursor',
  seated: 'Hold left or right mouse to orbit · Scroll to zoom · E to stand',
  captured: 'Move mouse to look · Alt: toggle cursor · Esc / middle click also free it',
  free: 'Cursor free. Press Alt again to resume mouse look.',
  blocked: 'Mouse capture was blocked. Click the room to retry; dragging still works.',
} as const;

/** Escape makes the browser release the mouse. The key event arrives within this time after that. */
const JUST_RELEASED_MS = 250;

/** The mouse turns the camera while the room has captured it, and works as a pointer after the user has released it. */
export function createMouseLook({ canvas, camera, own, onHint, onRelease }: MouseLookOptions) {
  const listening = new AbortController();
  const { signal } = listening;
  let isEnabled = true;
  let isCursorFree = false;
  let isRequesting = false;
  /** True if the last press was by touch. A finger drags the view, which doesn't work while the mouse is captured. */
  let isFinger = false;
  let releasedAt = Number.NEGATIVE_INFINITY;
  /** True if the mouse was captured when something opened over the room. */
  let isInterrupted = false;

  const hasMouse = () => matchMedia('(pointer: fine)').matches && !isFinger;
  const isCaptured = () => document.pointerLockElement === canvas;
  const mayCapture = () =>
    isEnabled &&
    !signal.aborted &&
    !camera.isScreenFocused &&
    camera.view === 'follow' &&
    !isCursorFree &&
    (!own.isSeated || own.isGettingUp);

  const showHintText = (hint: keyof typeof HINTS) => onHint?.(HINTS[hint]);
  const showHint = () =>
    showHintText(isCaptured() ? 'captured' : isCursorFree ? 'free' : own.isSeated ? 'seated' : 'standing');

  function release(): void {
    if (isCaptured()) document.exitPointerLock();
  }
  function showBlocked(): void {
    if (!signal.aborted) showHintText('blocked');
  }
  async function capture(): Promise<void> {
    if (!mayCapture() || isRequesting || isCaptured()) return;
    isRequesting = true;
    isInterrupted = false;
    canvas.focus({ preventScroll: true });
    try {
      await canvas.requestPointerLock();
      if (!mayCapture()) release();
    } catch {
      showBlocked();
    } finally {
      isRequesting = false;
    }
  }

  window.addEventListener(
    'pointerdown',
    ({ pointerType }) => {
      isFinger = pointerType === 'touch';
      if (isFinger) release();
    },
    { signal, capture: true },
  );
  document.addEventListener(
    'pointerlockchange',
    () => {
      const on = isCaptured();
      if (on && (!isEnabled || isCursorFree)) {
        release();
        return;
      }
      camera.setMouseCaptured(on);
      const state = on ? 'locked' : 'cursor';
      if (canvas.dataset.mouseLook === state) return;
      canvas.dataset.mouseLook = state;
      if (!on) {
        releasedAt = performance.now();
        onRelease();
      }
      showHint();
    },
    { signal },
  );
  // Some browsers only report with this event that the mouse couldn't be captured.
  document.addEventListener('pointerlockerror', showBlocked, { signal });
  document.addEventListener(
    'mousemove',
    ({ movementX, movementY }) => {
      if (isCaptured() && !camera.isScreenFocused && !isCursorFree && !camera.isMoving())
        camera.look(movementX, movementY);
    },
    { signal },
  );
  canvas.addEventListener(
    'pointerdown',
    event => {
      // The camera's own controls would capture the pointer, which browsers refuse while the mouse is captured.
      if (isCaptured()) event.stopImmediatePropagation();
      if (event.button !== 1 || camera.isScreenFocused || camera.view !== 'follow' || own.isSeated) return;
      event.preventDefault();
      event.stopImmediatePropagation();
      if (isCaptured()) release();
      else void capture();
    },
    { signal, capture: true },
  );

  return {
    isCaptured,
    /** Call this only in response to a user action, because browsers ignore it at any other time. */
    captureMouse(): void {
      if (hasMouse()) void capture();
    },
    release,
    /** Releases the mouse for something that opens over the room. `resume` captures it again. */
    interrupt(): void {
      isInterrupted = isCaptured();
      release();
    },
    showHint,
    /** True if pressing Escape now is meant to release the mouse. */
    takesEscape: () => isCaptured() || performance.now() - releasedAt < JUST_RELEASED_MS,
    /** Shows the cursor, or captures the mouse again. `takesMouse` is false while the user is typing. */
    toggleCursor(takesMouse: boolean): void {
      isCursorFree = !isCursorFree;
      if (!isCursorFree) {
        if (takesMouse && hasMouse()) void capture();
        showHint();
      } else if (isCaptured()) release();
      else showHint();
    },
    /**
     * Captures the mouse again after `interrupt`. Does nothing if it wasn't captured before, because the next click is then
     * meant for a button, not for the view.
     */
    resume(): void {
      if (isInterrupted) void capture();
    },
    /** Returns to the initial state, in which the mouse is a pointer. */
    reset(): void {
      isCursorFree = false;
      release();
    },
    setEnabled(on: boolean): void {
      isEnabled = on;
    },
    dispose(): void {
      release();
      listening.abort();
    },
  };
}

export type MouseLook = ReturnType<typeof createMouseLook>;
