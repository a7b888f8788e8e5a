/** Helpers for painting on a canvas. They use its current colours and line width. */

export type Context = CanvasRenderingContext2D;
export type Point = readonly [x: number, y: number];
export type Box = readonly [x: number, y: number, width: number, height: number];
/** The colours of a gradient, with their positions from 0 to 1. */
export type Stops = readonly (readonly [at: number, color: string])[];

export function withStops(gradient: CanvasGradient, stops: Stops): CanvasGradient {
  for (const [at, color] of stops) gradient.addColorStop(at, color);
  return gradient;
}

function trace(context: Context, points: readonly Point[]): void {
  context.beginPath();
  for (const [x, y] of points) context.lineTo(x, y);
}
export function strokeLine(context: Context, points: readonly Point[]): void {
  trace(context, points);
  context.stroke();
}
export function fillShape(context: Context, corners: readonly Point[]): void {
  trace(context, corners);
  context.fill();
}

export function fillDisc(context: Context, [x, y]: Point, radius: number): void {
  context.beginPath();
  context.arc(x, y, radius, 0, 2 * Math.PI);
  context.fill();
}
export function strokeCircle(context: Context, [x, y]: Point, radius: number): void {
  context.beginPath();
  context.arc(x, y, radius, 0, 2 * Math.PI);
  context.stroke();
}
export function fillEllipse(context: Context, [x, y]: Point, [across, up]: Point, turn = 0): void {
  context.beginPath();
  context.ellipse(x, y, across, up, turn, 0, 2 * Math.PI);
  context.fill();
}

export function fillRound(context: Context, box: Box, radius: number): void {
  context.beginPath();
  context.roundRect(...box, radius);
  context.fill();
}

/** Sets the font, and centres all text that is painted from now on. */
export function centerText(context: Context, font: string): void {
  context.font = font;
  context.textAlign = 'center';
  context.textBaseline = 'middle';
}
