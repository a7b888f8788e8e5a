/*
 * Builds the games wall of the room and keeps its board up to date. The fixed pieces are placed
 * once; after that, `setGameActivities` stores the groups, starts looking for their pictures and
 * requests a painting from the throttle. A picture that arrives later requests another painting,
 * so the board first shows initials and then the art. The painting also decides whether the
 * sparkles are visible, and `update` animates them and the red light. After `dispose`, late
 * pictures and lookups are ignored.
 */
import { CircleGeometry, MeshBasicMaterial, RepeatWrapping } from 'three';
import { gameArtFor, resolveGameArt } from '#core/games/gameArt.ts';
import { fillDisc } from '#scene/painting.ts';
import type { GameActivityGroup } from '../../gameActivities.ts';
import type { BuiltRoom } from '../../kit/builtRoom.ts';
import { createPartBuilder } from '../../kit/parts.ts';
import type { RoomKit } from '../../kit/roomKit.ts';
import { addSheet } from '../../kit/sheets.ts';
import { setFittingFont } from './boardText.ts';
import { drawNowPlayingBoard, NOW_PLAYING_HEIGHT, NOW_PLAYING_WIDTH } from './nowPlayingBoard.ts';
import { createThrottle } from './throttle.ts';
import { fillGamingShelves, hangGamePosters, placeMediaCorner, type WallTools } from './wallPieces.ts';

const WALL_X = -11.96;
/** The z coordinate of the centre of the board and of the sign. */
const MIDDLE = -1.6;
const REPAINT_MS = 3000;

type GameZone = Required<Pick<BuiltRoom, 'setGameActivities' | 'update' | 'dispose'>>;

function hangSign({ kit, wall, at }: WallTools): void {
  kit.box([2.5, 0.72, 0.04], at(MIDDLE, 4.05, 0.02), '#241a33', 0.018, wall);
  const map = kit.canvasTexture(
    512,
    paint => {
      setFittingFont(paint, 'GAME ZONE', { most: 84, least: 40, width: 470 });
      paint.textAlign = 'center';
      paint.textBaseline = 'middle';
      paint.fillStyle = '#e6fbff';
      paint.shadowColor = '#3fd8ff';
      paint.shadowBlur = 26;
      // The second coat adds to the blurred shadow of the first, which makes the glow stronger.
      for (let coat = 0; coat < 2; coat++) paint.fillText('GAME ZONE', 256, 74);
    },
    148,
  );
  const neon = kit.track(new MeshBasicMaterial({ map, transparent: true, toneMapped: false }));
  addSheet(kit, { size: [2.36, 0.68], material: neon, at: at(MIDDLE, 4.05, 0.045), parent: wall });
}

/** Adds sparkles in front of the board, which are visible while nobody is playing. */
function hangSparkles({ kit, wall, at }: WallTools) {
  const map = kit.canvasTexture(64, paint => {
    paint.fillStyle = 'rgba(255,79,168,.35)';
    for (const [middle, radius] of [
      [16, 4],
      [48, 3],
    ] as const)
      fillDisc(paint, [middle, middle], radius);
  });
  // Without repeat wrapping, the 12 by 4 copies and the moving offset would stretch the edge
  // pixels of the texture.
  map.wrapS = map.wrapT = RepeatWrapping;
  map.repeat.set(12, 4);
  const material = kit.track(new MeshBasicMaterial({ map, transparent: true, depthWrite: false }));
  return {
    map,
    sheet: addSheet(kit, { size: [2.3, 0.95], material, at: at(MIDDLE, 2.36, 0.09), parent: wall }),
  };
}

