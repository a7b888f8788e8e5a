/*
 * Turns presses, clicks and moves over the room into a den action, table input, focus on the
 * television, a seat or mouse capture. A move only stores its position in `hovered`, and `update`
 * tests it later, whereas a click is tested at once. Both aim `pointing` before they call `find`,
 * which works on the ray that was aimed last.
 */
import type { RoomCamera } from '../camera/roomCamera.ts';
import type { MouseLook } from '../controls/mouseLook.ts';
import type { TablePointer } from '../loungeScene.ts';
import type { DenUse, DenUses } from './denUses.ts';
import type { Pointing } from './pointing.ts';

type PointerOptions = {
  readonly container: HTMLElement;
  readonly canvas: HTMLCanvasElement;
  readonly camera: RoomCamera;
  readonly mouse: MouseLook;
  readonly pointing: Pointing;
  /** Null outside dens. */
  readonly denUses: DenUses | null;
  readonly run: (use: DenUse) => void;
  readonly onSeat: (seat: number) => void;
  /** Called on each press, because browsers only play sound after the user has pressed something. */
  readonly wake: () => void;
};

/** If the pointer moves farther than this while pressed, it turns the camera instead of clicking. */
const CLICK_PIXELS = 5;
const TIP = { right: 14, down: 16 };

/** Handles clicks into the room, and shows a tip next to things that can be clicked. */
export function createPointer(options: PointerOptions) {
  const { container, canvas, camera, mouse, pointing, denUses, run, onSeat, wake } = options;
  const listening = new AbortController();
  const { signal } = listening;
  const tip = document.createElement('div');
  tip.className = 'tip den-hover-tip';
  tip.hidden = true;
  Object.assign(tip.style, {
    position: 'absolute',
    inset: '0 auto auto 0',
    zIndex: '2',
    pointerEvents: 'none',
  });
  container.append(tip);

  const pressed = { x: 0, y: 0 };
  const hovered = { x: 0, y: 0, isNew: false };
  let table: TablePointer | null = null;

  function hover(text: string | undefined, isTable: boolean): void {
    tip.hidden = text === undefined;
    canvas.style.cursor = text !== undefined || isTable ? 'pointer' : '';
    if (text === undefined) return;
    if (tip.textContent !== text) tip.textContent = text;
    const { left, top, width } = container.getBoundingClientRect();
    // Keeps the tip inside the right edge: with a container 800 wide at left 0 and a tip 120 wide,
    // a pointer at 700 gives min(714, 680) = 680. The tip must already be unhidden and hold its
    // text, or `offsetWidth` would be wrong.
    const x = Math.min(hovered.x - left + TIP.right, width - tip.offsetWidth);
    tip.style.translate = `${x}px ${hovered.y - top + TIP.down}px`;
  }
  function leave(): void {
    hovered.isNew = false;
    hover(undefined, false);
  }
  function click(event: MouseEvent): void {
    if (camera.isScreenFocused) return;
    // A press at (100, 100) released at (103, 104) moved exactly 5 pixels and still clicks.
    if (Math.hypot(event.clientX - pressed.x, event.clientY - pressed.y) > CLICK_PIXELS) return;
    const ray = mouse.isCaptured() ? pointing.aimAhead() : pointing.aim(event.clientX, event.clientY);
    const found = pointing.find();
    // Undefined also when the den action isn't offered at the moment; the click then goes on to
    // the table and, if that declines, to mouse capture.
    const use = found?.kind === 'den' ? denUses?.ofMarks(found.marks) : undefined;
    if (use) run(use);
    else if (table?.(ray, 'click')) return;
    else if (found?.kind === 'tv') camera.setScreenFocus(true);
    else if (found?.kind === 'seat') onSeat(found.seat);
    else if (!event.altKey) mouse.captureMouse();
  }

  container.addEventListener(
    'pointerdown',
    ({ clientX, clientY }) => {
      // The capture phase runs this before handlers inside the container, so `pressed` is set even
      // if one of them stops the event.
      wake();
      Object.assign(pressed, { x: clientX, y: clientY });
    },
    { signal, capture: true },
  );
  canvas.addEventListener('click', click, { signal });
  canvas.addEventListener(
    'pointermove',
    ({ buttons, clientX, clientY }) => {
      if (buttons === 0) Object.assign(hovered, { x: clientX, y: clientY, isNew: true });
      else leave();
    },
    { signal },
  );
  canvas.addEventListener('pointerleave', leave, { signal });

  return {
    setTable(handler: TablePointer | null): void {
      table = handler;
      // Outside dens, `update` returns early once there is no table, so the cursor has to be reset
      // here.
      if (!handler) canvas.style.cursor = '';
    },
    /** Checks what is under the pointer. Call this once per frame, because the pointer may move more often. */
    update(): void {
      if (!hovered.isNew || (!denUses && !table)) return;
      hovered.isNew = false;
      if (camera.isScreenFocused || mouse.isCaptured()) {
        hover(undefined, false);
        return;
      }
      const ray = pointing.aim(hovered.x, hovered.y);
      // Only den things have tips, so other rooms skip the search through the scene.
      const found = denUses ? pointing.find() : null;
      const use = found?.kind === 'den' ? denUses?.ofMarks(found.marks) : undefined;
      // Unlike a click, a hover reaches the table even when a den action was found.
      hover(use?.tip(), table?.(ray, 'hover') === true);
    },
    dispose(): void {
      listening.abort();
      tip.remove();
    },
  };
}
