/*
 * Hangs four film posters and one menu on the side walls. A painter draws each picture on a canvas
 * of fixed width, whose height follows from the poster's proportions, so the painters read the
 * height from the canvas.
 */
import { CINEMA_HALL } from '#rules/rooms/cinema.ts';
import { type Context, fillDisc, fillRound, fillShape, withStops } from '#scene/painting.ts';
import type { RoomKit } from '../kit/roomKit.ts';
import { addSheet } from '../kit/sheets.ts';
import { GOLD } from './hall.ts';

type Film = {
  readonly wall: 'west' | 'east';
  readonly z: number;
  readonly top: string;
  readonly bottom: string;
  readonly disc: string;
  readonly mountain: string;
};
type Paint = (paint: Context) => void;

const { PI } = Math;
const WIDTH = 256;

const FILMS: readonly Film[] = [
  { wall: 'west', z: 4.6, top: '#3c2a7a', bottom: '#1b1340', disc: '#f0a060', mountain: '#c44d6a' },
  { wall: 'west', z: 5.9, top: '#d26a3a', bottom: '#4a1b3a', disc: '#ffd27a', mountain: '#6a2a5a' },
  { wall: 'east', z: 4.8, top: '#0e6f78', bottom: '#062a30', disc: '#e6f4f0', mountain: '#0a3a3a' },
  { wall: 'east', z: 6.1, top: '#16523a', bottom: '#071c14', disc: '#f4f4e0', mountain: '#0a2a1a' },
];

/** Paints a sun above a mountain. */
function paintFilm(paint: Context, { top, bottom, disc, mountain }: Film): void {
  const { height } = paint.canvas;
  paint.fillStyle = withStops(paint.createLinearGradient(0, 0, 0, height), [
    [0, top],
    [1, bottom],
  ]);
  paint.fillRect(0, 0, WIDTH, height);
  paint.fillStyle = disc;
  fillDisc(paint, [128, 0.4 * height], 50);
  paint.fillStyle = mountain;
  fillShape(paint, [
    [30, 0.78 * height],
    [128, 0.5 * height],
    [226, 0.78 * height],
  ]);
  paint.fillStyle = '#f4e9d8';
  paint.fillRect(70, 0.86 * height, 116, 8);
}

/** Paints a menu with pictures of popcorn, a drink and sweets, which needs no translation. */
function paintMenu(paint: Context): void {
  // The pictures use fixed pixel positions down to y = 66, which fits the menu's canvas height of
  // 85. A canvas lower than 66 would cut them off.
  const { height } = paint.canvas;
  paint.fillStyle = '#f4ead8';
  paint.fillRect(0, 0, WIDTH, height);
  paint.fillStyle = '#c3161e';
  fillShape(paint, [
    [28, 30],
    [66, 30],
    [60, 66],
    [34, 66],
  ]);
  fillRound(paint, [92, 26, 26, 40], 5);
  fillRound(paint, [146, 36, 44, 22], 11);
  paint.fillStyle = '#fff6e2';
  fillDisc(paint, [47, 26], 12);
  paint.fillStyle = GOLD;
  paint.fillRect(204, 32, 34, 7);
  paint.fillRect(204, 50, 34, 7);
}

export function hangPosters(kit: RoomKit): void {
  function hang(
    wall: Film['wall'],
    y: number,
    z: number,
    size: readonly [number, number],
    draw: Paint,
  ): void {
    const [width, height] = size;
    const side = wall === 'west' ? -1 : 1;
    // Stands 0.04 inside the wall, turned so that positive z points into the hall: 90 degrees on
    // the west side and -90 on the east side.
    const frame = kit.group(side * (CINEMA_HALL.halfWidth - 0.04), z, (-side * PI) / 2, y);
    // Keeps the pixels almost square: 0.9 by 1.3 gives 256 by 370, and the menu's 2.6 by 0.86
    // gives 256 by 85.
    const map = kit.canvasTexture(WIDTH, draw, Math.round((WIDTH * height) / width));
    map.anisotropy = 4;
    kit.box([width + 0.12, height + 0.12, 0.05], [0, 0, 0], GOLD, 0.02, frame);
    // The frame is 0.05 deep, so its front is at 0.025. The picture at 0.03 lies just before it
    // and is not hidden.
    addSheet(kit, {
      size,
      material: kit.surface({ map, roughness: 0.7 }, 0),
      at: [0, 0, 0.03],
      parent: frame,
    });
  }
  for (const film of FILMS) hang(film.wall, 4.3, film.z, [0.9, 1.3], paint => paintFilm(paint, film));
  hang('west', 4.7, 9.2, [2.6, 0.86], paintMenu);
}
