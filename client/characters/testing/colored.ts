import { Box3, Color, SkinnedMesh, Vector3 } from 'three';
import { getMeshes } from '#scene/models.ts';
import type { CharacterBody } from '../body/characterBody.ts';

/** Returns the vertices that a body shows in one colour, grouped by mesh. */
export function findColoredVertices({ object }: CharacterBody, color: string) {
  const wanted = new Color(color);
  return getMeshes(object).flatMap(mesh => {
    const { color: colors } = mesh.geometry.attributes;
    if (!(mesh instanceof SkinnedMesh && colors)) return [];
    const at = new Color();
    const vertices = Array.from({ length: colors.count }, (_, vertex) => vertex).filter(vertex => {
      at.setRGB(colors.getX(vertex), colors.getY(vertex), colors.getZ(vertex));
      return at.getHexString() === wanted.getHexString();
    });
    return vertices.length > 0 ? [{ mesh, vertices }] : [];
  });
}

/** Returns the bounding box of everything that a body shows in one colour, in its current pose. */
export function coloredBox(body: CharacterBody, color: string): Box3 {
  body.object.updateMatrixWorld(true);
  const at = new Vector3();
  const box = new Box3();
  for (const { mesh, vertices } of findColoredVertices(body, color))
    for (const vertex of vertices) box.expandByPoint(mesh.localToWorld(mesh.getVertexPosition(vertex, at)));
  return box;
}
