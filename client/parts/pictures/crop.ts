import type { Point, Size } from '#ui/layers/placement.ts';

/** Width of the frame that the picture moves in, in pixels. */
export const FRAME_WIDTH = 340;
export const getFrameHeight = (aspect: number) => Math.round(FRAME_WIDTH / aspect);

/** A picture in its frame: its size, and the position of its top left corner. */
type PlacedPicture = Size & Point;

const clampOffset = (least: number, value: number) => Math.min(0, Math.max(least, value));

/**
 * Returns the size and position of a picture. At a zoom of 1, it just covers the frame. It never moves so far that
 * part of the frame is empty.
 */
export function placeInFrame(
  picture: Size,
  { aspect, zoom, x, y }: Point & { readonly aspect: number; readonly zoom: number },
): PlacedPicture {
  const height = getFrameHeight(aspect);
  const scale = Math.max(FRAME_WIDTH / picture.width, height / picture.height) * zoom;
  const size = { width: picture.width * scale, height: picture.height * scale };
  return { ...size, x: clampOffset(FRAME_WIDTH - size.width, x), y: clampOffset(height - size.height, y) };
}

/** Turns `photo.jpeg` into `photo.png`. */
export const toPngName = (name: string) => `${name.replace(/\.[^.]*$/, '')}.png`;
