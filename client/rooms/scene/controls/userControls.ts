/*
 * Turns keyboard, mouse and pointer input into actions of the user's own avatar: walking, sitting,
 * opening doors and using things in a den. The keyboard and the walker share one `keys` set, which
 * is also cleared when the mouse is released. Sitting and standing go through one function here,
 * so that the view and the mouse follow. On each frame `move` has to run before the camera is
 * updated, and `updatePrompts` after it.
 */
import { getCurrentDen } from '../../currentDen.ts';
import type { LoungeSession } from '../../session/loungeSession.ts';
import type { RoomAudio } from '../../themes/audio/roomAudio.ts';
import type { RoomCamera } from '../camera/roomCamera.ts';
import type { LoungeSceneSetup } from '../loungeScene.ts';
import type { OwnAvatar } from '../movement/ownAvatar.ts';
import { isSeatInReach } from '../movement/seatChoice.ts';
import { createWalker } from '../movement/walker.ts';
import type { SceneTheme } from '../surroundings/sceneTheme.ts';
import type { Surroundings } from '../surroundings/surroundings.ts';
import { createDenUses, type DenUse, type PlacedUse } from '../uses/denUses.ts';
import { createPointer } from '../uses/pointer.ts';
import type { Pointing } from '../uses/pointing.ts';
import { createPrompts } from '../uses/prompts.ts';
import type { Viewport } from '../view/viewport.ts';
import { createKeyboard } from './keyboard.ts';
import { createMouseLook } from './mouseLook.ts';

type UserControlsOptions = {
  readonly setup: LoungeSceneSetup;
  readonly theme: SceneTheme;
  readonly canvas: HTMLCanvasElement;
  readonly session: Pick<LoungeSession, 'setDoor'>;
  readonly surroundings: Surroundings;
  readonly own: OwnAvatar;
  readonly camera: RoomCamera;
  readonly viewport: Viewport;
  readonly pointing: Pointing;
  readonly sounds: RoomAudio;
};

const TOO_FAR_TO_SIT = 'Move closer to this seat, then click its dot or press E.';
const ALREADY_SEATED = 'Press E to stand before choosing another seat.';
const TOO_FAR_FROM_DOOR = 'Walk up to the door to open or close it.';
/**
 * Measured in floor units from the user's place to the middle of the door's wall.
 */
const DOOR_REACH = 3.5;

