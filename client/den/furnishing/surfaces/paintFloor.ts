/*
 * Paints floor textures and lists the surface properties that go with each style. `paintFloor`
 * picks a painter by style, and the painter fills the square canvas in layers: first the material
 * in varying shades, then joints, specks or cracks on top. Most styles work on a grid of 8 × 8
 * cells. All variation comes from the `random` that is passed in, so adding or reordering calls to
 * it changes everything painted afterwards.
 */
import type { FloorStyle } from '#contract/places/denLayout.ts';
import { type Context, fillEllipse, type Point, strokeLine } from '#scene/painting.ts';
import { shade } from '../toolkit/colors.ts';
import { greys, type Random, scatterSpecks, strokeGrid } from './strokes.ts';

/** The size of the canvas in pixels. It covers 4.8 metres. */
const SIDE = 512;
/**
 * 64 pixels, or 0.6 metres of floor.
 */
const CELL = SIDE / 8;
const LINES = [0, 1, 2, 3, 4, 5, 6, 7] as const;

type Painter = (context: Context, color: string, random: Random) => void;

/** Calls `paint` for each of the 8 × 8 squares. */
function eachCell(paint: (x: number, y: number, isOdd: boolean) => void): void {
  // Neighbouring cells differ in `isOdd`. As 8 is even, this also holds between the last column
  // and the first one of the next repetition.
  for (const row of LINES)
    for (const column of LINES) paint(column * CELL, row * CELL, (row + column) % 2 === 1);
}

/**
 * Draws the grain, an occasional knot and the dark joint at the right end of a board. It relies on
 * the caller's clipping, because a knot near an end can reach past the board.
 */
function paintBoard(context: Context, [x, y]: Point, length: number, random: Random): void {
  for (let grain = 0; grain < 9; grain++) {
    // Lines lie 4 to 60 pixels below the top and swing by 2.2, so they stay within the board's 63
    // pixels.
    const height = y + 4 + random() * 56;
    context.strokeStyle = `rgba(40,20,8,${0.12 + random() * 0.1})`;
    context.lineWidth = 1;
    context.beginPath();
    for (let at = x; at <= x + length; at += 18)
      context.lineTo(at, height + 2.2 * Math.sin(at / (30 + 7 * grain) + grain));
    context.stroke();
  }
  if (random() < 0.3) {
    context.fillStyle = 'rgba(50,25,10,.35)';
    fillEllipse(context, [x + random() * length, y + CELL / 2], [6, 3]);
  }
  context.fillStyle = 'rgba(20,10,5,.55)';
  context.fillRect(x + length - 2, y, 2, CELL - 1);
}

