import type { FloorPoint } from '#rules/rooms/floor.ts';

/** Units of the plan per metre. */
export const planScale = 22;

/** Converts a position along one axis, measured from the middle of the room, to units of the plan. */
export const toPlan = (half: number, metres: number): number => (metres + half) * planScale;

type Box = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>;

/**
 * Converts a pointer's position on the screen to a point in the room. `side` is the room's width in metres. Points beside
 * the plan are outside the room.
 */
export const planPoint = (
  { clientX, clientY }: { readonly clientX: number; readonly clientY: number },
  { left, top, width, height }: Box,
  side: number,
): FloorPoint => ({
  x: ((clientX - left) / width) * side - side / 2,
  z: ((clientY - top) / height) * side - side / 2,
});
