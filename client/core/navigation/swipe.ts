export type DrawerName = 'channels' | 'members';

type Swipe = {
  /** Where the finger came down. */
  readonly startX: number;
  /** How far it went, to the right and down. */
  readonly dx: number;
  readonly dy: number;
};

const MIN_DISTANCE = 60;
/** How steep a swipe may be. */
const MAX_SLOPE = 0.6;
/** How far from the edge, in pixels, a swipe may begin that pulls the channels in. */
const EDGE = 30;

/** The drawer that is open after a swipe. */
export function getDrawerAfterSwipe({ startX, dx, dy }: Swipe, open: DrawerName | null): DrawerName | null {
  if (Math.abs(dx) < MIN_DISTANCE || Math.abs(dy) > MAX_SLOPE * Math.abs(dx)) return open;
  if (dx < 0) return open === 'channels' ? null : open;
  if (open === 'members') return null;
  return startX <= EDGE ? 'channels' : open;
}
