/*
 * Paints eight posters for invented games onto a 2D canvas. Each entry of GAME_POSTERS combines
 * texts and colours with a function that draws its picture. drawGamePoster paints the background
 * first, then the picture, then the title and the genre band over it. The small paint helpers set
 * a colour on the canvas and leave it set, and several pictures rely on that.
 */
import {
  type Box,
  type Context,
  fillDisc,
  fillEllipse,
  fillRound,
  fillShape,
  type Point,
  strokeCircle,
  strokeLine,
  withStops,
} from '#scene/painting.ts';
import { boardFont, fitText, setFittingFont } from './boardText.ts';

/**
 * The draw function may change the state of the canvas freely, because drawGamePoster restores it
 * afterwards. The ink colours the title and the tag, which are written straight onto the upper
 * part of the gradient.
 */
type Poster = {
  readonly title: string;
  readonly tag: string;
  readonly genre: string;
  readonly colors: readonly [top: string, bottom: string];
  readonly ink: string;
  draw(paint: Context): void;
};

/**
 * The pictures use fixed pixel positions made for this size, so changing it doesn't scale them.
 */
export const POSTER_SIZE = { width: 256, height: 384 } as const;
const { PI } = Math;

function paintBox(paint: Context, color: string, box: Box, radius = 0): void {
  paint.fillStyle = color;
  fillRound(paint, box, radius);
}
function paintDisc(paint: Context, color: string, at: Point, radius: number): void {
  paint.fillStyle = color;
  fillDisc(paint, at, radius);
}
function paintShape(paint: Context, color: string, corners: readonly Point[]): void {
  paint.fillStyle = color;
  fillShape(paint, corners);
}
/**
 * Uses the current line width and dash pattern, which the caller has to set first.
 */
function paintRing(paint: Context, color: string, at: Point, radius: number): void {
  paint.strokeStyle = color;
  strokeCircle(paint, at, radius);
}
function paintLine(paint: Context, color: string, corners: readonly Point[]): void {
  paint.strokeStyle = color;
  strokeLine(paint, corners);
}

function drawCastle(paint: Context): void {
  paintDisc(paint, '#ffe9a8', [190, 90], 26);
  paintBox(paint, '#3a2758', [48, 170, 160, 110]);
  for (const [x, top] of [
    [40, 150],
    [108, 175],
    [176, 150],
  ] as const) {
    // Towers of different heights all end at y = 300: a top at 150 gives a height of 150, and one
    // at 175 gives 125.
    paintBox(paint, '#3a2758', [x, top, 40, 300 - top]);
    paintShape(paint, '#3a2758', [
      [x - 6, top],
      [x + 20, top - 40],
      [x + 46, top],
    ]);
  }
  paintBox(paint, '#ffd36b', [120, 160, 16, 22]);
  for (const x of [56, 188]) paintBox(paint, '#ffd36b', [x, 190, 12, 16]);
  // The shield is a path of its own, with straight sides and a curved lower edge. The two golden
  // bars are painted afterwards to lie on top of it.
  paint.fillStyle = '#4fbfb6';
  paint.beginPath();
  paint.moveTo(98, 232);
  paint.lineTo(158, 232);
  paint.lineTo(158, 270);
  paint.quadraticCurveTo(128, 300, 98, 270);
  paint.fill();
  paintBox(paint, '#e9c85a', [124, 238, 8, 46]);
  paintBox(paint, '#e9c85a', [110, 250, 36, 7]);
}

function drawAgent(paint: Context): void {
  // Applies to the ring and to the four ticks that cross it.
  paint.lineWidth = 6;
  const sight = 'rgba(255,255,255,.85)';
  paintRing(paint, sight, [128, 190], 78);
  for (const tick of [
    [
      [128, 92],
      [128, 140],
    ],
    [
      [128, 240],
      [128, 288],
    ],
    [
      [30, 190],
      [78, 190],
    ],
    [
      [178, 190],
      [226, 190],
    ],
  ] as const)
    paintLine(paint, sight, tick);
  paintDisc(paint, '#0d1b24', [128, 172], 26);
  // The shoulders have no colour of their own. They are filled with the dark colour that paintDisc
  // has just set for the head, so nothing that changes the fill may come between them.
  paint.beginPath();
  paint.moveTo(72, 290);
  paint.quadraticCurveTo(78, 206, 128, 204);
  paint.quadraticCurveTo(178, 206, 184, 290);
  paint.fill();
  paintBox(paint, '#ff5a63', [108, 166, 40, 8]);
}

