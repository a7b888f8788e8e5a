/*
 * Paints the screens of four arcade games that need no player. Each painter derives the whole
 * picture from the frame number alone and covers the full screen first, so nothing is remembered
 * and no clearing is needed. Movement comes from remainders, which repeat, and sines, which swing
 * back and forth. `paintGame` picks the painter by the name of the game.
 */
import type { arcadeGames } from '#rules/den/furniture/variants.ts';
import { type Context, fillDisc, fillEllipse, fillShape, type Point, withStops } from '#scene/painting.ts';

export type ArcadeGame = keyof typeof arcadeGames;

/** The size of a game's screen in pixels. */
export const SCREEN_SIZE = [128, 96] as const;

type Painter = (context: Context, frame: number) => void;

type Rect = readonly [x: number, y: number, width: number, height: number];

function fill(context: Context, color: string, ...[x, y, width, height]: Rect): void {
  context.fillStyle = color;
  context.fillRect(x, y, width, height);
}
function write(context: Context, text: string, [x, y]: Point, color = '#ffffff'): void {
  context.font = 'bold 7px monospace';
  context.fillStyle = color;
  context.fillText(text, x, y);
}
/**
 * Keeps five digits: 42 becomes 00042, and after 99999 the score starts again at zero.
 */
const score = (points: number) => `${points % 100_000}`.padStart(5, '0');

/**
 * The blocks stay clear of the outer corridor, the only path that `onLap` uses.
 */
const MAZE_BLOCKS: readonly Rect[] = [
  [20, 24, 26, 14],
  [58, 24, 12, 26],
  [82, 24, 26, 14],
  [20, 52, 26, 24],
  [58, 62, 12, 14],
  [82, 52, 26, 24],
];
/** Number of steps for one lap around the maze. */
const LAP = 380;

/**
 * Turns a step into a point on the rectangle from [13, 17] to [121, 83], clockwise from the top
 * left. The sides take 108, 66, 108 and 98 steps; the last one is only 66 long, so movement is
 * slower there.
 */
function onLap(step: number): Point {
  // Adding `LAP` makes negative steps work, which the ghost needs at the start: -38 becomes 342.
  const at = ((step % LAP) + LAP) % LAP;
  if (at < 108) return [13 + at, 17];
  if (at < 174) return [121, 17 + (at - 108)];
  if (at < 282) return [121 - (at - 174), 83];
  return [13, 83 - ((at - 282) * 66) / 98];
}

/**
 * The settled rows from the bottom up, where 1 is a filled cell. The gap at column 4 of the top
 * row is where the falling piece ends up.
 */
const SETTLED = ['11011111', '11111011', '01111111', '11101101', '00110110'];
const BLOCK_COLORS = ['#58f08c', '#9b7fd6', '#ffcf3f', '#3fd0ff', '#ff5fa3'];
/**
 * Cells as column and row: three side by side and one below the middle.
 */
const FALLING = [
  [3, 0],
  [4, 0],
  [5, 0],
  [4, 1],
] as const;

