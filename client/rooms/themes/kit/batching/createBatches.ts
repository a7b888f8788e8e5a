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

/** True for meshes that occlude light: everything except lamps and painted shadows. */
const isSolid = ({ material }: Mesh) =>
  material instanceof MeshStandardMaterial && material.emissiveIntensity <= 1;

/**
 * Maximum number of meshes for which ambient occlusion is calculated, because it would take minutes for more. The built-in
 * rooms have up to 1,000 meshes, and a well-furnished den has 2,500.
 */
const MAX_SHADED = 5_000;

const unshaded = ({ geometry }: Mesh) => new Float32Array(geometry.getAttribute('position').count);

/** Concatenates the ambient occlusion of merged meshes. */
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
  /** The material of contact shadows. They are merged even though they are transparent. */
  readonly shadow: Material;
  track(geometry: BufferGeometry): BufferGeometry;
};

/** Merges many meshes into few, to reduce the number of draw calls. */
export function createBatches({ root, surfaces, shades, shadow, track }: Options) {
  const batched = new Set<Mesh>();
  const solids: Mesh[] = [];
  const units = new Map<Object3D, { readonly moves: boolean }>();

  /** Returns the group whose parts may be merged with this mesh. */
  function getUnit(mesh: Mesh): Object3D {
    let unit: Object3D = mesh;
    while (unit.parent && unit !== root && !units.has(unit)) unit = unit.parent;
    return unit;
  }

  return {
    /**
     * Merges the parts of a group separately from everything else. Call this for groups that are hidden, moved or clicked
     * later. Pass true for `moves` if the group moves, so that it doesn't darken the corners around it.
     */
    keepTogether<Unit extends Object3D>(group: Unit, moves = false): Unit {
      units.set(group, { moves });
      return group;
    },
    /**
     * Merges all static meshes into one mesh per material, and adds ambient occlusion. Call this when everything is in
     * its place. `exclude` returns true for meshes that move or are hidden later. Transparent meshes aren't merged
     * either. Pass `castShadow` for sunlit rooms, the only ones that need real shadows as well. Meshes added later can
     * be merged by another call.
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