function drawLanes(paint: Context): void {
  paintBox(paint, '#2f8a5a', [38, 100, 180, 180], 16);
  // The bases are in opposite corners. Two lanes go around through the other corners, and the
  // third runs straight across.
  const [blue, red]: [Point, Point] = [
    [64, 254],
    [192, 126],
  ];
  // Round joins soften the bend of the outer lanes.
  paint.lineCap = paint.lineJoin = 'round';
  paint.lineWidth = 12;
  for (const lane of [
    [blue, [64, 126], red],
    [blue, [192, 254], red],
    [blue, red],
  ] as const)
    paintLine(paint, '#f2d7a0', lane);
  paint.lineWidth = 6;
  paint.strokeStyle = '#4fa3d8';
  paint.beginPath();
  paint.moveTo(150, 100);
  paint.quadraticCurveTo(128, 190, 38, 220);
  paint.stroke();
  // The bases are painted last, so that they cover the ends of the lanes.
  paintDisc(paint, '#3d7bd6', blue, 18);
  paintDisc(paint, '#e8484f', red, 18);
}

function drawDropPod(paint: Context): void {
  // The dashes affect only the three rings. The pod and its flame are filled, not stroked.
  paint.setLineDash([10, 8]);
  paint.lineWidth = 5;
  for (const [radius, color] of [
    [96, '#ffffff'],
    [62, '#3d7bd6'],
    [30, '#e8484f'],
  ] as const)
    paintRing(paint, color, [140, 220], radius);
  paintBox(paint, '#2a2d36', [66, 80, 36, 72], 18);
  paintDisc(paint, '#7fd6ff', [84, 104], 9);
  paintShape(paint, '#ffd36b', [
    [70, 150],
    [84, 186],
    [98, 150],
  ]);
}

function drawRacer(paint: Context): void {
  paint.lineWidth = 4;
  for (let line = 0; line < 7; line++) {
    const y = 140 + 20 * line;
    // The right ends repeat at x = 90, 120 and 150, which makes the speed lines uneven. The car is
    // painted over them.
    paintLine(paint, 'rgba(255,255,255,.55)', [
      [10, y],
      [90 + 30 * (line % 3), y],
    ]);
  }
  paintShape(paint, '#ffd23f', [
    [60, 240],
    [80, 200],
    [150, 190],
    [200, 214],
    [236, 222],
    [236, 248],
    [60, 250],
  ]);
  paintShape(paint, '#7fd6ff', [
    [100, 206],
    [146, 198],
    [180, 214],
    [100, 216],
  ]);
  for (const x of [96, 200]) {
    paintDisc(paint, '#1b1b24', [x, 252], 20);
    paintDisc(paint, '#bfc3cc', [x, 252], 8);
  }
}

function drawDungeon(paint: Context): void {
  // Every second row starts 18 further to the right, so the joints of the bricks don't line up.
  // The last row starts at y = 298 and ends at 318, above the genre band.
  for (let y = 90, row = 0; y < 300; y += 26, row++)
    for (let x = row % 2 ? 24 : 6; x < 250; x += 40) paintBox(paint, '#3a3550', [x, y, 34, 20]);
  paint.fillStyle = '#120f1c';
  paint.beginPath();
  paint.moveTo(84, 300);
  paint.lineTo(84, 180);
  // Continues the left wall at (84, 180) and goes over the top to (172, 180), which gives the
  // doorway a round arch.
  paint.arc(128, 180, 44, PI, 0);
  paint.lineTo(172, 300);
  paint.fill();
  for (const x of [50, 206]) {
    paint.fillStyle = '#ff9a3d';
    fillEllipse(paint, [x, 168], [9, 18]);
    paintBox(paint, '#6b4a2a', [x - 4, 184, 8, 30]);
  }
  for (const [x, color] of [
    [110, '#e49bff'],
    [128, '#5ec8ff'],
    [146, '#8be06a'],
  ] as const)
    paintShape(paint, color, [
      [x, 250],
      [x + 8, 262],
      [x, 274],
      [x - 8, 262],
    ]);
}

function drawFarm(paint: Context): void {
  paintDisc(paint, '#ffd36b', [196, 110], 26);
  for (const [x, wide, high, color] of [
    [80, 150, 90, '#7fbf6a'],
    [210, 120, 70, '#5aa05a'],
  ] as const) {
    paint.fillStyle = color;
    paint.beginPath();
    // Only the upper half of the ellipse is drawn, with its flat side at y = 300. The hills
    // therefore peak at 300 - 90 = 210 and 300 - 70 = 230.
    paint.ellipse(x, 300, wide, high, 0, PI, 0);
    paint.fill();
  }
  paintBox(paint, '#d2503e', [56, 190, 64, 50]);
  paintShape(paint, '#a83a2c', [
    [48, 192],
    [88, 158],
    [128, 192],
  ]);
  paintBox(paint, '#f4efe6', [78, 210, 20, 30]);
  for (let rail = 0; rail < 4; rail++) paintBox(paint, '#8a5a36', [140, 250 + 12 * rail, 100, 5]);
}

