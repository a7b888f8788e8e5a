import { clay } from './clay.ts';
import { type Paint, type Piece, piece } from './pieces.ts';
import { type Solid, solid } from './solids.ts';

const { min, max } = Math;

/** Adds edges to a piece exactly where a region ends. The triangles on both sides share them. */
export const addEdges = (from: Piece, region: Solid): Piece => cut(from, region, { keepsOutside: true });
/** Returns the part of a piece inside a region. */
export const trimTo = (from: Piece, region: Solid): Piece => cut(from, region, {});

type Cut = {
  readonly keepsOutside?: boolean;
  /** How far a vertex moves outwards, from its depth inside the region. */
  readonly lift?: (depth: number) => number;
};
function cut(from: Piece, region: Solid, { keepsOutside, lift }: Cut): Piece {
  const P = from.geometry.getAttribute('position');
  const N = from.geometry.getAttribute('normal');
  const faces = from.geometry.getIndex()?.array ?? [];
  const outside = Array.from({ length: P.count }, (_, i) => region(P.getX(i), P.getY(i), P.getZ(i)));
  const position: number[] = [];
  const normal: number[] = [];
  const index: number[] = [];
  const vertexNumbers = new Map<string, number>();
  /** Returns the index of vertex `a`, or of a new vertex between `a` and `b` where the region ends. */
  const getVertexNumber = (a: number, b: number, t: number) => {
    const key = `${a}:${b}`;
    const known = vertexNumbers.get(key);
    if (known !== undefined) return known;
    const mix = (of: typeof P) => [
      of.getX(a) + (of.getX(b) - of.getX(a)) * t,
      of.getY(a) + (of.getY(b) - of.getY(a)) * t,
      of.getZ(a) + (of.getZ(b) - of.getZ(a)) * t,
    ];
    const n = mix(N);
    const up = lift?.(a === b ? -(outside[a] ?? 0) : 0) ?? 0;
    position.push(...mix(P).map((v, i) => v + (n[i] ?? 0) * up));
    normal.push(...n);
    vertexNumbers.set(key, vertexNumbers.size);
    return vertexNumbers.size - 1;
  };
  for (let i = 0; i < faces.length; i += 3) {
    const triangle = [0, 1, 2].map(k => faces[i + k] ?? 0);
    for (const isInside of keepsOutside ? [true, false] : [true]) {
      const polygon = triangle.flatMap((a, k) => {
        const b = triangle[(k + 1) % 3] ?? 0;
        const [ra = 0, rb = 0] = [outside[a], outside[b]];
        const own = ra < 0 === isInside ? [getVertexNumber(a, a, 0)] : [];
        if (ra < 0 === rb < 0) return own;
        return [
          ...own,
          a < b ? getVertexNumber(a, b, ra / (ra - rb)) : getVertexNumber(b, a, rb / (rb - ra)),
        ];
      });
      for (let k = 2; k < polygon.length; k++)
        index.push(polygon[0] ?? 0, polygon[k - 1] ?? 0, polygon[k] ?? 0);
    }
  }
  return { ...piece(from.paint, position, normal, index), bone: from.bone };
}

export function mirrorPiece({ paint: color, geometry, bone }: Piece): Piece {
  const other = (name: string) => {
    const values = geometry.getAttribute(name);
    return Array.from({ length: values.count }, (_, i) => [
      -values.getX(i),
      values.getY(i),
      values.getZ(i),
    ]).flat();
  };
  const index = Array.from(geometry.getIndex()?.array ?? []).reverse();
  return { ...piece(color, other('position'), other('normal'), index), bone };
}

/**
 * A thin layer of another colour on a solid, wherever `region` is: bellies, patches, panels. It gets
 * thinner towards its edge.
 */
export function overlay(color: Paint, f: Solid, region: Solid, thick: number, cell?: number): Piece {
  const box = f.box.map((v, i) => (i < 3 ? max : min)(v, region.box[i] ?? 0));
  const [x0 = 0, y0 = 0, z0 = 0, x1 = 0, y1 = 0, z1 = 0] = box;
  const layer = clay(
    color,
    solid(box, (x, y, z) => f(x, y, z)),
    cell || max(x1 - x0, y1 - y0, z1 - z0) / 24,
  );
  const raised = cut(layer, region, {
    lift: depth => thick * (0.35 + 0.65 * min(1, max(0, depth / thick / 2))),
  });
  return { ...raised, lift: thick };
}
