import type { RoomCamera } from '../camera/roomCamera.ts';
import type { ScenePrompt } from '../loungeScene.ts';
import type { OwnAvatar } from '../movement/ownAvatar.ts';
import { nearestFreeSeat } from '../movement/seatChoice.ts';
import type { RoomPlan } from '../surroundings/roomPlan.ts';
import type { Sight } from '../view/sight.ts';
import type { PlacedUse } from './denUses.ts';

/** How near one must be to use a thing. */
const USE_REACH = 2.8;
const STAND_HEIGHT = 2.3;
const SIT_HEIGHT = 1.4;
/** Buttons nearer to each other than this would overlap; the lower one then moves down. */
const OVERLAP = { x: 170, y: 44, down: 42 };
/** Buttons follow in steps of so many pixels, and not more often than this. */
const GRID = 8;
const EVERY_MS = 100;

type PromptsOptions = {
  readonly plan: RoomPlan;
  readonly own: OwnAvatar;
  readonly camera: RoomCamera;
  readonly sight: Sight;
  /** What one can walk up to. */
  readonly uses: () => readonly PlacedUse[];
  readonly canOpenDashboard: () => boolean;
  readonly onPrompt: ((prompt: ScenePrompt | null) => void) | undefined;
};

type Point = { x: number; y: number };
const step = (pixels: number) => Math.round(pixels / GRID);

/** What the user can do where they are, as buttons over the seat and over the thing beside them. */
export function createPrompts(options: PromptsOptions) {
  const { plan, own, camera, sight, uses, canOpenDashboard, onPrompt } = options;
  const seatPoint: Point = { x: 0, y: 0 };
  const usePoint: Point = { x: 0, y: 0 };
  let current: PlacedUse | null = null;
  let isSeatShown = false;
  let sentKey = '';
  let sentAt = Number.NEGATIVE_INFINITY;

  /** What E would do, with its place noted. */
  function findSeatAction(): ScenePrompt['action'] {
    const { place } = own;
    if (!place) return 'none';
    if (place.seat !== null)
      return sight.placeButton(seatPoint, place.x, STAND_HEIGHT, place.z) ? 'stand' : 'none';
    if (own.isChangingSeat) return 'none';
    const { seating } = plan;
    const seat = nearestFreeSeat(seating, place, own.taken);
    const at = seat === null ? undefined : seating.seats[seat];
    if (seat === null || !at || !sight.placeButton(seatPoint, at[0], SIT_HEIGHT, at[1])) return 'none';
    return seating.lying(seat) ? 'lie' : 'sit';
  }
  function findUse(): PlacedUse | null {
    const { place } = own;
    if (!place) return null;
    let nearest: PlacedUse | null = null;
    let least = USE_REACH;
    for (const candidate of uses()) {
      const distance = Math.hypot(candidate.x - place.x, candidate.z - place.z);
      if (distance > least || (candidate.use.isDashboard && !canOpenDashboard())) continue;
      nearest = candidate;
      least = distance;
    }
    return nearest;
  }
  function send(prompt: ScenePrompt | null, key: string, now: number): void {
    if (key === sentKey || now - sentAt <= EVERY_MS) return;
    sentKey = key;
    sentAt = now;
    onPrompt?.(prompt);
  }

  return {
    get use() {
      return current?.use ?? null;
    },
    get isSeatShown() {
      return isSeatShown;
    },
    update(now: number): void {
      if (!own.place || camera.isScreenFocused) {
        current = null;
        isSeatShown = false;
        if (sentKey) onPrompt?.(null);
        sentKey = '';
        return;
      }
      const action = findSeatAction();
      isSeatShown = action !== 'none';
      current = findUse();
      const isUseShown =
        current !== null && sight.placeButton(usePoint, current.x, current.height, current.z);
      if (!isSeatShown && !isUseShown) {
        send(null, '', now);
        return;
      }
      const isOverlapping =
        isSeatShown &&
        isUseShown &&
        Math.abs(seatPoint.y - usePoint.y) <= OVERLAP.y &&
        Math.abs(seatPoint.x - usePoint.x) <= OVERLAP.x;
      if (isOverlapping) usePoint.y += OVERLAP.down;
      const at = isSeatShown ? seatPoint : usePoint;
      const label = isUseShown ? current?.use.label() : undefined;
      const key = `${action} ${step(at.x)} ${step(at.y)} ${label ?? ''} ${step(usePoint.x)} ${step(usePoint.y)}`;
      if (key === sentKey) return;
      const use =
        label === undefined ? {} : { use: { label, key: isSeatShown ? 'F' : 'E', ...usePoint } as const };
      send({ action, ...at, ...use }, key, now);
    },
  };
}

export type Prompts = ReturnType<typeof createPrompts>;
