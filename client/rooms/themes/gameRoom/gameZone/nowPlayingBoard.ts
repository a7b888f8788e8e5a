/*
 * Paints the whole board on a canvas: a header, then either a message or one tile per game.
 * `drawNowPlayingBoard` clears the canvas, sets the text baseline that the other functions rely
 * on, and moves the tiles from `layoutBoardTiles` below the header. Each tile has art on top and a
 * caption of fixed height with the game's name and its players. Nothing is kept between paintings,
 * so a picture that has finished loading simply replaces the initials in the next one.
 */
import { gameArtFor } from '#core/games/gameArt.ts';
import { type Context, fillDisc, fillRound, withStops } from '#scene/painting.ts';
import { initials } from '#ui/people/initials.ts';
import type { GameActivityGroup } from '../../gameActivities.ts';
import { boardFont, fitText, gameInitials, getGenre, nameHue } from './boardText.ts';

export const NOW_PLAYING_WIDTH = 1024;
/**
 * Together with the width, this has nearly the proportions of the 2.4 by 1.4 sheet that shows the
 * board; other proportions would distort the text.
 */
export const NOW_PLAYING_HEIGHT = 598;

/** Images by address; null while an image is loading, or if it can't be loaded. */
type ArtImages = ReadonlyMap<string, HTMLImageElement | null>;
type Tile = { readonly x: number; readonly y: number; readonly width: number; readonly height: number };

/** Height of the area below a game's picture, which contains its name and players. */
const CAPTION = 100;
/** Width that is reserved for the number of players who don't fit on the tile. */
const REST_WIDTH = 50;

/** Returns a tile for each game. Up to three tiles are in one row, and four are two by two. */
export function layoutBoardTiles(count: number, width: number, height: number, gap: number): Tile[] {
  if (count <= 0) return [];
  // Five games give three columns and two rows, so with an area of 956 by 468 and a gap of 18 each
  // tile is 306.67 by 225. The last one has index 4 and is at x = 324.67, y = 243.
  const columns = count === 4 ? 2 : Math.min(count, 3);
  const rows = Math.ceil(count / columns);
  const tile = {
    width: (width - gap * (columns - 1)) / columns,
    height: (height - gap * (rows - 1)) / rows,
  };
  return Array.from({ length: count }, (_, at) => ({
    ...tile,
    x: (at % columns) * (tile.width + gap),
    y: Math.floor(at / columns) * (tile.height + gap),
  }));
}

type Words = {
  readonly at: readonly [x: number, y: number];
  readonly font: string;
  readonly color: string;
  readonly align?: CanvasTextAlign;
};
/**
 * Sets font, colour and alignment on each call and leaves them set, so code that measures text
 * afterwards must set its own font. The baseline is not set here: `at` is the vertical middle
 * because the board sets it once.
 */
function write(paint: Context, text: string, { at, font, color, align = 'left' }: Words): void {
  paint.font = font;
  paint.fillStyle = color;
  paint.textAlign = align;
  paint.fillText(text, ...at);
}

/** Draws the game's picture or, without one, its initials. */
function drawArt(paint: Context, game: string, { x, y, width, height }: Tile, images: ArtImages): void {
  const { color, image: address, fit } = gameArtFor(game);
  // Missing while the picture is loading or if it failed; the gradient with the initials is drawn
  // then.
  const image = address && images.get(address);
  if (image) {
    paint.fillStyle = color;
    paint.fillRect(x, y, width, height);
    // Darkens the game's colour to 40%, which shows behind transparent parts and around pictures
    // that don't cover the area.
    paint.fillStyle = 'rgba(0,0,0,.6)';
    paint.fillRect(x, y, width, height);
    const [across, along] = [width / image.width, height / image.height];
    // For a 100 by 100 image in an area of 400 by 200, the two ratios are 4 and 2. Covering uses 4
    // and cuts off 100 at the top and at the bottom; otherwise 0.7 * 2 = 1.4 gives a centred
    // picture of 140 by 140.
    const scale = fit === 'cover' ? Math.max(across, along) : 0.7 * Math.min(across, along);
    const [wide, high] = [image.width * scale, image.height * scale];
    paint.save();
    paint.beginPath();
    paint.rect(x, y, width, height);
    paint.clip();
    paint.drawImage(image, x + (width - wide) / 2, y + (height - high) / 2, wide, high);
    paint.restore();
    return;
  }
  const hue = nameHue(game);
  paint.fillStyle = withStops(paint.createLinearGradient(x, y, x + width, y + height), [
    [0, `hsl(${hue} 70% 55%)`],
    [1, `hsl(${(hue + 60) % 360} 65% 32%)`],
  ]);
  paint.fillRect(x, y, width, height);
  write(paint, gameInitials(game), {
    at: [x + width / 2, y + 0.46 * height],
    font: boardFont(Math.min(0.55 * height, 110), 900),
    color: 'rgba(255,255,255,.92)',
    align: 'center',
  });
  write(paint, getGenre(game), {
    at: [x + width / 2, y + height - 20],
    font: boardFont(18),
    color: 'rgba(255,255,255,.75)',
    align: 'center',
  });
}

