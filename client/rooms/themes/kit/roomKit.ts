import {
  BoxGeometry,
  BufferGeometry,
  CanvasTexture,
  CylinderGeometry,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  type MeshStandardMaterial,
  PlaneGeometry,
  PointLight,
  SphereGeometry,
  SRGBColorSpace,
  type Texture,
} from 'three';
import { createCache } from '#scene/cacheByKey.ts';
import { type Context, withStops } from '#scene/painting.ts';
import type { Triple } from '#scene/pieces.ts';
import type { ShadeMemory } from './batching/cornerShade.ts';
import { createBatches } from './batching/createBatches.ts';
import { roundedBox } from './roundedBox.ts';
import { seededLcg } from './seededLcg.ts';
import { createSurfaces } from './surfaces/createSurfaces.ts';
import type { RoomAir } from './surfaces/softSurface.ts';
import { loadSurfaceTextures } from './surfaces/surfaceTextures.ts';

type Disposable = { dispose(): void };
type Paint = (context: Context) => void;

/** Soft boxes thinner than this bulge like cushions. */
const CUSHION_DEPTH = 0.4;
const CUSHION_PUFF = 0.035;
/** Rounded edges with a smaller radius get fewer segments, because they look smooth anyway. */
const FINE_RADIUS = 0.045;
const SMALL_BALL = 0.14;
const BLOB_HEIGHT = 0.024;

/**
 * Returns the number of cells along a flat side. Several cells keep the ambient occlusion near the corners, instead of
 * spreading it across the side.
 */
const countCells = (length: number) => (length > 0.45 ? Math.max(2, Math.ceil(length / 0.8)) : 1);
/** Returns the number of segments of a round shape. Thin shapes look round with few segments. */
const countSides = (radius: number) => (radius > 0.35 ? 48 : radius > 0.12 ? 24 : radius > 0.03 ? 12 : 6);

/** Data from the last build that can be reused, for rooms that are rebuilt often. */
type KitMemory = {
  /** The caller disposes these geometries. */
  readonly geometries?: { get(key: string, make: () => BufferGeometry): BufferGeometry };
  readonly shades?: ShadeMemory;
};

/** The ambient colours of a room with warm lamps. */
const EVENING: RoomAir = { dusk: '#2c1638', air: '#ffb070' };

/**
 * Creates the toolkit for rooms built in code: shared geometries and materials, and random numbers that are the same on
 * every client. Units are metres, y points up, and a heading h faces (sin h, cos h). Colliders are added to `colliders`.
 */
