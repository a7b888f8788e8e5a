/*
 * Paints one frame of the page and keeps nothing between calls: the picture follows from the size,
 * the slot and the clock text. `drawTvHomeScreen` sets up a coordinate space 1024 units wide, then
 * paints from back to front: background, title bar, large card, rows of small cards. The helpers
 * draw on the same context and rely on the scale and text baseline set before they are called.
 * They leave their colours and fonts set on it, which the final `restore` undoes for the caller.
 */
import { type Box, type Context, fillRound, fillShape, withStops } from '#scene/painting.ts';

type EventCard = {
  readonly title: string;
  readonly line: string;
  readonly emoji: string;
  readonly from: string;
  readonly to: string;
};

type SmallCard = Omit<EventCard, 'line'>;

const TV_EVENT_CARDS: readonly EventCard[] = [
  {
    title: 'Cozy Night In',
    line: 'Candles, rain and your favourite people',
    emoji: '🌙',
    from: '#5b3fa8',
    to: '#d9694a',
  },
  {
    title: 'Movie Night',
    line: 'Pick a video and watch it together',
    emoji: '🍿',
    from: '#2f6f9f',
    to: '#9a4fb0',
  },
  {
    title: 'Game Room Hour',
    line: 'Grab a seat at the table',
    emoji: '🎲',
    from: '#2f8f6a',
    to: '#c9a23f',
  },
];

const TV_CONTINUE_CARDS: readonly SmallCard[] = [
  { title: 'Rainy Window', emoji: '🌧️', from: '#3b4f7a', to: '#1a2340' },
  { title: 'Lo-fi Study', emoji: '📚', from: '#7a4b6b', to: '#2b1830' },
  { title: 'Game Night', emoji: '🎮', from: '#2f6b5a', to: '#10302a' },
  { title: 'Campfire Tales', emoji: '🔥', from: '#b5632f', to: '#40200e' },
  { title: 'Movie Club', emoji: '🎬', from: '#5a3f8f', to: '#1f1540' },
  { title: 'Sunset Drive', emoji: '🌇', from: '#b84a5f', to: '#3a1426' },
];

const TV_PICKED_CARDS: readonly SmallCard[] = [
  { title: 'Chill Mix', emoji: '🎧', from: '#2e6a8f', to: '#0f2638' },
  { title: 'Bake Along', emoji: '🍪', from: '#a8742f', to: '#3a2510' },
  { title: 'Space Docs', emoji: '🪐', from: '#4a4fa0', to: '#14153a' },
  { title: 'Cozy Cabin', emoji: '🏡', from: '#7a6a2f', to: '#2a240e' },
  { title: 'Arcade Hits', emoji: '🕹️', from: '#8f2f7a', to: '#33102c' },
  { title: 'Night Walk', emoji: '🌙', from: '#2f4f8f', to: '#101c38' },
];

const ROWS = [
  { title: 'Continue together', cards: TV_CONTINUE_CARDS, y: 318 },
  { title: 'Picked for the room', cards: TV_PICKED_CARDS, y: 440 },
] as const;

const TABS = ['Home', 'Shows', 'Games', 'Music'] as const;

/** How long the same picture is shown. `slot` is the number of these periods since the epoch. */
export const TV_SLOT_MS = 5_000;
/** Each large card is shown for this many slots. */
const SLOTS_AN_EVENT = 6;

/** The page is designed for this width and scaled to the canvas. */
const PAGE_WIDTH = 1_024;

const VIOLET = '#7c6cff';

type TextStyle = {
  /** A CSS font weight and a font size in pixels, such as `800 46`. */
  readonly font: string;
  readonly color: string;
  readonly align?: CanvasTextAlign;
  readonly maxWidth?: number;
};

/**
 * Draws the screen of an idle TV: the home page of a made-up streaming service, which changes over time. The canvas can
 * have any size, and `clockText` may be empty.
 */
