import { DoubleSide, Group, Mesh, MeshStandardMaterial } from 'three';
import { createCharacterKit } from '#characters/characterKit.ts';
import { createCache } from '#scene/cacheByKey.ts';
import { meshesIn } from '#scene/models.ts';
import { createPieceBuilder } from '#scene/pieces.ts';
import { groupMeshes, mergeMeshes } from '../kit/batching/mergeMeshes.ts';
import { FURNITURE, FURNITURE_SHAPES, type FurnitureColor, THIN_PAINTS } from './furniturePieces.ts';

type Colors = Partial<Readonly<Record<FurnitureColor, string>>>;

/** A little above the floor, so that nothing flickers. */
const STANDING_HEIGHT = 0.025;

/** Makes one mesh for each plain material of a group that stands still. What cannot be merged stays as it is. */
export function mergeStaticMeshes(group: Group): void {
  group.updateWorldMatrix(true, true);
  const plain = meshesIn(group).filter(
    ({ material }) => material instanceof MeshStandardMaterial && !material.map,
  );
  for (const [material, meshes] of groupMeshes(plain, mesh => mesh.material)) {
    const geometry = mergeMeshes(meshes, group.matrixWorld);
    if (!geometry) continue;
    for (const mesh of meshes) mesh.removeFromParent();
    group.add(new Mesh(geometry, material));
  }
}

/** What every open room needs beside its theme: people's bodies, and furniture that is placed by name. */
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
    /** As wide as asked for, facing the heading; a name that is not known gives an empty place. */
    place(type: string, width: number, x: number, z: number, heading = 0, colors: Colors = {}): Group {
      const group = new Group();
      group.position.set(x, STANDING_HEIGHT, z);
      group.rotation.y = heading;
      const furniture = FURNITURE[type];
      if (!furniture) return group;
      group.scale.setScalar(width / furniture.width);
      // Two books of colours of their own match.
      const paints = { ...furniture.colors, ...(colors.book1 && { book2: '#e7d2aa' }), ...colors };
      const colorOf = new Map(Object.entries(paints));
      const meshes = builder.build(type, furniture.pieces, paint =>
        material(colorOf.get(paint) ?? paint, furniture.roughness?.[paint] ?? 0.78, THIN_PAINTS.has(paint)),
      );
      for (const mesh of meshes) mesh.castShadow = false;
      return group.add(...meshes);
    },
    mergeStaticMeshes,
    /** Makes people's bodies. */
    characters,
    /** After all bodies and furniture. */
    dispose(): void {
      characters.dispose();
      builder.dispose();
      materials.dispose();
    },
  };
}

export type LoungeFurnitureKit = Awaited<ReturnType<typeof loadLoungeFurnitureKit>>;
