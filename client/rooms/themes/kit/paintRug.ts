/*
 * Paints a rug onto a canvas in layers: base colour, pattern or plain edge, then fibres on top.
 * `paintRug` clears the canvas and picks the rectangular or round painter, which looks up the
 * variant in its own pattern table. Patterns work in fixed pixel distances from the edges or the
 * middle, so their motifs don't scale with the canvas. The fibres and fringes draw from one shared
 * `random`, so changing the number or order of its calls changes everything drawn after them.
 */
import { type Box, type Context, fillEllipse, strokeCircle, strokeLine } from '#scene/painting.ts';

type Random = () => number;
/** A diamond or an ellipse: its centre, its radii and its rotation. */
type Figure = readonly [x: number, y: number, rx: number, ry: number, turn?: number];

type Rug = {
  readonly paint: Context;
  readonly base: string;
  readonly accent: string;
  /** Returns the base colour mixed with a share of the accent colour. */
  readonly mixed: (share: number) => string;
};

/** Space for the fringes on the short sides of a rectangular rug, in pixels. */
const MARGIN = 50;
const FULL_TURN = 2 * Math.PI;
/**
 * Stripe widths in pixels, used in turn and repeated after the tenth.
 */
const STRIPES = [40, 14, 22, 14, 40, 8, 40, 14, 22, 14];

/**
 * Needs exactly the form #rrggbb: '#ff8000' gives 255, 128 and 0.
 */
const getChannels = (hex: string) => [1, 3, 5].map(at => Number.parseInt(hex.slice(at, at + 2), 16));

/**
 * Share 0 gives `from` and share 1 gives `to`; black to white at 0.25 gives rgb(64,64,64). The
 * result is no hex colour, so it can't be mixed again with this function.
 */
function mixHex(from: string, to: string, share: number): string {
  const target = getChannels(to);
  const mixed = getChannels(from).map((value, at) => value * (1 - share) + (target[at] ?? 0) * share);
  return `rgb(${mixed.map(Math.round).join()})`;
}

/**
 * Ignores the figure's `turn`: diamonds stand upright, and just ellipses rotate.
 */
function diamondPath(paint: Context, [x, y, rx, ry]: Figure): void {
  paint.beginPath();
  paint.moveTo(x, y - ry);
  paint.lineTo(x + rx, y);
  paint.lineTo(x, y + ry);
  paint.lineTo(x - rx, y);
  paint.closePath();
}
function fillDiamond(paint: Context, color: string, figure: Figure): void {
  paint.fillStyle = color;
  diamondPath(paint, figure);
  paint.fill();
}
function strokeDiamond(paint: Context, color: string, width: number, figure: Figure): void {
  paint.strokeStyle = color;
  paint.lineWidth = width;
  diamondPath(paint, figure);
  paint.stroke();
}
function paintEllipse(paint: Context, color: string, [x, y, rx, ry, turn]: Figure): void {
  paint.fillStyle = color;
  fillEllipse(paint, [x, y], [rx, ry], turn);
}
function strokeInsetFrame(
  paint: Context,
  [x, y, width, height]: Box,
  inset: number,
  line: number,
  color: string,
) {
  paint.strokeStyle = color;
  paint.lineWidth = line;
  paint.strokeRect(x + inset, y + inset, width - 2 * inset, height - 2 * inset);
}

/** Draws fibres over a rectangle: long tufts for a shag rug, or woven threads. */
function drawRugWeave(paint: Context, [x, y, width, height]: Box, random: Random, shag: boolean): void {
  // The clip cuts off tufts that reach over the edge. It adds to a clip that is already set, so on
  // a round rug the fibres also stay inside the circle.
  paint.save();
  paint.beginPath();
  paint.rect(x, y, width, height);
  paint.clip();
  if (shag) {
    paint.lineWidth = 1.4;
    // One tuft for every 14 square pixels, so the density stays the same at any size. Each tuft
    // takes five random numbers.
    for (let tuft = 0; tuft < (width * height) / 14; tuft++) {
      const left = x + width * random();
      const top = y + height * random();
      const turn = Math.PI * random();
      const length = 3 + 5 * random();
      paint.strokeStyle = random() > 0.5 ? 'rgba(255,255,255,.16)' : 'rgba(0,0,0,.2)';
      strokeLine(paint, [
        [left, top],
        [left + Math.cos(turn) * length, top + Math.sin(turn) * length],
      ]);
    }
  } else {
    paint.fillStyle = 'rgba(0,0,0,.06)';
    // Faint lines, one pixel wide and three apart, run in both directions and look like woven
    // threads.
    for (let row = y; row < y + height; row += 3) paint.fillRect(x, row, width, 1);
    paint.fillStyle = 'rgba(255,255,255,.04)';
    for (let column = x; column < x + width; column += 3) paint.fillRect(column, y, 1, height);
    for (let speck = 0; speck < (width * height) / 160; speck++) {
      paint.fillStyle = random() > 0.5 ? 'rgba(255,255,255,.07)' : 'rgba(0,0,0,.07)';
      paint.fillRect(x + width * random(), y + height * random(), 2, 2);
    }
  }
  paint.restore();
}

