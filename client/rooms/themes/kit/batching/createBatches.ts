import {
  BufferAttribute,
  type BufferGeometry,
  InstancedMesh,
  type Material,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
} from 'three';
import type { Looks } from '../surfaces/looks.ts';
import { createCornerShade, type ShadeMemory } from './cornerShade.ts';
import { groupMeshes, mergeMeshes } from './mergeMeshes.ts';

/** What is neither a lamp nor a shadow keeps light from its neighbours. */
const isSolid = ({ material }: Mesh) =>
  material instanceof MeshStandardMaterial && material.emissiveIntensity <= 1;

/** With more of them, shading corners takes minutes. A room of ours has up to 1,000, a well furnished den 2,500. */
const MOST_SHADED = 5_000;

const unshaded = ({ geometry }: Mesh) => new Float32Array(geometry.getAttribute('position').count);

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

type Options = {
  readonly root: Object3D;
  readonly looks: Looks;
  readonly shades: ShadeMemory | undefined;
  /** The dark blobs on the floor: transparent, and merged nevertheless. */
  readonly shadow: Material;
  track(geometry: BufferGeometry): BufferGeometry;
};

/** Makes few meshes out of many, so that a room is quick to draw. */
export function createBatches({ root, looks, shades, shadow, track }: Options) {
  const batched = new Set<Mesh>();
  const solids: Mesh[] = [];
  const units = new Map<Object3D, { readonly moves: boolean }>();

  /** The group whose parts are merged with this one. */
  function unitOf(mesh: Mesh): Object3D {
    let unit: Object3D = mesh;
    while (unit.parent && unit !== root && !units.has(unit)) unit = unit.parent;
    return unit;
  }

  return {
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
        const isStill = !node.material.transparent || node.material === shadow;
        if (isStill && !batched.has(node) && !exclude(node)) still.push(node);
      });
      solids.push(...still.filter(mesh => isSolid(mesh) && !units.get(unitOf(mesh))?.moves));
      const shade = solids.length > MOST_SHADED ? unshaded : createCornerShade(solids, shades);
      for (const [unit, parts] of groupMeshes(still, unitOf))
        for (const [material, meshes] of groupMeshes(parts, mesh => looks.mergedMaterial(mesh.material))) {
          const geometry = mergeMeshes(meshes, unit.matrixWorld, looks.cornersOf(material));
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