const PAINTERS: Readonly<Record<FloorStyle, Painter>> = {
  planks(context, color, random) {
    for (const row of LINES) {
      const y = row * CELL;
      // Each row starts up to 200 pixels left of the canvas, so that the joints of neighbouring
      // rows rarely line up.
      for (let x = -200 * random(); x < SIDE; ) {
        const length = 140 + 220 * random();
        // Clipping regions only ever shrink. Without `save` and `restore`, the second board would
        // be clipped to the first one's area and vanish.
        context.save();
        context.beginPath();
        context.rect(x, y, length, CELL - 1);
        context.clip();
        context.fillStyle = shade(color, 0.82 + 0.3 * random());
        context.fillRect(x, y, length, CELL - 1);
        paintBoard(context, [x, y], length, random);
        context.restore();
        x += length;
      }
      // Covers the row's last two pixels, including the one that the boards leave free.
      context.fillStyle = 'rgba(20,10,5,.6)';
      context.fillRect(0, y + CELL - 2, SIDE, 2);
    }
  },
  parquet(context, color, random) {
    eachCell((x, y, isOdd) => {
      // Four strips per cell, lying across in odd cells and upright in even ones, give the woven
      // look.
      for (let strip = 0; strip < CELL; strip += 16) {
        context.fillStyle = shade(color, 0.8 + 0.3 * random());
        if (isOdd) context.fillRect(x, y + strip, CELL, 15);
        else context.fillRect(x + strip, y, 15, CELL);
      }
    });
    strokeGrid(context, CELL, 'rgba(20,10,5,.45)', 2);
  },
  tiles(context, color, random) {
    eachCell((x, y) => {
      context.fillStyle = shade(color, 0.9 + 0.22 * random());
      context.fillRect(x, y, CELL, CELL);
    });
    strokeGrid(context, CELL, '#d8d4cb', 4);
  },
  checker(context, color, random) {
    // Takes 0 to 9 off each channel separately, so 236 becomes 227 to 236 and the light squares
    // differ slightly in tint too.
    const nearly = (value: number) => value - Math.floor(10 * random());
    eachCell((x, y, isOdd) => {
      context.fillStyle = isOdd
        ? shade(color, 1 + 0.06 * random())
        : `rgb(${[236, 230, 216].map(nearly).join()})`;
      context.fillRect(x, y, CELL, CELL);
    });
    strokeGrid(context, CELL, 'rgba(0,0,0,.25)', 2);
  },
  marble(context, color, random) {
    eachCell((x, y) => {
      context.fillStyle = shade(color, 1.25 + 0.18 * random());
      context.fillRect(x, y, CELL, CELL);
      context.strokeStyle = 'rgba(70,70,85,.3)';
      context.lineWidth = 1.2;
      // Each vein runs from the top edge of the tile to the bottom in four segments, with a new
      // random x at each of its five points.
      for (let vein = 0; vein < 2; vein++)
        strokeLine(
          context,
          [0, 1, 2, 3, 4].map(step => [x + random() * CELL, y + 16 * step]),
        );
    });
    strokeGrid(context, CELL, 'rgba(110,110,120,.55)', 2);
  },
  stone(context, color, random) {
    for (const row of LINES) {
      const y = row * CELL;
      for (let x = 0; x < SIDE; ) {
        // The last stone is cut to the space that is left, so x ends at exactly 512 and each row
        // begins with a joint at the canvas edge.
        const width = Math.min(SIDE - x, 80 + 70 * random());
        context.fillStyle = shade(color, 0.7 + 0.35 * random());
        context.fillRect(x, y, width, CELL);
        context.fillStyle = 'rgba(25,20,15,.7)';
        context.fillRect(x, y, 4, CELL);
        x += width;
      }
      // Still uses the joint colour set for the row's last stone, so this has to follow the loop.
      context.fillRect(0, y, SIDE, 4);
    }
    scatterSpecks(context, 2500, greys(0.08), random);
  },
  carpet(context, color, random) {
    context.fillStyle = shade(color, 0.95);
    context.fillRect(0, 0, SIDE, SIDE);
    scatterSpecks(context, 9000, greys(0.07), random);
    context.fillStyle = 'rgba(0,0,0,.05)';
    for (let y = 0; y < SIDE; y += 4) context.fillRect(0, y, SIDE, 1);
  },
  concrete(context, color, random) {
    context.fillStyle = shade(color, 0.95);
    context.fillRect(0, 0, SIDE, SIDE);
    scatterSpecks(context, 4000, greys(0.06), random);
    // Divides the floor into slabs of 256 pixels, or 2.4 metres.
    strokeGrid(context, SIDE / 2, 'rgba(0,0,0,.22)', 3);
    context.strokeStyle = 'rgba(0,0,0,.12)';
    context.lineWidth = 1;
    // A crack is a random walk of five steps. Each step moves at most 15 pixels along either axis.
    for (let crack = 0; crack < 6; crack++) {
      let [x, y] = [random() * SIDE, random() * SIDE];
      const points: Point[] = [[x, y]];
      for (let step = 0; step < 5; step++) {
        x += 30 * random() - 15;
        y += 30 * random() - 15;
        points.push([x, y]);
      }
      strokeLine(context, points);
    }
  },
};

/**
 * Paints a floor texture that covers 4.8 × 4.8 metres and can be repeated without seams. Styles that only newer
 * versions know become parquet.
 */
export const paintFloor = (style: FloorStyle, ...painting: Parameters<Painter>): void =>
  (PAINTERS[style] ?? PAINTERS.parquet)(...painting);

type Surface = { readonly roughness: number; readonly bumpScale: number };

/**
 * Low roughness gives sharp reflections, as on marble, and 1 gives none, as on carpet. `bumpScale`
 * sets how strongly the relief shows.
 */
export const FLOOR_STYLE_SURFACES: Readonly<Record<FloorStyle, Surface>> = {
  planks: { roughness: 0.62, bumpScale: 0.6 },
  parquet: { roughness: 0.55, bumpScale: 0.5 },
  tiles: { roughness: 0.3, bumpScale: 0.4 },
  checker: { roughness: 0.35, bumpScale: 0.3 },
  marble: { roughness: 0.18, bumpScale: 0.15 },
  stone: { roughness: 0.85, bumpScale: 1 },
  carpet: { roughness: 1, bumpScale: 0.25 },
  concrete: { roughness: 0.9, bumpScale: 0.35 },
};
