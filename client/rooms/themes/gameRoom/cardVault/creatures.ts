/*
 * Paints creature cards on a 2D canvas, with vector shapes and gradients instead of image files. A
 * creature is chosen by its index in CARD_CREATURES, which also decides its printed HP and number.
 * drawCreatureCard scales a fixed layout to the requested box and calls drawCreatureSymbol for the
 * picture. drawGradedSlab paints a case and label and then puts the same card inside.
 */
import { type Context, fillRound, withStops } from '#scene/painting.ts';
export const CARD_CREATURES = [
  { name: 'Emberfox', colors: ['#ff9a4d', '#b83a1a'], symbol: 'fire' },
  { name: 'Tidalume', colors: ['#5ec8ff', '#1d5fb8'], symbol: 'water' },
  { name: 'Verdantail', colors: ['#8be06a', '#2e8a3d'], symbol: 'grass' },
  { name: 'Voltspark', colors: ['#ffe45c', '#d99a14'], symbol: 'bolt' },
  { name: 'Mindrift', colors: ['#e49bff', '#7a3bb8'], symbol: 'orb' },
  { name: 'Umbraveil', colors: ['#8a8fb3', '#2a2d4a'], symbol: 'moon' },
  { name: 'Aurodrake', colors: ['#ffd86b', '#c0561f'], symbol: 'star' },
  { name: 'Frostmere', colors: ['#c8f1ff', '#5a8fc9'], symbol: 'flake' },
] as const;

/**
 * Derived from the list, so a creature with a new symbol doesn't compile until SYMBOLS can draw
 * it.
 */
type CreatureSymbol = (typeof CARD_CREATURES)[number]['symbol'];
type Frame = { readonly x: number; readonly y: number; readonly width: number; readonly height: number };

const { PI, sin, cos } = Math;

/** Adds a five-pointed star to the path. `inner` is the radius of its inner corners, as a share of `radius`. */
function traceStar(paint: Context, radius: number, inner: number): void {
  // Ten corners, 36 degrees apart, start at the top and alternate between the outer and inner
  // radius. The first lineTo of an empty path only sets the starting point.
  for (let corner = 0; corner < 10; corner++) {
    const angle = (corner * PI) / 5;
    const out = corner % 2 ? inner * radius : radius;
    paint.lineTo(sin(angle) * out, -cos(angle) * out);
  }
  paint.closePath();
}

/**
 * These functions only add to the current path, around the origin and with y pointing down.
 * drawCreatureSymbol begins the path before them, and fills and strokes it after.
 */
const SYMBOLS: Readonly<Record<CreatureSymbol, (paint: Context, r: number) => void>> = {
  fire(paint, r) {
    paint.moveTo(0, -r);
    paint.bezierCurveTo(1.25 * r, -0.1 * r, 0.8 * r, r, 0, r);
    paint.bezierCurveTo(-0.9 * r, r, -0.95 * r, 0.05 * r, 0, -r);
  },
  water(paint, r) {
    paint.moveTo(0, -r);
    paint.bezierCurveTo(0.2 * r, -0.5 * r, 0.7 * r, -0.1 * r, 0.7 * r, 0.3 * r);
    paint.bezierCurveTo(0.7 * r, 0.7 * r, 0.4 * r, r, 0, r);
    paint.bezierCurveTo(-0.4 * r, r, -0.7 * r, 0.7 * r, -0.7 * r, 0.3 * r);
    paint.bezierCurveTo(-0.7 * r, -0.1 * r, -0.2 * r, -0.5 * r, 0, -r);
  },
  grass(paint, r) {
    paint.moveTo(-r, r);
    paint.quadraticCurveTo(-r, -r, r, -r);
    paint.quadraticCurveTo(r, r, -r, r);
  },
  bolt(paint, r) {
    for (const [x, y] of [
      [0.2, -1],
      [-0.6, 0.1],
      [-0.05, 0.1],
      [-0.25, 1],
      [0.6, -0.15],
      [0.05, -0.15],
    ] as const)
      paint.lineTo(x * r, y * r);
    paint.closePath();
  },
  moon(paint, r) {
    paint.arc(0, 0, 0.9 * r, 0, 2 * PI);
    // Moves to where the second circle starts, 0.4 r + 0.75 r = 1.15 r, so that no line joins the
    // two circles. The orb does the same.
    paint.moveTo(1.15 * r, -0.2 * r);
    paint.arc(0.4 * r, -0.2 * r, 0.75 * r, 0, 2 * PI);
  },
  orb(paint, r) {
    paint.arc(0, 0, 0.9 * r, 0, 2 * PI);
    paint.moveTo(0.45 * r, 0);
    paint.arc(0, 0, 0.45 * r, 0, 2 * PI);
  },
  star: (paint, r) => traceStar(paint, r, 0.45),
  flake: (paint, r) => traceStar(paint, r, 0.3),
};

