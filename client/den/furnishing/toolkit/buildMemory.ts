import { type BufferGeometry, CanvasTexture, SRGBColorSpace } from 'three';
import { createLatestCheck } from '#core/async.ts';
import type { SeededRandom } from '#rooms/themes/kit/seededLcg.ts';

type Painting = {
  readonly canvas: HTMLCanvasElement;
  readonly source: CanvasTexture['source'];
  /** The random state after painting; null if the painting used no random numbers. */
  readonly stateAfter: number | null;
};

/**
 * Creates another texture of a painting. All textures of a painting share its source, which is uploaded to
 * the graphics card only once.
 */
function createTexture({ canvas, source }: Painting): CanvasTexture {
  const texture = new CanvasTexture(canvas);
  texture.source = source;
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/** Stores things by name, and deletes those that the latest build didn't use. */
function createReuseStore<Thing>(discard: (thing: Thing) => void = () => undefined) {
  const things = new Map<string, Thing>();
  const used = new Set<string>();
  return {
    get(name: string): Thing | undefined {
      used.add(name);
      return things.get(name);
    },
    set(name: string, thing: Thing): void {
      used.add(name);
      things.set(name, thing);
    },
    delete: (name: string) => things.delete(name),
    tidyUp(): void {
      for (const [name, thing] of things) {
        if (used.has(name)) continue;
        discard(thing);
        things.delete(name);
      }
      used.clear();
    },
  };
}

/**
 * Stores everything that the next build of a den can reuse, because every edit rebuilds the whole room: painted canvases,
 * loaded pictures, geometries and their ambient occlusion. Things that a build doesn't use are deleted when it ends.
 */
export function createBuildMemory() {
  const paintings = createReuseStore<Painting>();
  const pictures = createReuseStore<HTMLImageElement>();
  const shapes = createReuseStore<BufferGeometry>(shape => shape.dispose());
  const shades = createReuseStore<Float32Array>();

  return {
    /** Starts a build. Returns a function that checks whether it is still the latest one. */
    startBuild: createLatestCheck(),
    shades,
    geometries: {
      get(key: string, make: () => BufferGeometry): BufferGeometry {
        const shape = shapes.get(key) ?? make();
        shapes.set(key, shape);
        return shape;
      },
    },
    /** `key` names everything that the painting depends on, except for the random numbers. */
    painting(key: string, random: SeededRandom, paint: () => CanvasTexture): CanvasTexture {
      const before = random.state;
      const drawnKey = `${key} ${before}`;
      const known = paintings.get(key) ?? paintings.get(drawnKey);
      if (known) {
        random.state = known.stateAfter ?? before;
        return createTexture(known);
      }
      const texture = paint();
      const { image: canvas, source } = texture;
      const isDrawn = random.state !== before;
      paintings.set(isDrawn ? drawnKey : key, { canvas, source, stateAfter: isDrawn ? random.state : null });
      return texture;
    },
    /** Returns the picture at a URL, which may still be loading. If loading fails, the next build tries again. */
    picture(address: string): HTMLImageElement {
      const known = pictures.get(address);
      if (known) return known;
      const image = new Image();
      image.crossOrigin = 'anonymous';
      image.addEventListener('error', () => pictures.delete(address));
      image.src = address;
      pictures.set(address, image);
      return image;
    },
    /** Deletes everything that the latest build didn't use. A second call without a new build deletes the rest. */
    endBuild(): void {
      for (const store of [paintings, pictures, shapes, shades]) store.tidyUp();
    },
  };
}

export type BuildMemory = ReturnType<typeof createBuildMemory>;
