/*
 * Paints the pictures for the signs above people: badges, emoji, chat bubbles and the mask for
 * camera tiles. Each painter draws on a canvas through `paintTexture` and returns the texture, and
 * the caller has to dispose it. For messages, `paintSpeech` first wraps the text with
 * `breakLines`, because the number of lines decides the height of the canvas.
 */
import type { Texture } from 'three';
import { type Context, centerText, fillDisc, fillRound, fillShape, strokeCircle } from '#scene/painting.ts';
import { paintTexture } from '#scene/paintTexture.ts';

const BADGES = {
  mute: { color: '#e65a5a', draw: drawMicrophone },
  deafen: { color: '#e65a5a', draw: drawHeadphones },
  share: { color: '#58d4a0', draw: drawScreen },
} as const;
export type Badge = keyof typeof BADGES;

/**
 * Like the other two icons, this only adds to the current path. `paintBadge` starts that path and
 * strokes it.
 */
function drawMicrophone(paint: Context): void {
  paint.roundRect(26, 14, 12, 20, 6);
  paint.moveTo(20, 34);
  paint.quadraticCurveTo(21, 44, 32, 44);
  paint.quadraticCurveTo(43, 44, 44, 34);
  paint.moveTo(32, 44);
  paint.lineTo(32, 50);
}
function drawHeadphones(paint: Context): void {
  // The upper half of a circle. It ends at x = 32 − 14 = 18 and 32 + 14 = 46, where the ear pieces
  // begin.
  paint.arc(32, 28, 14, Math.PI, 0);
  for (const x of [18, 46]) {
    paint.moveTo(x, 28);
    paint.lineTo(x, 40);
  }
}
function drawScreen(paint: Context): void {
  paint.rect(17, 18, 30, 20);
  paint.moveTo(32, 38);
  paint.lineTo(32, 46);
  paint.moveTo(24, 46);
  paint.lineTo(40, 46);
}

export const paintBadge = (badge: Badge): Texture =>
  paintTexture(64, 64, paint => {
    const { color, draw } = BADGES[badge];
    paint.fillStyle = color;
    fillDisc(paint, [32, 32], 29);
    paint.lineWidth = 3;
    paint.strokeStyle = 'rgba(8, 12, 10, 0.9)';
    paint.stroke();
    // Starts a new path, or the icon's thicker stroke would also go around the disc again.
    paint.beginPath();
    draw(paint);
    paint.lineWidth = 5;
    paint.lineCap = paint.lineJoin = 'round';
    paint.strokeStyle = '#0a130e';
    paint.stroke();
  });

export const paintDecorating = (): Texture =>
  paintTexture(256, 64, paint => {
    paint.fillStyle = 'rgba(196, 122, 60, 0.95)';
    fillRound(paint, [4, 6, 248, 52], 26);
    paint.lineWidth = 3;
    paint.strokeStyle = 'rgba(255, 228, 190, 0.9)';
    paint.stroke();
    centerText(paint, '600 28px system-ui, sans-serif');
    paint.fillStyle = '#fff6e8';
    paint.fillText('🎨 Decorating…', 128, 33);
  });

export const paintEmoji = (emoji: string): Texture =>
  paintTexture(256, 256, paint => {
    paint.fillStyle = 'rgba(10, 16, 14, 0.82)';
    fillDisc(paint, [128, 128], 118);
    paint.lineWidth = 5;
    paint.strokeStyle = 'rgba(100, 230, 172, 0.5)';
    strokeCircle(paint, [128, 128], 115);
    centerText(paint, '148px system-ui, sans-serif');
    paint.fillStyle = '#ffffff';
    paint.fillText(emoji, 128, 135);
  });

/** Paints the mask that rounds the corners of a camera's video. */
export const paintTileMask = (): Texture =>
  paintTexture(128, 96, paint => {
    // An alpha map hides what is black and shows what is white, so only the corners outside the
    // rounded shape disappear.
    paint.fillStyle = '#000000';
    paint.fillRect(0, 0, 128, 96);
    paint.fillStyle = '#ffffff';
    fillRound(paint, [0, 0, 128, 96], 14);
  });

const BUBBLE_WIDTH = 512;
const LINE = 44;
const PADDING = 28;
const TAIL = 20;
const SPEECH_FONT = '500 34px system-ui, sans-serif';
const WIDEST_LINE = 440;
/**
 * Passed to `fillText` as the maximum width. A single word that is wider than this is squeezed to
 * fit into the bubble.
 */
const WIDEST_WORD = 460;

/** Wraps a text at its spaces. A word that is too long gets its own line, and no line is empty. */
export function breakLines(text: string, measureWidth: (line: string) => number, widest: number): string[] {
  const lines: string[] = [];
  // Leading and trailing spaces produce empty strings, which are dropped here. A text of nothing
  // but spaces therefore gives no lines.
  for (const word of text.split(/\s+/).filter(Boolean)) {
    const last = lines.at(-1);
    const longer = `${last} ${word}`;
    // The first check must come first: without a previous line, `longer` would begin with the word
    // "undefined".
    if (last === undefined || measureWidth(longer) > widest) lines.push(word);
    else lines[lines.length - 1] = longer;
  }
  return lines;
}

/** Paints a chat message in a bubble with a tail at the bottom. Returns the texture and its size in pixels. */
export function paintSpeech(text: string): {
  readonly map: Texture;
  readonly width: number;
  readonly height: number;
} {
  // Measures on a canvas of its own, because the final canvas can't be sized before the lines are
  // known. Without a context every width is 0, and the text stays on one line.
  const measure = document.createElement('canvas').getContext('2d');
  if (measure) measure.font = SPEECH_FONT;
  const measureWidth = (line: string) => measure?.measureText(line).width ?? 0;
  const lines = breakLines(text, measureWidth, WIDEST_LINE);
  // Two lines give 28 + 2 × 44 + 28 = 144 pixels, and 164 with the tail.
  const bottom = PADDING + lines.length * LINE + PADDING;
  const map = paintTexture(BUBBLE_WIDTH, bottom + TAIL, paint => {
    paint.fillStyle = 'rgba(10, 16, 14, 0.92)';
    fillRound(paint, [0, 0, BUBBLE_WIDTH, bottom], 20);
    fillShape(paint, [
      [BUBBLE_WIDTH / 2 - 12, bottom],
      [BUBBLE_WIDTH / 2 + 12, bottom],
      [BUBBLE_WIDTH / 2, bottom + 18],
    ]);
    paint.beginPath();
    // Inset by one pixel, so that the border of two pixels isn't cut off at the edge of the
    // canvas.
    paint.roundRect(1, 1, BUBBLE_WIDTH - 2, bottom - 2, 19);
    paint.lineWidth = 2;
    paint.strokeStyle = 'rgba(100, 230, 172, 0.35)';
    paint.stroke();
    // This is a different context from the measuring one, so it needs the same font again, or the
    // measured line widths wouldn't apply.
    paint.font = SPEECH_FONT;
    paint.textAlign = 'center';
    paint.textBaseline = 'top';
    paint.fillStyle = '#edf4ef';
    for (const [at, line] of lines.entries())
      paint.fillText(line, BUBBLE_WIDTH / 2, 26 + at * LINE, WIDEST_WORD);
  });
  return { map, width: BUBBLE_WIDTH, height: bottom + TAIL };
}
