import type { Point, Size } from '#ui/layers/placement.ts';

/** The frame that a picture is moved in, in pixels. */
export const FRAME_WIDTH = 340;
export const frameHeight = (aspect: number) => Math.round(FRAME_WIDTH / aspect);

/** A picture in its frame: how large it is drawn, and where its top left corner lies. */
export type Placed = Size & Point;

const between = (least: number, value: number) => Math.min(0, Math.max(least, value));

/** The picture as large as the zoom says; at 1 it just covers the frame. It is never moved so far that the frame shows. */
export function placeInFrame(
  picture: Size,
  { aspect, zoom, x, y }: Point & { readonly aspect: number; readonly zoom: number },
): Placed {
  const height = frameHeight(aspect);
  const scale = Math.max(FRAME_WIDTH / picture.width, height / picture.height) * zoom;
  const size = { width: picture.width * scale, height: picture.height * scale };
  return { ...size, x: between(FRAME_WIDTH - size.width, x), y: between(height - size.height, y) };
}

/** `photo.jpeg` becomes `photo.png`. */
export const asPngName = (name: string) => `${name.replace(/\.[^.]*$/, '')}.png`;
