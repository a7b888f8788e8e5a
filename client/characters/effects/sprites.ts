/*
 * Paints the white pictures that auras and trails show as particles. Each kind has a drawing
 * function for a square canvas, and the cache runs it when a texture of that kind is first
 * requested. Drawings start with white as fill and stroke colour, and helpers that change the fill
 * must leave it usable for what is drawn next.
 */
import type { Object3D, Texture } from 'three';
import { createCache } from '#scene/cacheByKey.ts';
import {
  type Context,
  centerText,
  fillDisc,
  fillEllipse,
  fillShape,
  type Point,
  strokeCircle,
  strokeLine,
  withStops,
} from '#scene/painting.ts';
import { paintTexture } from '#scene/paintTexture.ts';

export type ParticleSprite =
  | 'sparkle'
  | 'heart'
  | 'note'
  | 'firefly'
  | 'dust'
  | 'rain'
  | 'leaf'
  | 'petal'
  | 'snow'
  | 'star'
  | 'bubble'
  | 'cloud';

const SIZE = 64;
const MIDDLE = SIZE / 2;
const white = (opacity: number) => `rgba(255, 255, 255, ${opacity})`;

function glow(paint: Context, strength: number): void {
  // The glow ends 30 pixels from the middle, inside the 32 to the edge, so no square outline
  // shows. At 12 pixels it has half its strength.
  paint.fillStyle = withStops(paint.createRadialGradient(MIDDLE, MIDDLE, 0, MIDDLE, MIDDLE, 30), [
    [0, white(strength)],
    [0.4, white(strength / 2)],
    [1, white(0)],
  ]);
  paint.fillRect(0, 0, SIZE, SIZE);
  // Back to solid white, because the stars are drawn over the glow.
  paint.fillStyle = '#ffffff';
}

function star(paint: Context, points: number, outer: number, inner: number): void {
  // Corners alternate between the outer and inner radius, starting at the top. Five points give
  // ten corners, 36 degrees apart.
  const corners = Array.from({ length: 2 * points }, (_, corner): Point => {
    const radius = corner % 2 ? inner : outer;
    const angle = (Math.PI * corner) / points;
    return [MIDDLE + radius * Math.sin(angle), MIDDLE - radius * Math.cos(angle)];
  });
  fillShape(paint, corners);
}

function glyph(paint: Context, text: string, size: number): void {
  centerText(paint, `bold ${size}px system-ui, sans-serif`);
  paint.fillText(text, MIDDLE, 35);
}

const leaf = (paint: Context) => fillEllipse(paint, [MIDDLE, MIDDLE], [12, 24], 0.6);
const softDot = (paint: Context) => glow(paint, 1);

/**
 * The record type makes the compiler demand a drawing for each new kind.
 */
const DRAWINGS: Readonly<Record<ParticleSprite, (paint: Context) => void>> = {
  sparkle(paint) {
    glow(paint, 0.5);
    star(paint, 4, 28, 6);
  },
  heart: paint => glyph(paint, '♥', 52),
  note: paint => glyph(paint, '♪', 50),
  firefly: softDot,
  dust: softDot,
  rain: paint => fillEllipse(paint, [MIDDLE, 36], [7, 20]),
  leaf,
  petal: leaf,
  snow(paint) {
    paint.lineWidth = 5;
    paint.lineCap = 'round';
    // Three lines through the middle, 60 degrees apart, make six arms.
    for (const angle of [0, Math.PI / 3, (2 * Math.PI) / 3]) {
      const [x, y] = [24 * Math.cos(angle), 24 * Math.sin(angle)];
      strokeLine(paint, [
        [MIDDLE - x, MIDDLE - y],
        [MIDDLE + x, MIDDLE + y],
      ]);
    }
  },
  star(paint) {
    glow(paint, 0.35);
    star(paint, 5, 26, 11);
  },
  bubble(paint) {
    paint.lineWidth = 5;
    strokeCircle(paint, [MIDDLE, MIDDLE], 22);
    fillDisc(paint, [24, 24], 5);
  },
  cloud(paint) {
    const blobs = [
      [20, 38, 15],
      [34, 30, 18],
      [47, 38, 13],
      [32, 42, 14],
    ] as const;
    for (const [x, y, radius] of blobs) {
      paint.fillStyle = withStops(paint.createRadialGradient(x, y, 0, x, y, radius), [
        [0, white(0.95)],
        [1, white(0)],
      ]);
      // Filling the whole square is fine: beyond its radius, a gradient continues with its last
      // colour, which is transparent here.
      paint.fillRect(0, 0, SIZE, SIZE);
    }
  },
};

/** Creates textures for particles, in white so that they can be tinted. Each is painted once and shared. */
export function createParticleSprites() {
  const textures = createCache<ParticleSprite, Texture>();
  const paintSprite = (kind: ParticleSprite) =>
    paintTexture(SIZE, SIZE, paint => {
      paint.fillStyle = paint.strokeStyle = '#ffffff';
      DRAWINGS[kind](paint);
    });
  return {
    get: (kind: ParticleSprite): Texture => textures.get(kind, () => paintSprite(kind)),
    dispose: textures.dispose,
  };
}

/** Options for an aura or a trail. */
export type ParticleEffect = {
  readonly owner: Object3D;
  /** Index in `AURAS` or `TRAILS`. */
  readonly kind: number;
  /**
   * A trail uses this only if its kind has no colour of its own.
   */
  readonly color: string;
  readonly sprites: ReturnType<typeof createParticleSprites>;
};
