import {
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  CanvasTexture,
  Color,
  CylinderGeometry,
  Group,
  InstancedMesh,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type MeshStandardMaterialParameters,
  type Object3D,
  PlaneGeometry,
  RepeatWrapping,
  SphereGeometry,
  SRGBColorSpace,
  type Texture,
} from 'three';
import { createCache } from '#scene/cacheByKey.ts';
import type { Triple } from '#scene/pieces.ts';
import { createCornerShade, type ShadeMemory } from './batching/cornerShade.ts';
import { groupMeshes, mergeMeshes } from './batching/mergeMeshes.ts';
import { roundedBox } from './roundedBox.ts';
import { seededLcg } from './seededLcg.ts';
import { type RoomAir, softenSurface } from './surfaces/softSurface.ts';
import { loadSurfaceTextures } from './surfaces/surfaceTextures.ts';
import { grainUvs, paintGrain } from './surfaces/woodGrain.ts';

type Disposable = { dispose(): void };
type Paint = (context: CanvasRenderingContext2D) => void;

/** Cushions thinner than this bulge. */
const CUSHION_DEPTH = 0.4;
const CUSHION_PUFF = 0.035;
/** Nobody sees how smooth a smaller edge is. */
const FINE_RADIUS = 0.045;
const SMALL_BALL = 0.14;
const BLOB_HEIGHT = 0.024;

/** Flat sides have corners inside, so that shade stays where it belongs. */
const cellsOf = (length: number) => (length > 0.45 ? Math.max(2, Math.ceil(length / 0.8)) : 1);
/** Nobody sees that thin things are not quite round. */
const sidesOf = (radius: number) => (radius > 0.35 ? 48 : radius > 0.12 ? 24 : radius > 0.03 ? 12 : 6);

/** What is neither a lamp nor a shadow keeps light from its neighbours. */
const isSolid = ({ material }: Mesh) =>
  material instanceof MeshStandardMaterial && material.emissiveIntensity <= 1;

/** What a room that is built anew again and again takes over from its last build, if it hasn't changed. */
type KitMemory = {
  /** Belong to whoever keeps them. */
  readonly geometries?: { get(key: string, make: () => BufferGeometry): BufferGeometry };
  readonly shades?: ShadeMemory;
};

type Palette = Readonly<Record<'paint' | 'cloth' | 'wood', MeshStandardMaterial>>;

const WHITE = new Color();
const colorOf = ({ material }: Mesh) => (material instanceof MeshStandardMaterial ? material.color : WHITE);

/** The shades of meshes that were merged. */
function joined(parts: readonly Float32Array[]): BufferAttribute {
  const all = new Float32Array(parts.reduce((length, part) => length + part.length, 0));
  let from = 0;
  for (const part of parts) {
    all.set(part, from);
    from += part.length;
  }
  return new BufferAttribute(all, 1);
}

/** A room lit by warm lamps. */
const EVENING: RoomAir = { dusk: '#2c1638', air: '#ffb070' };