function drawFringes(paint: Context, right: number, height: number, accent: string, random: Random): void {
  paint.lineWidth = 3;
  // Fringes start two pixels inside the body, which is painted over them later and hides their
  // ends. With lengths from 46 to just under 52, the left ones end between x = 6 and the canvas
  // edge at 0.
  for (const [start, way] of [
    [MARGIN + 2, -1],
    [right - 2, 1],
  ] as const)
    for (let y = 4; y < height - 2; y += 6) {
      const length = 46 + 6 * random();
      paint.strokeStyle = mixHex(accent, '#ffffff', 0.25 + 0.2 * random());
      const bend = y + (random() - 0.5) * 8;
      const end = y + (random() - 0.5) * 10;
      paint.beginPath();
      paint.moveTo(start, y);
      paint.quadraticCurveTo(start + way * 0.6 * length, bend, start + way * length, end);
      paint.stroke();
    }
}

type Pattern = 'classic' | 'stripes' | 'geometric';

const RECT_PATTERNS: Readonly<Record<Pattern, (rug: Rug, body: Box) => void>> = {
  classic({ paint, base, accent, mixed }, body) {
    const [left, , width, height] = body;
    const right = left + width;
    // Half the height is the middle because the body starts at y = 0; only the left side has a
    // margin to add.
    const [x, y] = [left + width / 2, height / 2];
    strokeInsetFrame(paint, body, 27, 54, accent);
    strokeInsetFrame(paint, body, 70, 5, accent);
    strokeInsetFrame(paint, body, 84, 2, mixed(0.6));
    for (let at = 180; at < right - 120; at += 46)
      for (const edge of [108, height - 108]) fillDiamond(paint, mixed(0.55), [at, edge, 9, 12]);
    // 158 is the left margin of 50 plus 108, so both columns lie 108 pixels inside the body, like
    // the rows above.
    for (let at = 150; at < height - 140; at += 46)
      for (const edge of [158, right - 108]) fillDiamond(paint, mixed(0.55), [edge, at, 9, 12]);
    // The medallion is built from the largest diamond to the smallest, since each one covers the
    // middle of the one before.
    fillDiamond(paint, accent, [x, y, 250, 150]);
    fillDiamond(paint, base, [x, y, 220, 128]);
    strokeDiamond(paint, accent, 4, [x, y, 190, 110]);
    fillDiamond(paint, mixed(0.5), [x, y, 140, 82]);
    fillDiamond(paint, accent, [x, y, 100, 58]);
    for (let petal = 0; petal < 8; petal++) {
      const turn = (petal * Math.PI) / 4;
      paintEllipse(paint, base, [x + 30 * Math.cos(turn), y + 22 * Math.sin(turn), 16, 9, turn]);
    }
    paintEllipse(paint, accent, [x, y, 11, 11]);
    for (const cornerX of [220, right - 170])
      for (const cornerY of [170, height - 170]) fillDiamond(paint, mixed(0.3), [cornerX, cornerY, 40, 40]);
  },
  stripes({ paint, accent, mixed }, [left, , width, height]) {
    const right = left + width;
    let x = 90;
    // Each step moves on by the stripe's width plus a gap of 26: the first stripe covers 90 to
    // 130, the next starts at 156.
    for (let stripe = 0; x < right - 40; stripe++) {
      const wide = STRIPES[stripe % STRIPES.length] ?? 0;
      paint.fillStyle = stripe % 2 === 0 ? accent : mixed(0.25);
      paint.fillRect(x, 0, wide, height);
      x += wide + 26;
    }
    paint.fillStyle = accent;
    // The end bands come last, so they cover a final stripe that runs into the right one. The
    // widest stripe is 40, so none leaves the body.
    for (const end of [left, right - 28]) paint.fillRect(end, 0, 28, height);
  },
  geometric({ paint, accent, mixed }, body) {
    const [left, top, width, height] = body;
    // Motifs on the border stick out of the body, and the clip keeps them off the margins.
    paint.save();
    paint.beginPath();
    paint.rect(...body);
    paint.clip();
    for (let y = top - 50; y < height + 50; y += 100)
      for (let x = Math.floor(y / 100) % 2 === 0 ? -50 : 0; x < left + width + 50; x += 100) {
        strokeDiamond(paint, accent, 5, [x, y, 42, 42]);
        fillDiamond(paint, mixed(0.45), [x, y, 10, 10]);
      }
    paint.restore();
    strokeInsetFrame(paint, body, 12, 22, accent);
  },
};

/**
 * The radius is also the x and y of the rug's middle, because the canvas is square. `ring` strokes
 * a circle around that point.
 */