/** Draws a white symbol around the origin. */
function drawCreatureSymbol(paint: Context, symbol: CreatureSymbol, size: number): void {
  paint.beginPath();
  SYMBOLS[symbol](paint, size);
  paint.fillStyle = 'rgba(255,255,255,.92)';
  // The even-odd rule leaves areas covered by two circles open. That cuts the bite out of the moon
  // and the hole out of the orb; the default rule would fill both.
  paint.fill('evenodd');
  paint.strokeStyle = 'rgba(0,0,0,.3)';
  paint.lineWidth = 2;
  paint.stroke();
}

/** Draws a card that fills the box. All sizes below are for a card of 100 × 140, and are scaled to the box. */
export function drawCreatureCard(paint: Context, creature: number, box: Frame): void {
  // An index outside the list falls back to the first creature's name, colours and symbol.
  const { name, colors, symbol } = CARD_CREATURES[creature] ?? CARD_CREATURES[0];
  // The matching restore at the end undoes the move, scale, transparency and blend mode, so the
  // caller can go on drawing in its own coordinates.
  paint.save();
  paint.translate(box.x, box.y);
  paint.scale(box.width / 100, box.height / 140);
  // Leaves a gold border of 4 units. The shine at the end fills the same area.
  const inside = [4, 4, 92, 132] as const;

  paint.fillStyle = '#e9c85a';
  fillRound(paint, [0, 0, 100, 140], 6);
  paint.fillStyle = withStops(paint.createLinearGradient(0, 4, 0, 136), [
    [0, colors[0]],
    [1, colors[1]],
  ]);
  fillRound(paint, inside, 4);

  paint.fillStyle = '#fffbe8';
  paint.font = 'bold 9px sans-serif';
  paint.textAlign = 'left';
  paint.fillText(name, 8, 15);
  paint.textAlign = 'right';
  // Creature 0 has 80 HP and each later one 20 more, so index 6 gets 200.
  paint.fillText(`HP ${80 + 20 * creature}`, 92, 15);

  paint.fillStyle = withStops(paint.createRadialGradient(50, 46, 4, 50, 48, 46), [
    [0, '#ffffff'],
    [0.45, colors[0]],
    [1, colors[1]],
  ]);
  fillRound(paint, [9, 20, 82, 56], 3);
  paint.strokeStyle = '#f6e7a1';
  paint.lineWidth = 2;
  // Strokes the path that is still current after fillRound. It has to come before the symbol,
  // which begins a new path.
  paint.stroke();
  paint.save();
  // Symbols are drawn around the origin, so it moves to the middle of the picture, and back before
  // the text.
  paint.translate(50, 48);
  drawCreatureSymbol(paint, symbol, 20);
  paint.restore();

  paint.fillStyle = 'rgba(0,0,0,.35)';
  // Bars stand in for the card's text, with widths that alternate between 80 and 58.
  for (let line = 0; line < 4; line++) paint.fillRect(10, 84 + 9 * line, 80 - 22 * (line % 2), 3);
  paint.fillStyle = '#fffbe8';
  paint.font = '6px sans-serif';
  paint.textAlign = 'left';
  // Index 6 gives 13 × 6 + 4 = 82, printed as 082/102.
  paint.fillText(`★ ${String(13 * creature + 4).padStart(3, '0')}/102`, 8, 131);

  // Adds a faint rainbow to the colours below it, like foil. It comes last so that it also covers
  // the text and picture.
  paint.globalCompositeOperation = 'lighter';
  paint.globalAlpha = 0.22;
  paint.fillStyle = withStops(paint.createLinearGradient(4, 4, 96, 136), [
    [0, '#ff4d6d'],
    [0.25, '#ffd24d'],
    [0.5, '#4dff9a'],
    [0.75, '#4dc8ff'],
    [1, '#c24dff'],
  ]);
  fillRound(paint, inside, 4);
  paint.restore();
}

/** Draws a graded card in a plastic case, at a size of 128 × 192. */
export function drawGradedSlab(paint: Context, creature: number): void {
  const { name } = CARD_CREATURES[creature] ?? CARD_CREATURES[0];
  paint.fillStyle = '#d7dfe6';
  fillRound(paint, [0, 0, 128, 192], 8);
  paint.fillStyle = '#f7f7f2';
  paint.fillRect(8, 8, 112, 34);
  paint.fillStyle = '#d23b3b';
  paint.fillRect(8, 8, 10, 34);
  paint.fillStyle = '#222';
  paint.textAlign = 'left';
  paint.font = 'bold 11px sans-serif';
  paint.fillText('GEM MINT 10', 24, 22);
  paint.font = '7px sans-serif';
  paint.fillText(`${name.toUpperCase()} · 1ST ED`, 24, 34);
  paint.fillStyle = 'rgba(80,100,120,.25)';
  paint.fillRect(10, 48, 108, 138);
  // The card sits 4 units inside the window's left, top and right edges. At 100 × 132 it is about
  // 6% flatter than its normal shape.
  drawCreatureCard(paint, creature, { x: 14, y: 52, width: 100, height: 132 });
}