export function createRoomKit(
  root: Group,
  colliders: Group,
  seed: number,
  air: RoomAir = EVENING,
  memory: KitMemory = {},
) {
  const random = seededLcg(seed);
  const owned = new Set<Disposable>();
  const ownGeometries = createCache<string, BufferGeometry>();
  const geometries = memory.geometries ?? ownGeometries;
  let isDisposed = false;

  function track<Resource extends Disposable>(resource: Resource): Resource {
    owned.add(resource);
    return resource;
  }
  /**
   * Paints a colour texture. For other kinds of textures, the caller sets `NoColorSpace`. The
   * caller also sets the wrapping.
   */
  function canvasTexture(width: number, paint: Paint, height = width): CanvasTexture {
    const canvas = document.createElement('canvas');
    canvas.width = width;
    canvas.height = height;
    const context = canvas.getContext('2d');
    if (!context) throw new Error('Room textures require a 2D canvas.');
    paint(context);
    const texture = track(new CanvasTexture(canvas));
    texture.colorSpace = SRGBColorSpace;
    return texture;
  }

  const surfaces = createSurfaces({ air, random, track, canvasTexture });
  const { material } = surfaces;
  const ball = track(new SphereGeometry(1, 24, 16));
  const smallBall = track(new SphereGeometry(1, 12, 8));
  const blob = track(new PlaneGeometry(1, 1));
  const blobMaterial = track(
    new MeshBasicMaterial({
      map: canvasTexture(64, context => {
        context.fillStyle = withStops(context.createRadialGradient(32, 32, 2, 32, 32, 32), [
          [0, 'rgba(0,0,0,.4)'],
          [1, 'rgba(0,0,0,0)'],
        ]);
        context.fillRect(0, 0, 64, 64);
      }),
      transparent: true,
      depthWrite: false,
      polygonOffset: true,
      polygonOffsetFactor: -1,
    }),
  );

  const batches = createBatches({ root, surfaces, shades: memory.shades, shadow: blobMaterial, track });

  function mesh(geometry: BufferGeometry, material: Material, position: Triple, parent: Group = root): Mesh {
    const made = new Mesh(geometry, material);
    made.position.set(...position);
    made.castShadow = made.receiveShadow = true;
    parent.add(made);
    return made;
  }

  function boxGeometry(size: Triple, radius: number, soft: boolean): BufferGeometry {
    if (radius <= 0) {
      const [width, height, depth] = size;
      return new BoxGeometry(width, height, depth, countCells(width), countCells(height), countCells(depth));
    }
    return roundedBox({
      size,
      radius: Math.min(radius, ...size.map(side => side / 2 - 0.001)),
      steps: radius > FINE_RADIUS ? 2 : 1,
      puff: soft && size[2] < CUSHION_DEPTH ? CUSHION_PUFF : 0,
    });
  }

  function disposeOwned(isMine: (resource: Disposable) => boolean): void {
    isDisposed = true;
    for (const resource of owned) {
      if (!isMine(resource)) continue;
      resource.dispose();
      owned.delete(resource);
    }
  }
  function disposeShapes(): void {
    disposeOwned(resource => resource instanceof BufferGeometry);
    ownGeometries.dispose();
  }
  function disposeMaterials(): void {
    disposeOwned(resource => !(resource instanceof BufferGeometry));
    surfaces.dispose();
  }

  return {
    random,
    /** Disposes a resource when the room is disposed. */
    track,
    canvasTexture,
    material,
    surface: surfaces.surface,
    growWood: surfaces.growWood,
    shareColors: surfaces.shareColors,
    mesh,
    /** A `soft` box looks like cloth. A thin soft box with rounded edges becomes a cushion. */
    box(
      size: Triple,
      position: Triple,
      color: string,
      radius = 0,
      parent: Group = root,
      soft = false,
      glow = false,
    ): Mesh {
      const geometry = geometries.get([size.join(), radius, soft].join('/'), () =>
        boxGeometry(size, radius, soft),
      );
      return mesh(geometry, material(color, soft, glow), position, parent);
    },
    ellipsoid(
      center: Triple,
      radii: Triple,
      color: string,
      parent: Group = root,
      soft = false,
      glow = false,
    ): Mesh {
      const made = mesh(
        Math.max(...radii) > SMALL_BALL ? ball : smallBall,
        material(color, soft, glow),
        center,
        parent,
      );
      made.scale.set(...radii);
      return made;
    },
    cylinder(
      topRadius: number,
      bottomRadius: number,
      height: number,
      center: Triple,
      color: string,
      parent: Group = root,
      glow = false,
    ): Mesh {
      const geometry = geometries.get(
        ['cylinder', topRadius, bottomRadius, height].join('/'),
        () =>
          new CylinderGeometry(
            topRadius,
            bottomRadius,
            height,
            countSides(Math.max(topRadius, bottomRadius)),
          ),
      );
      return mesh(geometry, material(color, false, glow), center, parent);
    },
    /** Adds a point light that ends after `reach` metres and casts no shadows. */
    light(at: Triple, color: string, strength: number, reach: number, decay?: number): void {
      const light = new PointLight(color, strength, reach, decay);
      light.position.set(...at);
      root.add(light);
    },
    /** Adds an invisible box that people can't walk through. */
    collider(size: Triple, center: Triple, rotation = 0): void {
      const box = mesh(track(new BoxGeometry(...size)), material('#000000'), center, colliders);
      box.rotation.y = rotation;
    },
    /** Adds a soft shadow on the floor below a piece of furniture. */
    contactShadow(x: number, z: number, width: number, depth: number, rotation = 0): Mesh {
      const shadow = mesh(blob, blobMaterial, [x, BLOB_HEIGHT, z]);
      shadow.castShadow = false;
      shadow.rotation.set(-Math.PI / 2, 0, rotation);
      shadow.scale.set(width, depth, 1);
      return shadow;
    },
    group(x: number, z: number, rotation: number, y = 0): Group {
      const group = new Group();
      group.position.set(x, y, z);
      group.rotation.y = rotation;
      root.add(group);
      return group;
    },
    keepTogether: batches.keepTogether,
    batch: batches.batch,
    /** Sets the textures of a floor after all of them have loaded. */
    async loadFloor(
      floor: MeshStandardMaterial,
      name: string,
      repeat: readonly [u: number, v: number],
      folder = 'environment',
    ): Promise<void> {
      const own = (texture: Texture) => (isDisposed ? texture.dispose() : track(texture));
      const maps = await loadSurfaceTextures({ path: `${folder}/${name}`, repeat, own });
      if (isDisposed) return;
      Object.assign(floor, maps);
      floor.normalScale.set(0.2, 0.2);
      floor.needsUpdate = true;
    },
    dispose(): void {
      disposeShapes();
      disposeMaterials();
    },
    /**
     * For rooms that are rebuilt often. Dispose the shapes first, and the materials only after the next room has been
     * drawn, because that room reuses their GPU resources. Creating those again would take seconds.
     */
    disposeShapes,
    disposeMaterials,
  };
}

export type RoomKit = ReturnType<typeof createRoomKit>;