/**
 * What every room built in code is made with: shared shapes and materials, and random numbers that every client draws
 * alike. Metres, y up; a heading h faces (sin h, cos h). Collision boxes go into `colliders`.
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
  const materials = createCache<string, MeshStandardMaterial>();
  const batched = new Set<Mesh>();
  const solids: Mesh[] = [];
  const woods = new Set<unknown>();
  /** For each plain material, the one that it shares with all other colours; empty where each keeps its own. */
  const families = new Map<unknown, MeshStandardMaterial>();
  const palettes = new Set<unknown>();
  let palette: Palette | null = null;
  const units = new Map<Object3D, { readonly moves: boolean }>();
  let isDisposed = false;

  function track<Resource extends Disposable>(resource: Resource): Resource {
    owned.add(resource);
    return resource;
  }
  /** Colour space and wrapping are up to the caller. */
  function canvasTexture(width: number, paint: Paint, height = width): CanvasTexture {
    const canvas = document.createElement('canvas');
    canvas.width = width;
    canvas.height = height;
    const context = canvas.getContext('2d');
    if (!context) throw new Error('Room textures require a 2D canvas.');
    paint(context);
    return track(new CanvasTexture(canvas));
  }

  const noise = canvasTexture(128, context => {
    context.fillStyle = '#888888';
    context.fillRect(0, 0, 128, 128);
    for (let mark = 0; mark < 4500; mark++) {
      context.fillStyle = random() > 0.5 ? '#a4a4a4' : '#6e6e6e';
      context.fillRect(Math.floor(random() * 128), Math.floor(random() * 128), 1, 2);
    }
  });
  noise.wrapS = noise.wrapT = RepeatWrapping;
  noise.repeat.set(3, 3);

  const ball = track(new SphereGeometry(1, 24, 16));
  const smallBall = track(new SphereGeometry(1, 12, 8));
  const blob = track(new PlaneGeometry(1, 1));
  const blobMaterial = track(
    new MeshBasicMaterial({
      map: canvasTexture(64, context => {
        const shade = context.createRadialGradient(32, 32, 2, 32, 32, 32);
        shade.addColorStop(0, 'rgba(0,0,0,.4)');
        shade.addColorStop(1, 'rgba(0,0,0,0)');
        context.fillStyle = shade;
        context.fillRect(0, 0, 64, 64);
      }),
      transparent: true,
      depthWrite: false,
      polygonOffset: true,
      polygonOffsetFactor: -1,
    }),
  );

  let grain: Texture | null = null;
  function makeGrain(): Texture {
    const made = canvasTexture(256, paintGrain);
    made.colorSpace = SRGBColorSpace;
    made.wrapS = made.wrapT = RepeatWrapping;
    made.anisotropy = 4;
    return made;
  }

  /** The same three always give the same material: what a room changes about it, all that is made of it shows. */
  const material = (color: string, rough = false, glow = false): MeshStandardMaterial =>
    materials.get([color, rough, glow].join('/'), () => {
      const surface = rough ? { roughness: 0.98, bumpMap: noise, bumpScale: 0.018 } : { roughness: 0.78 };
      const light = glow ? { emissive: color, emissiveIntensity: 2.5 } : {};
      const made = new MeshStandardMaterial({ color, ...surface, ...light });
      if (glow) return made;
      if (palette) families.set(made, rough ? palette.cloth : palette.paint);
      return softenSurface(made, air, rough ? 1 : 0.5);
    });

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
      return new BoxGeometry(width, height, depth, cellsOf(width), cellsOf(height), cellsOf(depth));
    }
    return roundedBox({
      size,
      radius: Math.min(radius, ...size.map(side => side / 2 - 0.001)),
      steps: radius > FINE_RADIUS ? 2 : 1,
      puff: soft && size[2] < CUSHION_DEPTH ? CUSHION_PUFF : 0,
    });
  }

  /** The group whose parts are merged with this one. */
  function unitOf(mesh: Mesh): Object3D {
    let unit: Object3D = mesh;
    while (unit.parent && unit !== root && !units.has(unit)) unit = unit.parent;
    return unit;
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
  function disposeLooks(): void {
    disposeOwned(resource => !(resource instanceof BufferGeometry));
    materials.dispose();
  }

  return {
    random,
    /** Has something disposed together with the room. */
    track,
    canvasTexture,
    material,
    /** A material that only one thing has, with the look of all others. */
    surface: (parameters: MeshStandardMaterialParameters, fuzz?: number): MeshStandardMaterial =>
      track(softenSurface(new MeshStandardMaterial(parameters), air, fuzz)),
    mesh,
    /** `soft` is cloth; a thin soft box with round edges is a cushion. */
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
          new CylinderGeometry(topRadius, bottomRadius, height, sidesOf(Math.max(topRadius, bottomRadius))),
      );
      return mesh(geometry, material(color, false, glow), center, parent);
    },
    /** An invisible box that nobody walks through. */
    collider(size: Triple, center: Triple, rotation = 0): void {
      const box = mesh(track(new BoxGeometry(...size)), material('#000000'), center, colliders);
      box.rotation.y = rotation;
    },
    /** A soft dark blob on the floor, under what stands there. */
    contactShadow(x: number, z: number, width: number, depth: number, rotation = 0): Mesh {
      const shadow = mesh(blob, blobMaterial, [x, BLOB_HEIGHT, z]);
      shadow.castShadow = false;
      shadow.rotation.set(-Math.PI / 2, 0, rotation);
      shadow.scale.set(width, depth, 1);
      return shadow;
    },
    /** A frame of its own for a piece of furniture. */
    group(x: number, z: number, rotation: number, y = 0): Group {
      const group = new Group();
      group.position.set(x, y, z);
      group.rotation.y = rotation;
      root.add(group);
      return group;
    },
    /** Makes grown wood of what was only painted: its grain runs along each piece that is batched. */
    growWood(...materials: readonly MeshStandardMaterial[]): void {
      grain ??= makeGrain();
      for (const wood of materials) {
        Object.assign(wood, { map: grain, roughness: 0.6 });
        woods.add(wood);
        if (palette) families.set(wood, palette.wood);
      }
    },
    /**
     * From now on, things of the same kind become one mesh whatever their colours. For rooms that never change a colour
     * after `batch`.
     */
    shareColors(): void {
      grain ??= makeGrain();
      const shared = (extra: MeshStandardMaterialParameters, fuzz: number) =>
        track(softenSurface(new MeshStandardMaterial({ vertexColors: true, ...extra }), air, fuzz));
      palette = {
        paint: shared({ roughness: 0.78 }, 0.5),
        cloth: shared({ roughness: 0.98, bumpMap: noise, bumpScale: 0.018 }, 1),
        wood: shared({ roughness: 0.6, map: grain }, 0.5),
      };
      woods.add(palette.wood);
      for (const family of Object.values(palette)) palettes.add(family);
    },
    /** Has a group merged by itself, because it hides, moves or takes clicks later. What moves leaves no shade behind. */
    keepTogether<Unit extends Object3D>(group: Unit, moves = false): Unit {
      units.set(group, { moves });
      return group;
    },
    /**
     * Makes one mesh for each material out of all that stands still, when everything is in its place. Transparent
     * things stay as they are, and so does whatever `exclude` keeps because it moves or hides later. Corners are
     * shaded here once, which holds furniture to the floor; only a room in sunlight needs its shadows too. What comes
     * later can be batched in its turn.
     */
    batch(exclude: (mesh: Mesh) => boolean, label: string, castShadow = false): void {
      root.updateMatrixWorld(true);
      const still: Mesh[] = [];
      root.traverse(node => {
        if (!(node instanceof Mesh) || node instanceof InstancedMesh || Array.isArray(node.material)) return;
        const isStill = !node.material.transparent || node.material === blobMaterial;
        if (isStill && !batched.has(node) && !exclude(node)) still.push(node);
      });
      solids.push(...still.filter(mesh => isSolid(mesh) && !units.get(unitOf(mesh))?.moves));
      const shade = createCornerShade(solids, memory.shades);
      for (const [unit, parts] of groupMeshes(still, unitOf))
        for (const [shared, meshes] of groupMeshes(
          parts,
          ({ material }) => families.get(material) ?? material,
        )) {
          const geometry = mergeMeshes(meshes, unit.matrixWorld, {
            uvsOf: woods.has(shared) ? grainUvs : undefined,
            colorOf: palettes.has(shared) ? colorOf : undefined,
          });
          if (!geometry) throw new Error(`${label} furniture could not be batched.`);
          for (const merged of meshes) merged.removeFromParent();
          const batch = new Mesh(track(geometry), shared);
          if (isSolid(batch)) geometry.setAttribute('shade', joined(meshes.map(shade)));
          batch.castShadow = castShadow && isSolid(batch) && meshes.some(mesh => mesh.castShadow);
          batch.receiveShadow = true;
          batched.add(batch);
          unit.add(batch);
        }
    },
    /** Gives a floor its textures, as soon as all of them are there. */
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
      disposeLooks();
    },
    /**
     * For a room that is built anew again and again. What its materials have on the graphics card is used by the next
     * room's, which would take seconds to make again: the looks go when that room has been drawn.
     */
    disposeShapes,
    disposeLooks,
  };
}

export type RoomKit = ReturnType<typeof createRoomKit>;
