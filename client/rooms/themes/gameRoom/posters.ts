/*
 * Hangs framed posters with simple painted pictures on two walls. `hangPosters` picks the places
 * and the drawings, and `hangPoster` turns each into a frame with a canvas texture on its front.
 * The drawings use fixed pixel positions made for a texture 128 wide, so one with another width
 * needs a drawing of its own.
 */
import { type Context, fillDisc, fillShape, strokeCircle } from '#scene/painting.ts';
import type { Triple } from '#scene/pieces.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { addSheet } from '../kit/sheets.ts';

type Paint = (paint: Context) => void;
type Poster = {
  readonly at: Triple;
  readonly heading: number;
  readonly size: readonly [width: number, height: number];
  readonly draw: Paint;
  /** The width of the texture in pixels. */
  readonly pixels?: number;
};

const { PI } = Math;

/**
 * Builds the poster around the middle of its own group, so `at` is the centre of the frame and
 * `heading` turns the picture with it.
 */
export function hangPoster(kit: RoomKit, { at, heading, size, draw, pixels = 128 }: Poster): void {
  const [x, y, z] = at;
  const [width, height] = size;
  const frame = kit.group(x, z, heading, y);
  // The height follows the frame's proportions and is rounded to whole pixels: 128 * 1.05 / 0.75 =
  // 179.2 becomes 179.
  const map = kit.canvasTexture(pixels, draw, Math.round((pixels * height) / width));
  map.anisotropy = 4;
  kit.box([width, height, 0.06], [0, 0, 0], '#8a4a24', 0.02, frame);
  // Leaves a border of 0.06 on each side, and lies 0.005 in front of the frame to avoid
  // flickering.
  addSheet(kit, {
    size: [width - 0.12, height - 0.12],
    material: kit.surface({ map, roughness: 0.9 }, 0),
    at: [0, 0, 0.035],
    parent: frame,
  });
}

function fill(paint: Context, color: string): void {
  paint.fillStyle = color;
  // Takes the size from the canvas, as the textures differ in height.
  paint.fillRect(0, 0, paint.canvas.width, paint.canvas.height);
}

const drawFigure: Paint = paint => {
  fill(paint, '#cfe3ea');
  paint.strokeStyle = '#e2693f';
  paint.lineWidth = 6;
  strokeCircle(paint, [64, 80], 34);
  paint.fillStyle = '#3d7bd6';
  fillDisc(paint, [64, 132], 20);
};
const drawTriangle: Paint = paint => {
  fill(paint, '#f7ead8');
  paint.fillStyle = '#ec5f8a';
  fillShape(paint, [
    [64, 26],
    [100, 98],
    [28, 98],
  ]);
};
const drawBlocks: Paint = paint => {
  fill(paint, '#f4ead6');
  for (const [x, y, color] of [
    [30, 50, '#3fae9e'],
    [64, 90, '#7fbf6a'],
    [40, 140, '#3fae9e'],
    [70, 175, '#f2c14e'],
  ] as const) {
    paint.fillStyle = color;
    paint.fillRect(x, y, 30, 30);
  }
};

export function hangPosters(kit: RoomKit): void {
  // Turns the front, which is the group's positive z side, towards negative x and so into the
  // room. The last poster is turned by `PI` to face negative z.
  const east = -PI / 2;
  hangPoster(kit, { at: [11.94, 3.2, -1.2], heading: east, size: [0.75, 1.05], draw: drawFigure });
  hangPoster(kit, { at: [11.94, 3.3, 0.9], heading: east, size: [0.55, 0.55], draw: drawTriangle });
  hangPoster(kit, { at: [11.94, 3.1, 3.2], heading: east, size: [0.75, 1.05], draw: drawBlocks });
  hangPoster(kit, { at: [-3.5, 3.1, 9.94], heading: PI, size: [0.75, 1.05], draw: drawFigure });
}