export function drawTvHomeScreen(
  context: Context,
  width: number,
  height: number,
  slot: number,
  clockText: string,
): void {
  const scale = width / PAGE_WIDTH;
  context.save();
  context.scale(scale, scale);
  context.textBaseline = 'middle';
  const { fade, fill, write } = brushes(context);

  // Only the width is fitted to the page, so the height is converted to page units: a 2048 by 1000
  // canvas has a scale of 2 and a page 500 units high. The content has fixed positions down to
  // 524, so there the lower row is cut off.
  context.fillStyle = fade([0, 0, 0, height / scale], '#0d1020', '#07080f');
  context.fillRect(0, 0, PAGE_WIDTH, height / scale);
  drawTitleBar(context, clockText);

  // Slots 0 to 5 give card 0, slots 6 to 11 card 1, slots 12 to 17 card 2, and slot 18 starts
  // again. A negative slot can give a negative index, which finds no card and leaves this area
  // empty.
  const event = TV_EVENT_CARDS[Math.floor(slot / SLOTS_AN_EVENT) % TV_EVENT_CARDS.length];
  if (event) {
    const card: Box = [36, 84, 952, 200];
    // A box is x, y, width and height, but `fade` takes two points, so the end is 36 + 952 = 988
    // and 84 + 200 = 284.
    fill(card, 18, fade([36, 84, 988, 284], event.from, event.to));
    // Darkens the left side, behind the text.
    fill(card, 18, fade([36, 0, 750, 0], 'rgba(8,9,18,.78)', 'rgba(8,9,18,0)'));
    write(event.title, 72, 156, { font: '800 46', color: '#ffffff' });
    write(event.line, 72, 196, { font: '500 21', color: '#e1e3f5' });
    fill([72, 224, 214, 38], 19, '#ffffff');
    write('▶  Play on room TV', 90, 244, { font: '800 17', color: '#12142a' });
    context.globalAlpha = 0.55;
    write(event.emoji, 944, 188, { font: '400 120', color: '#ffffff', align: 'right' });
    // Without this reset the rows below would be translucent too, because `restore` only runs at
    // the end.
    context.globalAlpha = 1;
  }

  // Counts through both rows as one list of 12. Slot 19 gives 7, which is row 1, index 1, because
  // 1 * 6 + 1 = 7. This needs `TV_CONTINUE_CARDS` to be the first row.
  const lit = slot % (TV_CONTINUE_CARDS.length + TV_PICKED_CARDS.length);
  ROWS.forEach(({ title, cards, y }, row) => {
    write(title, 36, y - 12, { font: '700 19', color: '#dfe2f7' });
    cards.forEach((card, index) => {
      drawSmallCard(context, card, 36 + 160 * index, y, lit === row * TV_CONTINUE_CARDS.length + index);
    });
  });
  context.restore();
}

function drawTitleBar(context: Context, clockText: string): void {
  const { fill, write } = brushes(context);
  fill([36, 26, 30, 30], 8, VIOLET);
  context.fillStyle = '#ffffff';
  fillShape(context, [
    [47, 34],
    [47, 48],
    [59, 41],
  ]);
  write('QUORVEL TV', 76, 42, { font: '800 25', color: '#f2efff' });

  let x = 330;
  for (const tab of TABS) {
    const isOpen = tab === 'Home';
    write(tab, x, 42, { font: '600 19', color: isOpen ? '#ffffff' : '#8e93ad' });
    // Measures with the font that `write` has just set, so this must come after it.
    const { width } = context.measureText(tab);
    if (isOpen) fill([x, 56, 44, 3], 2, VIOLET);
    x += width + 36;
  }
  if (clockText) write(clockText, 988, 42, { font: '600 21', color: '#c9cdea', align: 'right' });
}

function drawSmallCard(
  context: Context,
  { title, emoji, from, to }: SmallCard,
  x: number,
  y: number,
  isLit: boolean,
): void {
  const { fade, fill, write } = brushes(context);
  const grow = isLit ? 6 : 0;
  // A lit card is 160 by 96 instead of 148 by 84, around the same centre. It takes 6 of the 12
  // units between cards, so neighbours don't overlap.
  fill([x - grow, y - grow, 148 + 2 * grow, 84 + 2 * grow], 12, fade([x, y, x + 148, y + 84], from, to));
  if (isLit) {
    context.strokeStyle = '#ffffff';
    context.lineWidth = 3;
    // Outlines the path that `fill` left behind, so no other shape may be drawn in between.
    context.stroke();
  }
  write(emoji, x + 74, y + 36, { font: '400 36', color: '#ffffff', align: 'center' });
  write(title, x + 74, y + 68, {
    font: '700 15',
    color: 'rgba(255,255,255,.92)',
    align: 'center',
    maxWidth: 136,
  });
}

const brushes = (context: Context) => ({
  fade([x0, y0, x1, y1]: readonly [number, number, number, number], from: string, to: string) {
    return withStops(context.createLinearGradient(x0, y0, x1, y1), [
      [0, from],
      [1, to],
    ]);
  },
  /** Fills a rounded rectangle. Keeps the current path, so that the rectangle can also be outlined. */
  fill(box: Box, radius: number, style: string | CanvasGradient) {
    context.fillStyle = style;
    fillRound(context, box, radius);
  },
  // Sets font, colour and alignment on each call, so nothing carries over from the previous text,
  // such as the clock's right alignment. The baseline isn't set here.
  write(text: string, x: number, y: number, { font, color, align = 'left', maxWidth }: TextStyle) {
    context.font = `${font}px system-ui, sans-serif`;
    context.fillStyle = color;
    context.textAlign = align;
    context.fillText(text, x, y, maxWidth);
  },
});
