import { isLayerOpen } from '#ui/layers/layerStack.ts';
import type { RoomCamera } from '../camera/roomCamera.ts';
import type { OwnAvatar } from '../movement/ownAvatar.ts';
import { MOVEMENT_KEYS } from '../movement/walking.ts';
import type { MouseLook } from './mouseLook.ts';

type KeyboardOptions = {
  readonly canvas: HTMLCanvasElement;
  readonly keys: Set<string>;
  readonly camera: RoomCamera;
  readonly mouse: MouseLook;
  /** Called on each key press, which allows the page to play sound. */
  readonly wake: () => void;
  readonly own: Pick<OwnAvatar, 'isSeated'>;
  readonly sitOrStand: () => void;
  /** Uses the thing next to the user that has this key. Returns false if there is none. */
  readonly use: (key: 'E' | 'F') => boolean;
};

const TYPES_TEXT =
  'input:not([type=checkbox], [type=range]), textarea, select, [contenteditable]:not([contenteditable=false])';
/** Selector for controls that need letter or arrow keys themselves. */
const FIELDS =
  'input, textarea, select, [contenteditable]:not([contenteditable=false]), [role=combobox], [role=radio], [role=slider], [role=tab]';
const isIn = (event: KeyboardEvent, selector: string) =>
  event.target instanceof Element && event.target.closest(selector) !== null;

/** True if something next to the room has the keyboard focus, such as the den editor. */
function isBeside(canvas: HTMLCanvasElement, { target }: KeyboardEvent): boolean {
  const room = canvas.closest('[role="dialog"]');
  return room !== null && target instanceof Element && target !== document.body && !room.contains(target);
}

/** Handles the keys of a room: walking, sitting, using things, and releasing the mouse. */
export function createKeyboard(options: KeyboardOptions) {
  const { canvas, keys, camera, mouse, wake, own, sitOrStand, use } = options;
  const listening = new AbortController();
  const { signal } = listening;
  let isEnabled = true;

  function releaseAll(): void {
    keys.clear();
    mouse.reset();
  }
  function onEscape(event: KeyboardEvent): void {
    const isForMouse = mouse.takesEscape();
    if (!isForMouse && !camera.isScreenFocused) return;
    // Stops other handlers, which would close the room.
    event.stopImmediatePropagation();
    if (isForMouse) mouse.reset();
    else {
      event.preventDefault();
      camera.setScreenFocus(false);
    }
  }
  function onMove(event: KeyboardEvent): void {
    event.preventDefault();
    // Moves the focus away from the button that was clicked last, or the Space key would press it again.
    canvas.focus({ preventScroll: true });
    keys.add(event.code);
    if (event.code === 'KeyE') {
      if (!event.repeat && !use('E')) sitOrStand();
    } else if (own.isSeated) sitOrStand();
  }
  function act(event: KeyboardEvent): void {
    if (event.ctrlKey || event.metaKey || event.altKey) return;
    if (event.code === 'KeyF') {
      if (!event.repeat && use('F')) event.preventDefault();
    } else if (event.code === 'KeyE' || MOVEMENT_KEYS.has(event.code)) onMove(event);
  }
  function onKeyDown(event: KeyboardEvent): void {
    // After a click into the room, the keys control the avatar, even if a panel is still open beside it.
    const isForPanel = isLayerOpen() && event.target !== canvas;
    if (!isEnabled || isForPanel || isBeside(canvas, event)) {
      keys.clear();
      return;
    }
    wake();
    if (event.key === 'Escape') onEscape(event);
    else if (event.key === 'Alt') {
      event.preventDefault();
      if (!event.repeat) mouse.toggleCursor(!isIn(event, TYPES_TEXT));
    } else if (!isIn(event, FIELDS) && !camera.isScreenFocused && (!camera.hasTable || event.code === 'KeyE'))
      act(event);
  }

  window.addEventListener('keydown', onKeyDown, { signal, capture: true });
  window.addEventListener(
    'keyup',
    event => {
      keys.delete(event.code);
      if (isEnabled && event.key === 'Alt') event.preventDefault();
    },
    { signal, capture: true },
  );
  window.addEventListener('blur', releaseAll, { signal });
  // Releases the mouse, because whatever has the focus now needs the pointer, such as a dialog.
  canvas.addEventListener(
    'blur',
    () => {
      keys.clear();
      mouse.interrupt();
    },
    { signal },
  );
  document.addEventListener(
    'visibilitychange',
    () => {
      if (document.hidden) releaseAll();
    },
    { signal },
  );
  return {
    setEnabled(on: boolean): void {
      isEnabled = on;
      if (!on) releaseAll();
    },
    dispose: () => listening.abort(),
  };
}
