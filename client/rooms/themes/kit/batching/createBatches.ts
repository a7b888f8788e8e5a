import {
  BufferAttribute,
  type BufferGeometry,
  InstancedMesh,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
} from 'three';
import { groupBy } from '#rules/groupBy.ts';
import type { Surfaces } from '../surfaces/createSurfaces.ts';
import { createCornerShade, type ShadeMemory } from './cornerShade.ts';
import { mergeMeshes } from './mergeMeshes.ts';

/** True for meshes that block light: everything except lamps and painted shadows. */
const isSolid = ({ material }: Mesh) =>
  material instanceof MeshStandardMaterial && material.emissiveIntensity <= 1;

/**
 * Maximum number of meshes whose corners are shaded, because more would take minutes. The built-in rooms have up to 1,000,
 * a well-furnished den has 2,500.
 */
const MAX_SHADED = 5_000;

const unshaded = ({ geometry }: Mesh) => new Float32Array(geometry.getAttribute('position').count);

/** Joins the shading of merged meshes. */
function joined(parts: readonly Float32Array[]): BufferAttribute {
  const all = new Float32Array(parts.reduce((length, part) => length + part.length, 0));
  let from = 0;
  for (const part of parts) {
    all.set(part, from);
    from += part.length;
  }
  return new BufferAttribute(all, 1);
}

type Options = {
  readonly root: Object3D;
  readonly surfaces: Surfaces;
  readonly shades: ShadeMemory | undefined;
  /** The material of dark blobs on the floor. They are merged even though they are transparent. */
  readonly shadow: Material;
  track(geometry: BufferGeometry): BufferGeometry;
};

/** Merges many meshes into few, so that a room can be drawn quickly. */
export function createBatches({ root, surfaces, shades, shadow, track }: Options) {
  const batched = new Set<Mesh>();
  const solids: Mesh[] = [];
  const units = new Map<Object3D, { readonly moves: boolean }>();

  /** Returns the group whose parts are merged together with this mesh. */
  function getUnit(mesh: Mesh): Object3D {
    let unit: Object3D = mesh;
    while (unit.parent && unit !== root && !units.has(unit)) unit = unit.parent;
    return unit;
  }

  return {
    /**
     * Call this for a group that is hidden, moved or clicked later, so that it is merged separately. Groups that move
     * don't make corners darker.
     */
    keepTogether<Unit extends Object3D>(group: Unit, moves = false): Unit {
      units.set(group, { moves });
      return group;
    },
    /**
     * Merges everything that stands still into one mesh per material. Call this when everything is in its place. Use
     * `exclude` for meshes that move or are hidden later. Transparent meshes aren't merged either. Also shades the corners,
     * which makes furniture look attached to the floor. Pass `castShadow` for sunlit rooms, the only ones that need real
     * shadows as well. Meshes added later can be merged by another call.
     */
    batch(exclude: (mesh: Mesh) => boolean, label: string, castShadow = false): void {
      root.updateMatrixWorld(true);
      const still: Mesh[] = [];
      root.traverse(node => {
        if (!(node instanceof Mesh) || node instanceof InstancedMesh || Array.isArray(node.material)) return;
        const isStill = !node.material.transparent || node.material === shadow;
        if (isStill && !batched.has(node) && !exclude(node)) still.push(node);
      });
      solids.push(...still.filter(mesh => isSolid(mesh) && !units.get(getUnit(mesh))?.moves));
      const shade = solids.length > MAX_SHADED ? unshaded : createCornerShade(solids, shades);
      for (const [unit, parts] of groupBy(still, getUnit))
        for (const [material, meshes] of groupBy(parts, mesh => surfaces.mergedMaterial(mesh.material))) {
          const geometry = mergeMeshes(meshes, unit.matrixWorld, surfaces.getVertexOptions(material));
          if (!geometry) throw new Error(`${label} furniture could not be batched.`);
          for (const merged of meshes) merged.removeFromParent();
          const batch = new Mesh(track(geometry), material);
          if (isSolid(batch)) geometry.setAttribute('shade', joined(meshes.map(shade)));
          batch.castShadow = castShadow && isSolid(batch) && meshes.some(mesh => mesh.castShadow);
          batch.receiveShadow = true;
          batched.add(batch);
          unit.add(batch);
        }
    },
  };
}