/** Builds the wall that shows what the people in the room are playing, surrounded by posters and shelves. */
export function buildGameZone(kit: RoomKit): GameZone {
  const wall = kit.group(WALL_X, 0, Math.PI / 2);
  const tools: WallTools = {
    kit,
    wall,
    add: createPartBuilder(kit),
    // The wall is turned by a quarter, so its own x axis runs against the room's z axis. A `z` of
    // -1.6 becomes a local x of 1.6, which the turn brings back to -1.6 in the room, and the
    // distance points into the room.
    at: (z, height, distance) => [-z, height, distance],
  };
  const { at } = tools;
  hangGamePosters(tools);
  hangSign(tools);
  fillGamingShelves(tools);
  placeMediaCorner(tools);

  kit.box([2.56, 1.56, 0.08], at(MIDDLE, 2.5, 0.04), '#2a2d36', 0.035, wall);
  let repaint: () => void = () => undefined;
  let groups: readonly GameActivityGroup[] = [];
  // The JSON of the last accepted groups. Null lets the next call through even if its groups are
  // the same.
  let accepted: string | null = null;
  const images = new Map<string, HTMLImageElement | null>();
  let isDisposed = false;

  const board = kit.canvasTexture(
    NOW_PLAYING_WIDTH,
    paint => {
      // Paints nothing yet, but keeps the context so that the throttle can paint again later with
      // the current groups and images.
      repaint = () => drawNowPlayingBoard(paint, groups, images);
    },
    NOW_PLAYING_HEIGHT,
  );
  board.anisotropy = 8;
  const screen = kit.track(new MeshBasicMaterial({ map: board }));
  addSheet(kit, { size: [2.4, 1.4], material: screen, at: at(MIDDLE, 2.5, 0.085), parent: wall });
  const live = kit.track(new MeshBasicMaterial({ color: '#ff3b5c', transparent: true, toneMapped: false }));
  // The light sits beside the painted heading: 0.1 from the left edge of the 2.4 wide screen is
  // about pixel 43, and 0.124 below its top is about pixel 53.
  kit.mesh(kit.track(new CircleGeometry(0.04, 20)), live, at(-0.5, 3.076, 0.09), wall).castShadow = false;
  const sparkles = hangSparkles(tools);

  const painting = createThrottle(() => {
    if (isDisposed) return;
    repaint();
    board.needsUpdate = true;
    sparkles.sheet.visible = groups.length === 0;
  }, REPAINT_MS);

  function loadImage(address: string): void {
    // Null entries count too, so an address that is loading or has failed is not requested again.
    if (images.has(address)) return;
    images.set(address, null);
    const image = new Image();
    // Must be set before `src`. An image from another origin that is loaded without it taints the
    // canvas, which then can't be used as a texture.
    image.crossOrigin = 'anonymous';
    image.onload = () => {
      if (isDisposed) return;
      images.set(address, image);
      accepted = null;
      painting.request();
    };
    image.src = address;
  }
  async function loadArt(game: string): Promise<void> {
    await resolveGameArt(game);
    // Going on without an image would start the same lookup again through `setGameActivities`, in
    // an endless loop.
    if (isDisposed || !gameArtFor(game).image) return;
    accepted = null;
    // Uses the groups of this moment, which may have changed during the lookup. They equal the
    // accepted text, so that had to be cleared first.
    setGameActivities(groups);
  }
  function setGameActivities(next: readonly GameActivityGroup[]): void {
    const text = JSON.stringify(next);
    if (text === accepted) return;
    accepted = text;
    groups = next;
    for (const { game } of groups) {
      const { image } = gameArtFor(game);
      if (image) loadImage(image);
      else void loadArt(game);
    }
    painting.request();
  }
  // Paints the empty board at once, because the throttle has not run before.
  setGameActivities([]);

  return {
    setGameActivities,
    update(time) {
      // The opacity swings between 0.1 and 1.
      live.opacity = 0.55 + 0.45 * Math.sin(0.004 * time);
      if (sparkles.sheet.visible) sparkles.map.offset.set(0.00002 * time, 0.00001 * time);
    },
    dispose() {
      isDisposed = true;
      painting.cancel();
      board.dispose();
    },
  };
}