/** Draws as many players as fit, then the number of remaining players. */
function drawPlayers(paint: Context, players: GameActivityGroup['players'], tile: Tile, y: number): void {
  // True for one, two or four games, whose tiles are 956 or 469 wide, and false for the 306.67 of
  // three columns.
  const isWide = tile.width > 400;
  const middle = y + 18;
  let x = tile.x + 14;
  let shown = 0;
  for (const { name, color } of players.slice(0, isWide ? 3 : 2)) {
    // Set again for each player, because the initial below changes the font and the name must be
    // measured in the font it is drawn in.
    paint.font = boardFont(22, 700);
    const text = fitText(paint, name, isWide ? 110 : 80);
    const width = 40 + paint.measureText(text).width;
    // Stops at the first player who doesn't fit and doesn't try shorter names after it, so the
    // order is kept. In a tile of 469, chips of the full 150 end at 164 and 322; a third would end
    // at 480, beyond 419.
    if (x + width > tile.x + tile.width - REST_WIDTH) break;
    paint.fillStyle = 'rgba(255,255,255,.12)';
    fillRound(paint, [x, y, width, 36], 18);
    paint.fillStyle = color ?? `hsl(${nameHue(name)} 65% 55%)`;
    fillDisc(paint, [x + 18, middle], 13);
    const initial = initials(name, 1) || '?';
    write(paint, initial, {
      at: [x + 18, middle + 1],
      font: boardFont(15, 900),
      color: '#ffffff',
      align: 'center',
    });
    write(paint, text, { at: [x + 36, middle + 1], font: boardFont(22, 700), color: '#ffe6f7' });
    x += width + 8;
    shown += 1;
  }
  if (players.length > shown)
    write(paint, `+${players.length - shown}`, {
      at: [x + 2, middle + 1],
      font: boardFont(22),
      color: '#ffcf9a',
    });
}

function drawTile(paint: Context, { game, players }: GameActivityGroup, tile: Tile, images: ArtImages): void {
  const { x, y, width, height } = tile;
  const artHeight = height - CAPTION;
  paint.save();
  paint.beginPath();
  paint.roundRect(x, y, width, height, 18);
  paint.clip();
  paint.fillStyle = '#120d1d';
  paint.fillRect(x, y, width, height);
  drawArt(paint, game, { ...tile, height: artHeight }, images);
  // Removes the rounded clip before the border is drawn, as it would cut off the outer half of the
  // line.
  paint.restore();
  paint.strokeStyle = 'rgba(255,207,154,.5)';
  paint.lineWidth = 3;
  paint.beginPath();
  paint.roundRect(x, y, width, height, 18);
  paint.stroke();
  // `fitText` runs before `write` sets the font, so the font is needed here for measuring.
  paint.font = boardFont(30);
  write(paint, fitText(paint, game, width - 28), {
    at: [x + 14, y + artHeight + 30],
    font: boardFont(30),
    color: '#ffffff',
  });
  drawPlayers(paint, players, tile, y + artHeight + 52);
}

export function drawNowPlayingBoard(
  paint: Context,
  groups: readonly GameActivityGroup[],
  images: ArtImages,
): void {
  paint.fillStyle = withStops(paint.createLinearGradient(0, 0, NOW_PLAYING_WIDTH, NOW_PLAYING_HEIGHT), [
    [0, '#1d1530'],
    [1, '#2b1a2a'],
  ]);
  // Covers the whole canvas, which also removes the previous painting.
  paint.fillRect(0, 0, NOW_PLAYING_WIDTH, NOW_PLAYING_HEIGHT);
  paint.textBaseline = 'middle';
  write(paint, 'NOW PLAYING', { at: [78, 52], font: boardFont(46, 900), color: '#ffe6f7' });
  // Adds up the group sizes, so someone who is in two groups counts twice.
  const players = groups.reduce((sum, group) => sum + group.players.length, 0);
  write(paint, players > 0 ? `${players} in this room gaming` : 'in this room', {
    at: [990, 54],
    font: boardFont(26, 700),
    color: '#ffcf9a',
    align: 'right',
  });
  paint.fillStyle = '#ff4fa8';
  paint.fillRect(34, 92, 956, 3);
  if (groups.length === 0) {
    write(paint, 'Nobody is gaming right now', {
      at: [512, 300],
      font: boardFont(44, 900),
      color: '#ffffff',
      align: 'center',
    });
    write(paint, 'Launch a game and it shows up here', {
      at: [512, 360],
      font: boardFont(28, 600),
      color: '#ffcf9a',
      align: 'center',
    });
    return;
  }
  const tiles = layoutBoardTiles(groups.length, 956, 468, 18);
  for (const [at, group] of groups.entries()) {
    const tile = tiles[at];
    // The offsets put the 956 by 468 area below the header line, with 34 free on both sides and 18
    // at the bottom.
    if (tile) drawTile(paint, group, { ...tile, x: tile.x + 34, y: tile.y + 112 }, images);
  }
}