const GAMES: Readonly<Record<ArcadeGame, Painter>> = {
  racer(context, frame) {
    context.fillStyle = withStops(context.createLinearGradient(0, 0, 0, 48), [
      [0, '#1a0533'],
      [1, '#ff4f9a'],
    ]);
    context.fillRect(0, 0, 128, 48);
    context.fillStyle = '#ffb347';
    context.beginPath();
    context.arc(64, 46, 18, Math.PI, 2 * Math.PI);
    context.fill();
    for (const y of [34, 38, 42, 46]) fill(context, '#ff4f9a', 44, y, 40, 1.5);
    fill(context, '#0a0018', 0, 48, 128, 48);
    // Six lines, 8 apart, fill the 48 pixels of ground exactly, so a line leaving at the bottom
    // reappears at the horizon without a jump.
    for (let line = 0; line < 6; line++)
      fill(context, 'rgba(255,79,154,.6)', 0, 48 + ((8 * line + 2 * frame) % 48), 128, 1);
    context.fillStyle = '#2a2140';
    fillShape(context, [
      [58, 48],
      [70, 48],
      [112, 96],
      [16, 96],
    ]);
    for (let dash = 0; dash < 4; dash++) {
      // 0 at the horizon and 1 at the bottom edge. Dashes grow from 1 × 2 to 5 × 8 on the way, and
      // shifting them left by `2 * near` keeps them centred on 64.
      const near = ((12 * dash + 3 * frame) % 48) / 48;
      fill(context, '#ffffff', 63.5 - 2 * near, 48 + 48 * near, 1 + 4 * near, 2 + 6 * near);
    }
    const x = 54 + 14 * Math.sin(0.12 * frame);
    fill(context, '#e8384f', x, 80, 20, 9);
    fill(context, '#7a1a2a', x + 3, 75, 14, 6);
    for (const light of [1, 15]) fill(context, '#ffcf3f', x + light, 86, 4, 2);
    write(context, score(7 * frame), [4, 9]);
  },
  maze(context, frame) {
    fill(context, '#05061a', 0, 0, 128, 96);
    context.strokeStyle = '#3f6bff';
    context.lineWidth = 3;
    context.strokeRect(6, 10, 116, 80);
    for (const block of MAZE_BLOCKS) fill(context, '#3f6bff', ...block);
    for (const y of [17, 45, 83]) for (let x = 13; x < 120; x += 7) fill(context, '#ffd9a0', x, y, 2, 2);
    const [runnerX, runnerY] = onLap(2 * frame);
    context.fillStyle = '#58f08c';
    fillDisc(context, [runnerX, runnerY], 4);
    // Follows the runner 40 steps behind on the same lap.
    const [ghostX, ghostY] = onLap(2 * frame - 40);
    context.fillStyle = '#ff5fa3';
    context.beginPath();
    context.arc(ghostX, ghostY, 4, Math.PI, 2 * Math.PI);
    context.fill();
    context.fillRect(ghostX - 4, ghostY, 8, 4);
    write(context, '1UP', [6, 7], '#ffcf3f');
  },
  blocks(context, frame) {
    fill(context, '#0b0b14', 0, 0, 128, 96);
    context.strokeStyle = '#8c8ca6';
    context.lineWidth = 1;
    context.strokeRect(43, 5, 42, 86);
    SETTLED.forEach((row, up) => {
      [...row].forEach((cell, across) => {
        const color = BLOCK_COLORS[(up + across) % BLOCK_COLORS.length] ?? '#ffffff';
        if (cell === '1') fill(context, color, 44 + 5 * across, 86 - 5 * up, 4, 4);
      });
    });
    // Falls one row every two frames, from 0 to 11. At 11, the lowest cell is at height 6 + 5 × 12
    // = 66, level with the top settled row at 86 - 5 × 4, and the piece starts over.
    const fallen = Math.floor(frame / 2) % 12;
    for (const [x, y] of FALLING) fill(context, '#ff5fa3', 44 + 5 * x, 6 + 5 * (fallen + y), 4, 4);
    write(context, 'NEXT', [96, 14]);
    for (let cell = 0; cell < 4; cell++) fill(context, '#3fd0ff', 96 + 5 * cell, 20, 4, 4);
    write(context, 'LINES', [4, 14]);
    write(context, `${12 + (Math.floor(frame / 40) % 80)}`, [4, 24], '#58f08c');
  },
  galaxy(context, frame) {
    fill(context, '#03040a', 0, 0, 128, 96);
    for (let star = 0; star < 34; star++) {
      // Stars fall 1, 2 or 3 pixels per frame, which suggests depth. The white ones are the
      // slowest.
      const y = (53 * star + frame * (1 + (star % 3))) % 96;
      fill(context, star % 3 ? '#5a6a8a' : '#ffffff', (37 * star) % 128, y, 1, 1);
    }
    // Shifts the feet by a pixel in every other frame, so the invaders seem to walk.
    const step = frame % 2;
    ['#ff5fa3', '#ffcf3f', '#58f08c'].forEach((color, row) => {
      for (let column = 0; column < 6; column++) {
        const [x, y] = [22 + 15 * column + 12 * Math.sin(0.1 * frame), 16 + 11 * row];
        context.fillStyle = color;
        fillEllipse(context, [x, y], [5, 3]);
        context.fillRect(x - 5 + step, y + 2, 2, 2);
        context.fillRect(x + 3 - step, y + 2, 2, 2);
        for (const eye of [-2, 1]) fill(context, '#03040a', x + eye, y - 1, 1.5, 1.5);
      }
    });
    const ship = 64 + 40 * Math.sin(0.07 * frame);
    context.fillStyle = '#3fd0ff';
    fillShape(context, [
      [ship, 80],
      [ship - 6, 89],
      [ship + 6, 89],
    ]);
    // The shot climbs from 74 to 20 in ten frames and starts again. Its position across comes from
    // the ship, so it moves sideways with it.
    fill(context, '#ffffff', ship - 0.5, 74 - ((6 * frame) % 60), 1.5, 4);
    write(context, `SCORE ${score(10 * frame)}`, [4, 8]);
  },
};

/** Paints one frame of a game that plays itself. Frames are numbered 1, 2, 3 … */
export const paintGame = (game: ArcadeGame, ...frame: Parameters<Painter>): void => GAMES[game](...frame);
