import type { AvatarPosition } from '../../session/loungeSession.ts';
import type { RoomCamera } from '../camera/roomCamera.ts';
import type { ScenePrompt, ViewPoint } from '../loungeScene.ts';
import type { OwnAvatar } from '../movement/ownAvatar.ts';
import { findNearestFreeSeat } from '../movement/seatChoice.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import type { Viewport } from '../view/viewport.ts';
import type { PlacedUse } from './denUses.ts';

/** Maximum distance from which the user can use a thing, in metres. */
const USE_REACH = 2.8;
const STAND_HEIGHT = 2.3;
const SIT_HEIGHT = 1.4;
/** If the two buttons are closer to each other than this, in pixels, they would overlap, so the lower one moves down. */
const OVERLAP = { x: 170, y: 44, down: 42 };
/** Buttons only move if their new position is at least this many pixels away, and at most this often. */
const MOVES_BY = 4;
const EVERY_MS = 100;

type PromptsOptions = {
  readonly plan: RoomPlan;
  readonly own: Pick<OwnAvatar, 'place' | 'taken' | 'isChangingSeat'>;
  readonly camera: Pick<RoomCamera, 'isScreenFocused'>;
  readonly viewport: Pick<Viewport, 'placeButton'>;
  /** Returns everything that the user can walk up to. */
  readonly uses: () => readonly PlacedUse[];
  readonly onPrompt: ((prompt: ScenePrompt | null) => void) | undefined;
};

type Point = { x: number; y: number };
const isSamePoint = (a: ViewPoint, b: ViewPoint) =>
  Math.abs(a.x - b.x) < MOVES_BY && Math.abs(a.y - b.y) < MOVES_BY;

/** Shows what the user can do at their position, as buttons above the seat and above the thing next to them. */
export function createPrompts(options: PromptsOptions) {
  const { plan, own, camera, viewport, uses, onPrompt } = options;
  const seatPoint: Point = { x: 0, y: 0 };
  const usePoint: Point = { x: 0, y: 0 };
  let current: PlacedUse | null = null;
  let isSeatFirst = false;
  let shown: ScenePrompt | null = null;
  let notifiedAt = Number.NEGATIVE_INFINITY;

  const placeSeat = (x: number, z: number, height: number) =>
    viewport.placeButton(seatPoint, x, plan.seating.ground(x, z) + height, z);

  /** Returns the seat action to offer, and sets `seatPoint` to the position of its button. */
  function findSeatAction(place: AvatarPosition): ScenePrompt['action'] {
    if (place.seat !== null) return placeSeat(place.x, place.z, STAND_HEIGHT) ? 'stand' : 'none';
    if (own.isChangingSeat) return 'none';
    const { seating } = plan;
    const seat = findNearestFreeSeat(seating, place, own.taken);
    const at = seat === null ? undefined : seating.seats[seat];
    if (seat === null || !at || !placeSeat(at[0], at[1], SIT_HEIGHT)) return 'none';
    return seating.lying(seat) ? 'lie' : 'sit';
  }
  function findUse(place: AvatarPosition): PlacedUse | null {
    let nearest: PlacedUse | null = null;
    let least = USE_REACH;
    for (const candidate of uses()) {
      const distance = Math.hypot(candidate.x - place.x, candidate.z - place.z);
      if (distance > least || !candidate.use.isOffered()) continue;
      nearest = candidate;
      least = distance;
    }
    return nearest;
  }
  function separate(): void {
    const isOverlapping =
      Math.abs(seatPoint.y - usePoint.y) <= OVERLAP.y && Math.abs(seatPoint.x - usePoint.x) <= OVERLAP.x;
    if (isOverlapping) usePoint.y += OVERLAP.down;
  }
  function isShown(action: ScenePrompt['action'], at: Point, label: string | undefined): boolean {
    if (shown?.action !== action || shown.use?.label !== label || !isSamePoint(shown, at)) return false;
    return !shown.use || isSamePoint(shown.use, usePoint);
  }

  return {
    get use() {
      return current?.use ?? null;
    },
    /**
     * True if E is needed for the seat, which leaves F for the thing next to the user. Seated users can stand up with E
     * even if the prompt for it isn't visible.
     */
    get isSeatFirst() {
      return isSeatFirst;
    },
    update(now: number): void {
      const place = camera.isScreenFocused ? null : own.place;
      const action = place ? findSeatAction(place) : 'none';
      const isSeatShown = action !== 'none';
      isSeatFirst = isSeatShown || (place !== null && place.seat !== null);
      current = place && findUse(place);
      const isUseShown =
        current !== null && viewport.placeButton(usePoint, current.x, current.height, current.z);
      if (isSeatShown && isUseShown) separate();
      if (!isSeatShown && !isUseShown) {
        if (shown) onPrompt?.(null);
        shown = null;
        return;
      }
      const at = isSeatShown ? seatPoint : usePoint;
      const label = isUseShown ? current?.use.label() : undefined;
      if (now - notifiedAt < EVERY_MS || isShown(action, at, label)) return;
      notifiedAt = now;
      const use =
        label === undefined ? {} : { use: { label, key: isSeatFirst ? 'F' : 'E', ...usePoint } as const };
      shown = { action, ...at, ...use };
      onPrompt?.(shown);
    },
  };
}
