import { Box3, Color, SkinnedMesh, Vector3 } from 'three';
import { meshesIn } from '#scene/models.ts';
import type { CharacterBody } from '../body/characterBody.ts';

/** The corners that a body shows in one colour, by the meshes that draw them. */
export function coloredCorners({ object }: CharacterBody, color: string) {
  const wanted = new Color(color);
  return meshesIn(object).flatMap(mesh => {
    const { color: colors } = mesh.geometry.attributes;
    if (!(mesh instanceof SkinnedMesh && colors)) return [];
    const at = new Color();
    const corners = Array.from({ length: colors.count }, (_, corner) => corner).filter(corner => {
      at.setRGB(colors.getX(corner), colors.getY(corner), colors.getZ(corner));
      return at.getHexString() === wanted.getHexString();
    });
    return corners.length > 0 ? [{ mesh, corners }] : [];
  });
}

/** Around all that a body shows in one colour, wherever it is now. */
export function coloredBox(body: CharacterBody, color: string): Box3 {
  body.object.updateMatrixWorld(true);
  const at = new Vector3();
  const box = new Box3();
  for (const { mesh, corners } of coloredCorners(body, color))
    for (const corner of corners) box.expandByPoint(mesh.localToWorld(mesh.getVertexPosition(corner, at)));
  return box;
}
