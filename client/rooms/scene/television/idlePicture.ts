/*
 * Paints the picture of an unused television on a canvas and offers it as a texture. The theme
 * selects either the home screen or a clock. `update` may be called every frame: it divides time
 * into slots and repaints only when a new slot has begun.
 */
import { CanvasTexture, SRGBColorSpace } from 'three';
import { clock } from '#core/text/format.ts';
import { type Context, withStops } from '#scene/painting.ts';
import { drawTvHomeScreen, TV_SLOT_MS } from '../../tv/screen/tvHomeScreen.ts';
import type { SceneTheme } from '../surroundings/sceneTheme.ts';

const WIDTH = 1024;
const HEIGHT = 576;

type Picture = {
  readonly everyMs: number;
  /** Error message if the browser can't paint the picture. */
  readonly refusal: string;
  /**
   * `slot` counts the periods of `everyMs` since the Unix epoch.
   */
  draw(paint: Context, slot: number): void;
};

const HOME_SCREEN: Picture = {
  everyMs: TV_SLOT_MS,
  refusal: 'The room TV requires a 2D canvas.',
  draw: (paint, slot) => drawTvHomeScreen(paint, WIDTH, HEIGHT, slot, clock.format(new Date())),
};

const CLOCK: Picture = {
  everyMs: 60_000,
  refusal: 'The lounge clock requires a 2D canvas.',
  draw(paint) {
    paint.fillStyle = withStops(paint.createRadialGradient(330, 200, 30, 500, 300, 650), [
      [0, '#1b293e'],
      [1, '#080e17'],
    ]);
    paint.fillRect(0, 0, WIDTH, HEIGHT);
    paint.textAlign = 'center';
    for (const [text, y, font, color] of [
      [clock.format(new Date()), 255, '300 112px', '#d9dfeb'],
      ['No one is sharing their screen', 342, '600 27px', '#d9dfeb'],
      ['Share a screen or play something on the room TV.', 386, '400 23px', '#98a3b5'],
    ] as const) {
      paint.font = `${font} system-ui, sans-serif`;
      paint.fillStyle = color;
      // Text wider than 930 is squeezed, which leaves at least 47 pixels free on both sides.
      paint.fillText(text, WIDTH / 2, y, 930);
    }
  },
};

/** The evening rooms show a clock, and the other rooms suggest something to watch. */
const PICTURES: Readonly<Record<SceneTheme, Picture>> = {
  Lounge: HOME_SCREEN,
  Den: HOME_SCREEN,
  Plain: HOME_SCREEN,
  NightLounge: CLOCK,
  GameRoom: CLOCK,
  Campfire: CLOCK,
  Cinema: CLOCK,
};

/** The picture on a television while it isn't playing anything. */
export function createIdlePicture(theme: SceneTheme) {
  const { everyMs, refusal, draw } = PICTURES[theme];
  const canvas = document.createElement('canvas');
  canvas.width = WIDTH;
  canvas.height = HEIGHT;
  const paint = canvas.getContext('2d');
  // Fails before any texture exists, so there is nothing to clean up.
  if (!paint) throw new Error(refusal);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = 4;
  // Null differs from every slot, so the first update always paints.
  let drawn: number | null = null;
  return {
    texture,
    update(): void {
      // With 60,000 ms, the times 60,000 to 119,999 are all slot 1. Slots therefore begin with a
      // full minute, just when the clock's text changes.
      const slot = Math.floor(Date.now() / everyMs);
      if (slot === drawn) return;
      drawn = slot;
      draw(paint, slot);
      // Without this, three.js would keep showing the canvas as it was last uploaded.
      texture.needsUpdate = true;
    },
    dispose: () => texture.dispose(),
  };
}
