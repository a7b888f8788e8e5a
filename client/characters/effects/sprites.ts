import type { Object3D, Texture } from 'three';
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

function glow(paint: CanvasRenderingContext2D, strength: number): void {
  const gradient = paint.createRadialGradient(MIDDLE, MIDDLE, 0, MIDDLE, MIDDLE, 30);
  gradient.addColorStop(0, white(strength));
  gradient.addColorStop(0.4, white(strength / 2));
  gradient.addColorStop(1, white(0));
  paint.fillStyle = gradient;
  paint.fillRect(0, 0, SIZE, SIZE);
  paint.fillStyle = '#ffffff';
}

function star(paint: CanvasRenderingContext2D, points: number, outer: number, inner: number): void {
  paint.beginPath();
  for (let corner = 0; corner < 2 * points; corner += 1) {
    const radius = corner % 2 ? inner : outer;
    const angle = (Math.PI * corner) / points;
    paint.lineTo(MIDDLE + radius * Math.sin(angle), MIDDLE - radius * Math.cos(angle));
  }
  paint.fill();
}

function glyph(paint: CanvasRenderingContext2D, text: string, size: number): void {
  paint.font = `bold ${size}px system-ui, sans-serif`;
  paint.textAlign = 'center';
  paint.textBaseline = 'middle';
  paint.fillText(text, MIDDLE, 35);
}

type Ellipse = {
  readonly y?: number;
  readonly width: number;
  readonly height: number;
  readonly turn?: number;
};

function ellipse(paint: CanvasRenderingContext2D, { y = MIDDLE, width, height, turn = 0 }: Ellipse): void {
  paint.beginPath();
  paint.ellipse(MIDDLE, y, width, height, turn, 0, 2 * Math.PI);
  paint.fill();
}

const leaf = (paint: CanvasRenderingContext2D) => ellipse(paint, { width: 12, height: 24, turn: 0.6 });
const softDot = (paint: CanvasRenderingContext2D) => glow(paint, 1);

const DRAWINGS: Readonly<Record<ParticleSprite, (paint: CanvasRenderingContext2D) => void>> = {
  sparkle(paint) {
    glow(paint, 0.5);
    star(paint, 4, 28, 6);
  },
  heart: paint => glyph(paint, '♥', 52),
  note: paint => glyph(paint, '♪', 50),
  firefly: softDot,
  dust: softDot,
  rain: paint => ellipse(paint, { y: 36, width: 7, height: 20 }),
  leaf,
  petal: leaf,
  snow(paint) {
    paint.lineWidth = 5;
    paint.lineCap = 'round';
    for (const angle of [0, Math.PI / 3, (2 * Math.PI) / 3]) {
      const [x, y] = [24 * Math.cos(angle), 24 * Math.sin(angle)];
      paint.beginPath();
      paint.moveTo(MIDDLE - x, MIDDLE - y);
      paint.lineTo(MIDDLE + x, MIDDLE + y);
      paint.stroke();
    }
  },
  star(paint) {
    glow(paint, 0.35);
    star(paint, 5, 26, 11);
  },
  bubble(paint) {
    paint.lineWidth = 5;
    paint.beginPath();
    paint.arc(MIDDLE, MIDDLE, 22, 0, 2 * Math.PI);
    paint.stroke();
    paint.beginPath();
    paint.arc(24, 24, 5, 0, 2 * Math.PI);
    paint.fill();
  },
  cloud(paint) {
    const blobs = [
      [20, 38, 15],
      [34, 30, 18],
      [47, 38, 13],
      [32, 42, 14],
    ] as const;
    for (const [x, y, radius] of blobs) {
      const blob = paint.createRadialGradient(x, y, 0, x, y, radius);
      blob.addColorStop(0, white(0.95));
      blob.addColorStop(1, white(0));
      paint.fillStyle = blob;
      paint.fillRect(0, 0, SIZE, SIZE);
    }
  },
};

/** Pictures of particles, white, so that they take any colour. Each is painted once and shared. */
export function createParticleSprites() {
  const textures = new Map<ParticleSprite, Texture>();
  return {
    get(kind: ParticleSprite): Texture {
      const known = textures.get(kind);
      if (known) return known;
      const texture = paintTexture(SIZE, SIZE, paint => {
        paint.fillStyle = paint.strokeStyle = '#ffffff';
        DRAWINGS[kind](paint);
      });
      textures.set(kind, texture);
      return texture;
    },
    dispose(): void {
      for (const texture of textures.values()) texture.dispose();
      textures.clear();
    },
  };
}

/** What is to float around or behind somebody. */
export type ParticleEffect = {
  readonly owner: Object3D;
  /** Its position in the list of its names. */
  readonly kind: number;
  readonly color: string;
  readonly sprites: ReturnType<typeof createParticleSprites>;
};