function drawFight(paint: Context): void {
  paintShape(
    paint,
    '#fff2a8',
    Array.from({ length: 24 }, (_, corner): Point => {
      // Neighbouring corners are 15 degrees apart and alternate between a radius of 104 and one of
      // 60, so 24 corners make a star with 12 points.
      const angle = (corner / 24) * 2 * PI;
      const out = corner % 2 ? 60 : 104;
      return [128 + Math.cos(angle) * out, 200 + Math.sin(angle) * out];
    }),
  );
  paintBox(paint, '#3d7bd6', [36, 176, 56, 46], 14);
  paintBox(paint, '#7a3bb8', [164, 176, 56, 46], 14);
  paint.fillStyle = '#e8484f';
  paint.font = boardFont(52, 900);
  paint.textAlign = 'center';
  paint.fillText('VS', 128, 218);
}

/**
 * A poster is identified by its position in this list, so reordering the entries changes which one
 * an index shows.
 */
export const GAME_POSTERS: readonly Poster[] = [
  {
    title: 'REALM OF AETHER',
    tag: 'A world of a thousand guilds',
    genre: 'MMORPG',
    colors: ['#6b4aa6', '#ec7c9f'],
    ink: '#ffe9a8',
    draw: drawCastle,
  },
  {
    title: 'AGENT PROTOCOL',
    tag: '5v5 · plant · defuse',
    genre: 'TACTICAL SHOOTER',
    colors: ['#16303f', '#e8484f'],
    ink: '#ffffff',
    draw: drawAgent,
  },
  {
    title: 'LANE LEGENDS',
    tag: 'Three lanes. One throne.',
    genre: 'MOBA',
    colors: ['#1f6b4a', '#7fbf6a'],
    ink: '#fff6d8',
    draw: drawLanes,
  },
  {
    title: 'LAST CIRCLE',
    tag: '100 drop. 1 stands.',
    genre: 'BATTLE ROYALE',
    colors: ['#ff9a4d', '#5ec8ff'],
    ink: '#2a1a10',
    draw: drawDropPod,
  },
  {
    title: 'TURBO DRIFT',
    tag: 'Hold the line at 300',
    genre: 'RACING',
    colors: ['#2a1f4d', '#ff4fa8'],
    ink: '#fff2a8',
    draw: drawRacer,
  },
  {
    title: 'DUNGEON LOOP',
    tag: 'Die. Learn. Descend.',
    genre: 'ROGUELIKE',
    colors: ['#24203a', '#5a3f2a'],
    ink: '#ffcf6b',
    draw: drawDungeon,
  },
  {
    title: 'HARVEST HOLLOW',
    tag: 'Grow a little life',
    genre: 'COZY SIM',
    colors: ['#8fd3f4', '#ffe0a0'],
    ink: '#5a3420',
    draw: drawFarm,
  },
  {
    title: 'CLASH KINGS',
    tag: 'Round one. Fight!',
    genre: 'FIGHTING',
    colors: ['#e8484f', '#ffb03d'],
    ink: '#ffffff',
    draw: drawFight,
  },
];

/** Draws a poster with its top left corner at the origin. */
export function drawGamePoster(paint: Context, index: number): void {
  const poster = GAME_POSTERS[index];
  // An index outside the list paints nothing and leaves the canvas as it was.
  if (!poster) return;
  const { width, height } = POSTER_SIZE;
  paint.fillStyle = withStops(paint.createLinearGradient(0, 0, 0, height), [
    [0, poster.colors[0]],
    [1, poster.colors[1]],
  ]);
  paint.fillRect(0, 0, width, height);
  // Pictures leave dashes, line caps, fonts and alignment behind. Restoring the state keeps these
  // out of the texts below and out of the next poster.
  paint.save();
  poster.draw(paint);
  paint.restore();

  paint.textAlign = 'center';
  paint.fillStyle = poster.ink;
  // A long title shrinks from 28 pixels to no less than 15. The width of 240 leaves a margin of 8
  // on both sides.
  setFittingFont(paint, poster.title, { most: 28, least: 15, width: 240 });
  paint.fillText(poster.title, 128, 50);
  paint.globalAlpha = 0.85;
  paint.font = boardFont(14, 600);
  paint.fillText(poster.tag, 128, 72);
  // Without this, the band and the genre would be translucent too.
  paint.globalAlpha = 1;
  // The band fills the canvas from 330 to its lower edge at 384. The pictures end above it, and it
  // is painted after them.
  paintBox(paint, '#241a33', [0, 330, width, 54]);
  paintBox(paint, '#ffcf9a', [0, 330, width, 4]);
  paint.fillStyle = '#ffffff';
  paint.font = boardFont(20, 900);
  // The genre keeps its font size and is shortened with an ellipsis if it is wider than 236. The
  // font has to be set before, because fitText measures with the current one.
  paint.fillText(fitText(paint, poster.genre, 236), 128, 366);
}
