import { CanvasTexture } from 'three';
import type { SeededRandom } from '#rooms/themes/kit/seededLcg.ts';

type Painting = {
  readonly canvas: HTMLCanvasElement;
  readonly source: CanvasTexture['source'];
  /** Where it left the random numbers; null if it used none. */
  readonly stateAfter: number | null;
};

/** One more texture of a painting. What they share, the graphics card gets only once. */
function textureOf({ canvas, source }: Painting): CanvasTexture {
  const texture = new CanvasTexture(canvas);
  texture.source = source;
  return texture;
}

/**
 * What one build of a den hands to the next, since every edit builds the whole room: painted canvases, and pictures that
 * have arrived. What a build doesn't use is forgotten when it ends.
 */
export function createBuildMemory() {
  const paintings = new Map<string, Painting>();
  const pictures = new Map<string, HTMLImageElement>();
  const used = new Set<string>();

  return {
    /** `key` names everything that the painting depends on, except for the random numbers. */
    painting(key: string, random: SeededRandom, paint: () => CanvasTexture): CanvasTexture {
      const before = random.state;
      const drawnKey = `${key} ${before}`;
      const knownKey = paintings.has(key) ? key : drawnKey;
      const known = paintings.get(knownKey);
      if (known) {
        used.add(knownKey);
        random.state = known.stateAfter ?? before;
        return textureOf(known);
      }
      const texture = paint();
      const isDrawn = random.state !== before;
      const ownKey = isDrawn ? drawnKey : key;
      used.add(ownKey);
      const { image: canvas, source } = texture;
      paintings.set(ownKey, { canvas, source, stateAfter: isDrawn ? random.state : null });
      return texture;
    },
    /** The picture at an address, loading or loaded. One that failed is tried again by the next build. */
    picture(address: string): HTMLImageElement {
      used.add(address);
      const known = pictures.get(address);
      if (known) return known;
      const image = new Image();
      image.crossOrigin = 'anonymous';
      image.addEventListener('error', () => pictures.delete(address));
      image.src = address;
      pictures.set(address, image);
      return image;
    },
    endBuild(): void {
      for (const kept of [paintings, pictures])
        for (const key of kept.keys()) if (!used.has(key)) kept.delete(key);
      used.clear();
    },
  };
}

export type BuildMemory = ReturnType<typeof createBuildMemory>;
