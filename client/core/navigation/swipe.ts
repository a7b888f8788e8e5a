export type DrawerName = 'channels' | 'members';

type Swipe = {
  /** Where the finger touched the screen, in pixels from the left edge. */
  readonly startX: number;
  /** Distance to the right and down. */
  readonly dx: number;
  readonly dy: number;
};

const MIN_DISTANCE = 60;
const MAX_SLOPE = 0.6;
/** Maximum distance from the left edge, in pixels, at which a swipe that opens the channels can start. */
const EDGE = 30;

export function getDrawerAfterSwipe({ startX, dx, dy }: Swipe, open: DrawerName | null): DrawerName | null {
  if (Math.abs(dx) < MIN_DISTANCE || Math.abs(dy) > MAX_SLOPE * Math.abs(dx)) return open;
  if (dx < 0) return open === 'channels' ? null : open;
  if (open === 'members') return null;
  return startX <= EDGE ? 'channels' : open;
}