export function createUserControls(options: UserControlsOptions) {
  const { setup, theme, canvas, session, surroundings, own, camera, viewport, pointing, sounds } = options;
  const { plan, den } = surroundings;
  const { onHint } = setup;
  const wake = () => sounds.resume();
  const keys = new Set<string>();
  const mouse = createMouseLook({ canvas, camera, own, onHint, onRelease: () => keys.clear() });

  function release(): void {
    keys.clear();
    mouse.release();
  }
  // Without `seat`, the choice is left to the avatar. Only standing up continues past the check of
  // `isGettingUp`: the mouse can be captured only in the follow view, so the view changes first.
  function sitOrStand(seat?: number): void {
    const wasSeated = own.isSeated;
    own.sitOrStand(seat);
    // Releases all keys, so that a held key doesn't keep trying to stand up where there is no space.
    if (wasSeated && !own.isChangingSeat) keys.clear();
    if (!own.isGettingUp) return;
    if (camera.view !== 'follow') camera.setView('follow');
    mouse.captureMouse();
  }
  function chooseSeat(seat: number): void {
    const { place } = own;
    if (!place) return;
    if (place.seat !== null) onHint?.(ALREADY_SEATED);
    else if (isSeatInReach(plan.seating, seat, place)) sitOrStand(seat);
    else onHint?.(TOO_FAR_TO_SIT);
  }
  // `index` is the wall's index in the plan. For a wall from (0, 0) to (2, 0) the middle is (1,
  // 0), so a user at (1, 3) is 3 away and can use the door, while one at (1, 4) only gets the
  // hint.
  function toggleDoor(index: number): void {
    const wall = plan.walls?.[index];
    const { place } = own;
    if (!wall || !place || !den) return;
    const distance = Math.hypot((wall.x1 + wall.x2) / 2 - place.x, (wall.z1 + wall.z2) / 2 - place.z);
    // Asks the session for the opposite of the current state. Nothing here changes the door itself
    // or waits for the answer.
    if (distance <= DOOR_REACH) void session.setDoor(index, !den.closedDoors().has(index));
    else onHint?.(TOO_FAR_FROM_DOOR);
  }

  const denUses =
    den && setup.den
      ? createDenUses({
          services: setup.den,
          canOpenDashboard: den.canOpenDashboard,
          isDoorClosed: wall => den.closedDoors().has(wall),
          toggleDoor,
        })
      : null;
  // Kept between frames and replaced only by `findUses`. The prompts read it through a function,
  // so they see the new list.
  let placed: readonly PlacedUse[] = denUses?.placedIn(getCurrentDen()) ?? [];
  const prompts = createPrompts({
    plan,
    own,
    camera,
    viewport,
    uses: () => placed,
    onPrompt: setup.onPrompt,
  });
  // Held keys and the captured mouse are given up before anything that isn't instant, so that the
  // avatar doesn't walk on meanwhile.
  function run(use: DenUse): void {
    if (!use.isInstant) release();
    use.run();
  }
  /**
   * Uses the thing next to the user. Returns false if there is none, or if the E key is needed for
   * sitting down or standing up.
   */
  function use(key: 'E' | 'F'): boolean {
    // For E, returning false makes the keyboard call `sitOrStand` instead. For F, nothing else
    // happens.
    if (!prompts.use || (key === 'E' && prompts.isSeatFirst)) return false;
    run(prompts.use);
    return true;
  }

  const pointer = createPointer({
    container: setup.container,
    canvas,
    camera,
    mouse,
    pointing,
    denUses,
    run,
    onSeat: chooseSeat,
    wake,
  });
  const keyboard = createKeyboard({ canvas, keys, camera, mouse, wake, own, sitOrStand, use });
  const walker = createWalker({ theme, plan, own, camera, keys, sounds, sitOrStand });
  // The seated state that the camera was last told about.
  let wasSeated = false;

  return {
    release,
    sitOrStand,
    // Unlike the E key, this doesn't give way to a seat.
    interact(): void {
      if (prompts.use) run(prompts.use);
    },
    setTablePointer: pointer.setTable,
    /** Call this after the den has been rebuilt. */
    findUses(): void {
      placed = denUses?.placedIn(getCurrentDen()) ?? [];
    },
    setInputEnabled(on: boolean): void {
      mouse.setEnabled(on);
      // Turning input off here also clears the keys and resets the mouse, which `mouse.setEnabled`
      // doesn't do by itself.
      keyboard.setEnabled(on);
      camera.setInputEnabled(on);
    },
    resumeMouseLook: mouse.resume,
    move(step: number, now: number): void {
      const isElsewhere = own.follow();
      // While offline, the user's seat is unknown, so the view doesn't change.
      const hasChanged = own.place !== null && own.isSeated !== wasSeated;
      // Updated before the camera calls below, which pass it on. When the user sits down,
      // `hasChanged` is true for one frame and false again on the next.
      if (hasChanged) wasSeated = own.isSeated;
      if (isElsewhere) camera.catchUp(wasSeated);
      else if (hasChanged) camera.setSeated(wasSeated);
      if (hasChanged) {
        if (wasSeated) mouse.release();
        mouse.showHint();
      }
      walker.update(step);
      // The distance is taken from the origin of the floor, so at (3, 4) it is 5.
      if (own.place) sounds.fireDistance(Math.hypot(own.place.x, own.place.z));
      own.report(now);
    },
    /** Shows what the user can do here. Call this after the camera has moved. */
    updatePrompts(now: number): void {
      prompts.update(now);
      pointer.update();
    },
    dispose(): void {
      // The mouse comes last because the pointer and the keyboard both hold it.
      for (const part of [pointer, keyboard, mouse]) part.dispose();
    },
  };
}
