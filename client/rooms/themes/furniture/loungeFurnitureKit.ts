import { DoubleSide, Group, Mesh, MeshStandardMaterial } from 'three';
import { createCharacterKit } from '#characters/characterKit.ts';
import { groupBy } from '#rules/groupBy.ts';
import { createCache } from '#scene/cacheByKey.ts';
import { getMeshes } from '#scene/models.ts';
import { createPieceBuilder } from '#scene/pieces.ts';
import { mergeMeshes } from '../kit/batching/mergeMeshes.ts';
import { FURNITURE, FURNITURE_SHAPES, type FurnitureColor, THIN_PAINTS } from './furniturePieces.ts';

type Colors = Partial<Readonly<Record<FurnitureColor, string>>>;

/** Height of furniture above the floor, in metres, to prevent z-fighting. */
const STANDING_HEIGHT = 0.025;

/** Merges the meshes of a static group into one mesh for each plain material. Other meshes aren't changed. */
export function mergeStaticMeshes(group: Group): void {
  group.updateWorldMatrix(true, true);
  const plain = getMeshes(group).filter(
    ({ material }) => material instanceof MeshStandardMaterial && !material.map,
  );
  for (const [material, meshes] of groupBy(plain, mesh => mesh.material)) {
    const geometry = mergeMeshes(meshes, group.matrixWorld);
    if (!geometry) continue;
    for (const mesh of meshes) mesh.removeFromParent();
    group.add(new Mesh(geometry, material));
  }
}

/** Loads what every open room needs in addition to its theme: people's bodies, and furniture that can be placed by name. */
export async function loadLoungeFurnitureKit() {
  const characters = await createCharacterKit();
  const builder = createPieceBuilder(FURNITURE_SHAPES);
  const materials = createCache<string, MeshStandardMaterial>();

  function material(color: string, roughness: number, isThin: boolean): MeshStandardMaterial {
    const made = materials.get(
      [color, roughness].join('/'),
      () => new MeshStandardMaterial({ color, roughness, metalness: 0.02 }),
    );
    if (isThin) made.side = DoubleSide;
    return made;
  }

  return {
    /** Places furniture with the given width and heading. Returns an empty group for unknown names. */
    place(type: string, width: number, x: number, z: number, heading = 0, colors: Colors = {}): Group {
      const group = new Group();
      group.position.set(x, STANDING_HEIGHT, z);
      group.rotation.y = heading;
      const furniture = FURNITURE[type];
      if (!furniture) return group;
      group.scale.setScalar(width / furniture.width);
      // If a room sets the colour of the first book, the second one gets a matching colour.
      const paints = { ...furniture.colors, ...(colors.book1 && { book2: '#e7d2aa' }), ...colors };
      const colorOf = new Map(Object.entries(paints));
      const meshes = builder.build(type, furniture.pieces, paint =>
        material(colorOf.get(paint) ?? paint, furniture.roughness?.[paint] ?? 0.78, THIN_PAINTS.has(paint)),
      );
      for (const mesh of meshes) mesh.castShadow = false;
      return group.add(...meshes);
    },
    mergeStaticMeshes,
    characters,
    /** Call this after disposing all bodies and furniture. */
    dispose(): void {
      characters.dispose();
      builder.dispose();
      materials.dispose();
    },
  };
}

export type LoungeFurnitureKit = Awaited<ReturnType<typeof loadLoungeFurnitureKit>>;
