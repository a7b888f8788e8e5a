import { type BufferGeometry, CanvasTexture } from 'three';
import { latestOnly } from '#core/async.ts';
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

/** Things by name, for as long as each build uses them again. */
function createShelf<Thing>(discard: (thing: Thing) => void = () => undefined) {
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
 * What one build of a den hands to the next, since every edit builds the whole room: painted canvases, pictures that have
 * arrived, shapes, and how dark their corners are. What a build doesn't use is forgotten when it ends.
 */
export function createBuildMemory() {
  const paintings = createShelf<Painting>();
  const pictures = createShelf<HTMLImageElement>();
  const shapes = createShelf<BufferGeometry>(shape => shape.dispose());
  const shades = createShelf<Float32Array>();

  return {
    /** Gives a way to ask whether a later build has begun. */
    beginBuild: latestOnly(),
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
        return textureOf(known);
      }
      const texture = paint();
      const { image: canvas, source } = texture;
      const isDrawn = random.state !== before;
      paintings.set(isDrawn ? drawnKey : key, { canvas, source, stateAfter: isDrawn ? random.state : null });
      return texture;
    },
    /** The picture at an address, loading or loaded. One that failed is tried again by the next build. */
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
    /** After the last build: once more. */
    endBuild(): void {
      for (const shelf of [paintings, pictures, shapes, shades]) shelf.tidyUp();
    },
  };
}

export type BuildMemory = ReturnType<typeof createBuildMemory>;
