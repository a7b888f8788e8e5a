import {
  BufferGeometry,
  Color,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  RepeatWrapping,
  SphereGeometry,
  type Texture,
} from 'three';
import { createCache } from '#scene/cacheByKey.ts';
import { type Point, strokeLine } from '#scene/painting.ts';
import { paintTexture, repeatableRandom } from '#scene/paintTexture.ts';
import { createPieceBuilder, type Piece } from '#scene/pieces.ts';

type Figure<Paint extends string> = {
  readonly parts: readonly Piece<'ball', Paint>[];
  readonly colors: Readonly<Record<Paint, string>>;
  readonly roughness: number;
};

const GRAIN_SIZE = 256;
const GRAIN_LINES = 70;

/** Paints the grain as faint lines along the v axis. The texture is nearly white, so that the wood keeps its colour. */
function paintGrain(): Texture {
  const random = repeatableRandom(11);
  const grain = paintTexture(GRAIN_SIZE, GRAIN_SIZE, paint => {
    paint.fillStyle = '#f4f4f4';
    paint.fillRect(0, 0, GRAIN_SIZE, GRAIN_SIZE);
    paint.lineWidth = 1.5;
    for (let line = 0; line < GRAIN_LINES; line++) {
      const middle = random() * GRAIN_SIZE;
      const sway = 2 + random() * 5;
      paint.strokeStyle = `rgba(60, 30, 20, ${0.04 + random() * 0.1})`;
      const points: Point[] = [];
      for (let along = -8; along <= GRAIN_SIZE + 8; along += 16)
        points.push([middle + Math.sin((along / GRAIN_SIZE) * 2 * Math.PI) * sway, along]);
      strokeLine(paint, points);
    }
  });
  grain.wrapS = grain.wrapT = RepeatWrapping;
  grain.anisotropy = 8;
  return grain;
}

/** Caches all shapes and materials of a board, so that redrawing creates nothing new. */
export function createMeshCache() {
  const geometries = createCache<string, BufferGeometry>();
  const materials = createCache<string, Material>();
  const textures = createCache<string, Texture>();
  const solids = createPieceBuilder({ ball: () => new SphereGeometry(1, 20, 14) });

  return {
    geometry: geometries.get,
    texture: textures.get,
    material(color: string, opacity = 1, roughness = 0.6): Material {
      const isOpaque = opacity === 1;
      return materials.get(
        `${color}/${opacity}/${roughness}`,
        () =>
          new MeshStandardMaterial({
            color,
            roughness,
            metalness: 0.05,
            opacity,
            transparent: !isOpaque,
            depthWrite: isOpaque,
          }),
      );
    },
    /** Marks ignore the light in the room, so they look the same everywhere. */
    mark(color: string, opacity = 1): Material {
      return materials.get(
        `mark/${color}/${opacity}`,
        () =>
          new MeshBasicMaterial({ color, opacity, transparent: true, depthWrite: false, toneMapped: false }),
      );
    },
    wood(color: string, roughness: number): Material {
      return materials.get(
        `wood/${color}`,
        () =>
          new MeshStandardMaterial({
            color,
            roughness,
            metalness: 0.05,
            map: textures.get('grain', paintGrain),
          }),
      );
    },
    ownMaterial: materials.get,
    /** Merges parts that never move into one mesh for each material. */
    solids: solids.build,
    /**
     * Merges the parts of a movable piece into one mesh with vertex colours, because there are many pieces and
     * each mesh is a draw call.
     */
    figure<Paint extends string>(name: string, { parts, colors, roughness }: Figure<Paint>): Mesh {
      const material = materials.get(
        `figure/${roughness}`,
        () => new MeshStandardMaterial({ vertexColors: true, roughness, metalness: 0.05 }),
      );
      const make = () => {
        const [whole] = solids.buildColored(name, parts, paint => ({
          color: new Color(colors[paint]),
          material,
        }));
        return whole?.geometry ?? new BufferGeometry();
      };
      return new Mesh(geometries.get(`figure/${name}`, make), material);
    },
    dispose(): void {
      for (const cache of [geometries, materials, textures, solids]) cache.dispose();
    },
  };
}

export type MeshCache = ReturnType<typeof createMeshCache>;
