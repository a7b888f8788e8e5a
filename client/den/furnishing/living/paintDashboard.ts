/*
 * Paints a picture of a browser window with the dashboard's text onto a canvas of 768 by 384
 * pixels. paintDashboardScreen draws from back to front: the window, the heading and cards, the
 * optional button, the small lines, and the bar with the clock. The helpers set the fill colour
 * and font on the shared context and leave them set, so some steps depend on the one before.
 */
import { cutText } from '#rules/text/cutText.ts';
import { type Box, type Context, fillRound, withStops } from '#scene/painting.ts';

const [WIDTH, HEIGHT] = [768, 384];
/**
 * Card text starts 18 pixels inside a card 330 wide, so 296 leaves 16 pixels free on the right.
 */
const CARD_TEXT_WIDTH = 296;
const SMALL_TEXT_LENGTH = 60;

type Words = { readonly font: string; readonly color: string; readonly at: readonly [x: number, y: number] };

function paintBox(context: Context, box: Box, radius: number, color: string): void {
  context.fillStyle = color;
  fillRound(context, box, radius);
}
function write(context: Context, text: string, { font, color, at }: Words): void {
  context.font = `${font} sans-serif`;
  context.fillStyle = color;
  context.fillText(text, ...at);
}

/** Shortens a text to the width of a card. */
function fitted(context: Context, text: string): string {
  // Measures with the context's current font, so the caller must set the font of the final text
  // first.
  const isTooWide = (part: string) => context.measureText(part).width > CARD_TEXT_WIDTH;
  if (!isTooWide(text)) return text;
  let fitting = text;
  while (fitting && isTooWide(fitting)) fitting = cutText(fitting, fitting.length - 1);
  // The loop stops at the first length that fits, or at an empty text. Three more characters then
  // make way for the three dots.
  return `${cutText(fitting, fitting.length - 3)}...`;
}

function paintWindow(context: Context): void {
  context.fillStyle = withStops(context.createLinearGradient(0, 0, WIDTH, HEIGHT), [
    [0, '#1d3b57'],
    [1, '#3b2a5c'],
  ]);
  context.fillRect(0, 0, WIDTH, HEIGHT);
  paintBox(context, [22, 14, 724, 330], 12, '#101923');
  paintBox(context, [22, 14, 724, 34], 12, '#1f2c3a');
  // Fills the lower half of the title bar in the same colour, so that only its top corners stay
  // round.
  context.fillRect(22, 30, 724, 18);
  for (const [x, color] of [
    [44, '#ff6b60'],
    [64, '#ffc247'],
    [84, '#3ccf6e'],
  ] as const)
    paintBox(context, [x - 6, 25, 12, 12], 6, color);
  paintBox(context, [130, 20, 170, 28], 8, '#101923');
  write(context, 'Quorvel · Radar', { font: 'bold 14px', color: '#9ce3ce', at: [146, 39] });
  context.fillStyle = '#16222e';
  context.fillRect(22, 48, 724, 34);
  paintBox(context, [40, 55, 560, 21], 10, '#0c131b');
  write(context, '●', { font: '14px', color: '#6fe0b8', at: [52, 71] });
  write(context, 'quorvel.home/my-room/radar', { font: '14px', color: '#9fb4c4', at: [74, 71] });
}

/**
 * Paints the den's dashboard for a screen in the room. The first line of the text is a summary and isn't shown. The next
 * two lines become cards, and two more are written below them.
 */
export function paintDashboardScreen(
  context: Context,
  { text, canOpen }: { readonly text: string; readonly canOpen: boolean },
): void {
  // A text of one line leaves no lines here, so the screen shows no cards or small text.
  const [, ...lines] = text.split('\n');
  context.textAlign = 'left';
  context.textBaseline = 'alphabetic';
  paintWindow(context);
  write(context, 'Social radar', { font: 'bold 26px', color: '#9ce3ce', at: [44, 124] });
  lines.slice(0, 2).forEach((line, card) => {
    // The cards start at x 44 and 388, which leaves a gap of 14 pixels between them.
    const x = 44 + 344 * card;
    paintBox(context, [x, 144, 330, 78], 10, '#1b2d3b');
    paintBox(context, [x, 144, 5, 78], 2, card ? '#f0b46c' : '#6fe0b8');
    // Needed before fitted measures the line; write sets the font only after that.
    context.font = 'bold 22px sans-serif';
    write(context, fitted(context, line), { font: 'bold 22px', color: '#eaf7ff', at: [x + 18, 190] });
  });
  if (canOpen) {
    paintBox(context, [44, 244, 280, 40], 20, '#2f8f73');
    write(context, 'Open your dashboard', { font: 'bold 18px', color: '#ffffff', at: [70, 270] });
  }
  lines.slice(2, 4).forEach((line, at) => {
    // The baselines are at 312 and 336, above the bottom bar that starts at 352.
    const words = { font: '18px', color: '#9fb4c4', at: [44, 312 + 24 * at] } as const;
    write(context, cutText(line, SMALL_TEXT_LENGTH), words);
  });
  context.fillStyle = '#0a1118';
  context.fillRect(0, 352, WIDTH, 32);
  write(context, '◆ Quorvel', { font: 'bold 14px', color: '#7fd1b4', at: [14, 373] });
  const now = new Date();
  const time = [now.getHours(), now.getMinutes()].map(part => `${part}`.padStart(2, '0')).join(':');
  write(context, time, { font: 'bold 14px', color: '#9fb4c4', at: [690, 373] });
}
