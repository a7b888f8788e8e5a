import type { FloorPoint } from '#rules/rooms/floor.ts';

/** The plan's own units a metre. */
export const planScale = 22;

/** What stands on the plan at a place along one axis, given from the middle of the room. */
export const toPlan = (half: number, metres: number): number => (metres + half) * planScale;

type Box = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;

/** Where a pointer is in the room, given where the plan lies on the screen. Beside the plan is outside the room. */
export const planPoint = (
  { clientX, clientY }: { readonly clientX: number; readonly clientY: number },
  { left, top, width, height }: Box,
  side: number,
): FloorPoint => ({
  x: ((clientX - left) / width) * side - side / 2,
  z: ((clientY - top) / height) * side - side / 2,
});
