import {
  type CanvasTexture,
  Color,
  type Mesh,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  NoColorSpace,
  RepeatWrapping,
  type Texture,
} from 'three';
import { createCache } from '#scene/cacheByKey.ts';
import type { Context } from '#scene/painting.ts';
import type { SeededRandom } from '../seededLcg.ts';
import { type RoomAir, softenSurface } from './softSurface.ts';
import { grainUvs, paintGrain } from './woodGrain.ts';

type Palette = Readonly<Record<'paint' | 'cloth' | 'wood', MeshStandardMaterial>>;

const WHITE = new Color();
const getColor = ({ material }: Mesh) => (material instanceof MeshStandardMaterial ? material.color : WHITE);

type Options = {
  readonly air: RoomAir;
  readonly random: SeededRandom;
  track<Resource extends { dispose(): void }>(resource: Resource): Resource;
  canvasTexture(width: number, paint: (context: Context) => void): CanvasTexture;
};

/**
 * Creates the materials of a room: paint, cloth, wood and light in every colour. Also determines which meshes are merged.
 */
export function createSurfaces({ air, random, track, canvasTexture }: Options) {
  const materials = createCache<string, MeshStandardMaterial>();
  const woods = new Set<unknown>();
  /** The shared material that replaces each plain one when meshes are merged. Empty unless `shareColors` was called. */
  const families = new Map<unknown, MeshStandardMaterial>();
  let palette: Palette | null = null;
  let grain: Texture | null = null;

  const noise = canvasTexture(128, context => {
    context.fillStyle = '#888888';
    context.fillRect(0, 0, 128, 128);
    for (let mark = 0; mark < 4500; mark++) {
      context.fillStyle = random() > 0.5 ? '#a4a4a4' : '#6e6e6e';
      context.fillRect(Math.floor(random() * 128), Math.floor(random() * 128), 1, 2);
    }
  });
  noise.colorSpace = NoColorSpace;
  noise.wrapS = noise.wrapT = RepeatWrapping;
  noise.repeat.set(3, 3);
  const paint = { roughness: 0.78 };
  const cloth = { roughness: 0.98, bumpMap: noise, bumpScale: 0.018 };

  function makeGrain(): Texture {
    const made = canvasTexture(256, paintGrain);
    made.wrapS = made.wrapT = RepeatWrapping;
    made.anisotropy = 4;
    return made;
  }
  const surface = (parameters: MeshStandardMaterialParameters, fuzz = 0.5): MeshStandardMaterial =>
    track(softenSurface(new MeshStandardMaterial(parameters), air, fuzz));

  return {
    /** Returns the same material for the same arguments, so changing the material affects everything that uses it. */
    material: (color: string, rough = false, glow = false): MeshStandardMaterial =>
      materials.get([color, rough, glow].join('/'), () => {
        const light = glow ? { emissive: color, emissiveIntensity: 2.5 } : {};
        const made = new MeshStandardMaterial({ color, ...(rough ? cloth : paint), ...light });
        if (glow) return made;
        if (palette) families.set(made, rough ? palette.cloth : palette.paint);
        return softenSurface(made, air, rough ? 1 : 0.5);
      }),
    /** Creates a material that isn't shared, in the same style as all others. */
    surface,
    /** Turns painted materials into wood. The grain runs along each merged piece. */
    growWood(...materials: readonly MeshStandardMaterial[]): void {
      grain ??= makeGrain();
      for (const wood of materials) {
        Object.assign(wood, { map: grain, roughness: 0.6 });
        woods.add(wood);
        if (palette) families.set(wood, palette.wood);
      }
    },
    /**
     * From now on, meshes of the same kind are merged even if their colours differ. Only for rooms that never
     * change a colour after `batch`.
     */
    shareColors(): void {
      grain ??= makeGrain();
      palette = {
        paint: surface({ vertexColors: true, ...paint }, 0.5),
        cloth: surface({ vertexColors: true, ...cloth }, 1),
        wood: surface({ vertexColors: true, roughness: 0.6, map: grain }, 0.5),
      };
      woods.add(palette.wood);
    },
    /** Returns the material that replaces this one in merged meshes. */
    mergedMaterial: <Own>(material: Own): Own | MeshStandardMaterial => families.get(material) ?? material,
    /** Returns the texture coordinates and colours to store in the vertices of a merged mesh. */
    getVertexOptions: (merged: unknown) => ({
      uvsOf: woods.has(merged) ? grainUvs : undefined,
      colorOf: palette && Object.values(palette).some(shared => shared === merged) ? getColor : undefined,
    }),
    dispose: materials.dispose,
  };
}

export type Surfaces = ReturnType<typeof createSurfaces>;