const ROUND_PATTERNS: Readonly<
  Record<
    Pattern,
    (rug: Rug, radius: number, ring: (radius: number, line: number, color: string) => void) => void
  >
> = {
  classic({ paint, accent, mixed }, radius, ring) {
    ring(radius - 24, 48, accent);
    ring(radius - 70, 6, accent);
    ring(radius - 88, 3, mixed(0.6));
    for (let at = 0; at < 28; at++) {
      const turn = (FULL_TURN * at) / 28;
      const [x, y] = [Math.cos(turn) * (radius - 118), Math.sin(turn) * (radius - 118)];
      fillDiamond(paint, mixed(0.55), [radius + x, radius + y, 9, 13]);
    }
    // Petals reach from 50 to 190 pixels from the middle. The ring and the disc painted next cover
    // their inner part.
    for (let petal = 0; petal < 12; petal++) {
      const turn = (FULL_TURN * petal) / 12;
      const [x, y] = [Math.cos(turn) * 120, Math.sin(turn) * 120];
      paintEllipse(paint, petal % 2 ? accent : mixed(0.4), [radius + x, radius + y, 70, 24, turn]);
    }
    ring(78, 10, accent);
    paintEllipse(paint, accent, [radius, radius, 36, 36]);
  },
  stripes({ accent, mixed }, radius, ring) {
    // Line width repeats after three rings and colour after two, so the whole sequence repeats
    // after six.
    for (let at = 0, reach = radius - 20; reach > 20; at++, reach -= 38)
      ring(reach, at % 3 === 0 ? 22 : 10, at % 2 === 0 ? accent : mixed(0.3));
  },
  geometric({ paint, accent }, radius, ring) {
    paint.strokeStyle = accent;
    paint.lineWidth = 5;
    for (let spoke = 0; spoke < 16; spoke++) {
      const turn = (FULL_TURN * spoke) / 16;
      strokeLine(paint, [
        [radius, radius],
        [radius + Math.cos(turn) * radius, radius + Math.sin(turn) * radius],
      ]);
    }
    // These radii are fixed. On a small rug the larger rings fall outside the circular clip and
    // don't show.
    for (const reach of [90, 170, 250, 330, 410]) ring(reach, 4, accent);
    ring(radius - 16, 26, accent);
  },
};

/**
 * Both tables have the same keys by their type, so checking one is enough. 'shag' is not among
 * them and gets the plain edge.
 */
const hasPattern = (variant: string): variant is Pattern => variant in RECT_PATTERNS;

function paintRectRug(rug: Rug, variant: string, width: number, height: number, random: Random): void {
  const { paint, base, accent } = rug;
  const body = [MARGIN, 0, width - 2 * MARGIN, height] as const;
  const shag = variant === 'shag';
  // Must come before the body, which covers the inner ends. A shag rug has no fringes, but its
  // margins stay empty all the same.
  if (!shag) drawFringes(paint, width - MARGIN, height, accent, random);
  paint.fillStyle = base;
  paint.fillRect(...body);
  if (hasPattern(variant)) RECT_PATTERNS[variant](rug, body);
  else strokeInsetFrame(paint, body, 8, 16, mixHex(base, '#000000', 0.18));
  drawRugWeave(paint, body, random, shag);
}

function paintRoundRug(rug: Rug, variant: string, size: number, random: Random): void {
  const { paint, base } = rug;
  const radius = size / 2;
  const ring = (reach: number, line: number, color: string) => {
    paint.strokeStyle = color;
    paint.lineWidth = line;
    strokeCircle(paint, [radius, radius], reach);
  };
  paint.save();
  paint.beginPath();
  // This clip gives the rug its shape: the base, the rings and the weave are all painted beyond it
  // and cut off here.
  paint.arc(radius, radius, radius - 1, 0, FULL_TURN);
  paint.clip();
  paint.fillStyle = base;
  paint.fillRect(0, 0, size, size);
  if (hasPattern(variant)) ROUND_PATTERNS[variant](rug, radius, ring);
  else ring(radius - 8, 18, mixHex(base, '#000000', 0.18));
  drawRugWeave(paint, [0, 0, size, size], random, variant === 'shag');
  paint.restore();
}

/**
 * Paints a rug with a base colour and an accent colour for the pattern, both as #rrggbb. Unknown variants are plain with a
 * dark edge. The same numbers from `random` always draw the same fibres.
 */
export function paintRug(
  paint: Context,
  shape: string,
  width: number,
  height: number,
  variant: string,
  base: string,
  accent: string,
  random: Random,
): void {
  const rug = { paint, base, accent, mixed: (share: number) => mixHex(base, accent, share) };
  paint.clearRect(0, 0, width, height);
  // Any shape other than 'rect' is painted round, and then the width alone sets the size.
  if (shape === 'rect') paintRectRug(rug, variant, width, height, random);
  else paintRoundRug(rug, variant, width, random);
}
