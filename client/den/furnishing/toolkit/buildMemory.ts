import type { SeededRandom } from '#rooms/themes/kit/seededLcg.ts';

type Painting = {
  readonly canvas: HTMLCanvasElement;
  /** Where it left the random numbers; null if it used none. */
  readonly stateAfter: number | null;
};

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
    painting(key: string, random: SeededRandom, paint: () => HTMLCanvasElement): HTMLCanvasElement {
      const before = random.state;
      const drawnKey = `${key} ${before}`;
      const knownKey = paintings.has(key) ? key : drawnKey;
      const known = paintings.get(knownKey);
      if (known) {
        used.add(knownKey);
        random.state = known.stateAfter ?? before;
        return known.canvas;
      }
      const canvas = paint();
      const isDrawn = random.state !== before;
      const ownKey = isDrawn ? drawnKey : key;
      used.add(ownKey);
      paintings.set(ownKey, { canvas, stateAfter: isDrawn ? random.state : null });
      return canvas;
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
