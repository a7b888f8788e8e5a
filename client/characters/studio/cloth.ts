import { BufferAttribute, BufferGeometry, type SkinnedMesh, Vector3 } from 'three';
import { groupBy } from '#rules/groupBy.ts';

/** A vertex of a garment, as worn by a body in T-pose. */
export type ClothPoint = {
  readonly at: Vector3;
  readonly normal: Vector3;
  readonly shade: readonly number[];
  /** Skin weights, by the name of the bone. */
  readonly weights: ReadonlyMap<string, number>;
};
type ClothTriangle = readonly [ClothPoint, ClothPoint, ClothPoint];
/** Triangles that touch share their points. */
export type Cloth = readonly ClothTriangle[];

const WHITE = [1, 1, 1];

/** Caches the cloth of each mesh: all bodies use the same few. */
const readCloth = new WeakMap<BufferGeometry, Cloth>();

export function getCloth(mesh: SkinnedMesh): Cloth {
  const cloth = readCloth.get(mesh.geometry) ?? readTriangles(mesh);
  readCloth.set(mesh.geometry, cloth);
  return cloth;
}

function readTriangles({ geometry, skeleton }: SkinnedMesh): Cloth {
  const { index } = geometry;
  const { position, normal, color, skinIndex, skinWeight } = geometry.attributes;
  if (!index) throw new Error('Anime garment is missing triangle indices.');
  if (!position || !normal || !skinIndex || !skinWeight) throw new Error('Anime garment is not skinned.');
  const points = Array.from({ length: position.count }, (_, i): ClothPoint => {
    const weights = new Map<string, number>();
    for (let influence = 0; influence < 4; influence += 1) {
      const weight = skinWeight.getComponent(i, influence);
      const name = skeleton.bones[skinIndex.getComponent(i, influence)]?.name ?? '';
      if (weight > 0) weights.set(name, (weights.get(name) ?? 0) + weight);
    }
    return {
      at: new Vector3().fromBufferAttribute(position, i),
      normal: new Vector3().fromBufferAttribute(normal, i),
      shade: color ? [color.getX(i), color.getY(i), color.getZ(i)] : WHITE,
      weights,
    };
  });
  const corner = (i: number) => {
    const point = points[index.getX(i)];
    if (!point) throw new Error('Anime garment is missing triangle indices.');
    return point;
  };
  return Array.from({ length: index.count / 3 }, (_, i) => [
    corner(3 * i),
    corner(3 * i + 1),
    corner(3 * i + 2),
  ]);
}

export function getClothPoints(cloth: Cloth): ReadonlySet<ClothPoint> {
  const points = new Set<ClothPoint>();
  for (const [a, b, c] of cloth) points.add(a).add(b).add(c);
  return points;
}

/** Replaces every point. Triangles that shared a point also share its replacement. */
export function replacePoints(cloth: Cloth, change: (point: ClothPoint) => ClothPoint): Cloth {
  const changed = new Map<ClothPoint, ClothPoint>();
  const now = (point: ClothPoint): ClothPoint => {
    const known = changed.get(point);
    if (known) return known;
    const next = change(point);
    changed.set(point, next);
    return next;
  };
  return cloth.map(([a, b, c]) => [now(a), now(b), now(c)]);
}

export const keepTriangles = (cloth: Cloth, isKept: (at: Vector3) => boolean): Cloth =>
  cloth.filter(triangle => triangle.every(({ at }) => isKept(at)));

/** Returns the four largest weights, scaled to a sum of 1. Graphics cards ignore any others. */
export function getLargestWeights(weights: ReadonlyMap<string, number>): ReadonlyMap<string, number> {
  const kept = [...weights].sort(([, a], [, b]) => b - a).slice(0, 4);
  const sum = kept.reduce((total, [, weight]) => total + weight, 0);
  return new Map(kept.map(([name, weight]) => [name, weight / sum]));
}

function pointBetween(a: ClothPoint, b: ClothPoint, share: number): ClothPoint {
  const weights = new Map([...a.weights].map(([name, weight]) => [name, weight * (1 - share)]));
  for (const [name, weight] of b.weights) weights.set(name, (weights.get(name) ?? 0) + weight * share);
  return {
    at: a.at.clone().lerp(b.at, share),
    normal: a.normal.clone().lerp(b.normal, share).normalize(),
    shade: a.shade.map((value, i) => value + ((b.shade[i] ?? value) - value) * share),
    weights: getLargestWeights(weights),
  };
}

/** Cuts away the side where `height` is negative, along a clean edge. */
export function cutCloth(cloth: Cloth, height: (at: Vector3) => number): Cloth {
  const crossings = new Map<ClothPoint, Map<ClothPoint, ClothPoint>>();
  const crossing = (inside: ClothPoint, outside: ClothPoint): ClothPoint => {
    const ofPoint = crossings.get(inside) ?? new Map<ClothPoint, ClothPoint>();
    crossings.set(inside, ofPoint);
    const from = height(inside.at);
    const point = ofPoint.get(outside) ?? pointBetween(inside, outside, from / (from - height(outside.at)));
    ofPoint.set(outside, point);
    return point;
  };
  return cloth.flatMap((triangle): ClothTriangle[] => {
    const isIn = triangle.map(({ at }) => height(at) >= 0);
    if (!isIn.includes(false)) return [triangle];
    const [first, ...rest] = triangle.flatMap((point, i) => {
      const next = triangle[(i + 1) % 3] ?? point;
      const isNextIn = isIn[(i + 1) % 3];
      if (isIn[i]) return isNextIn ? [point] : [point, crossing(point, next)];
      return isNextIn ? [crossing(next, point)] : [];
    });
    return rest.slice(1).flatMap((point, i) => {
      const before = rest[i];
      return first && before ? [[first, before, point] as const] : [];
    });
  });
}

/** Returns the connected parts of a garment. */
export function getClothPieces(cloth: Cloth): readonly Cloth[] {
  const leaders = new Map<ClothPoint, ClothPoint>();
  const findLeader = (point: ClothPoint): ClothPoint => {
    let leader = point;
    for (let next = leaders.get(leader); next && next !== leader; next = leaders.get(leader)) leader = next;
    leaders.set(point, leader);
    return leader;
  };
  for (const [a, b, c] of cloth) {
    leaders.set(findLeader(b), findLeader(a));
    leaders.set(findLeader(c), findLeader(a));
  }
  return [...groupBy(cloth, ([a]) => findLeader(a)).values()];
}

const positionKey = ({ at }: ClothPoint) => [at.x, at.y, at.z].map(value => Math.round(value * 1e5)).join();

/** Returns the boundary edges of a garment, which belong to only one triangle. Both points must satisfy `isWanted`. */
export function openEdges(
  cloth: Cloth,
  isWanted: (point: ClothPoint) => boolean,
): readonly (readonly [ClothPoint, ClothPoint])[] {
  const keys = new Map([...getClothPoints(cloth)].filter(isWanted).map(point => [point, positionKey(point)]));
  const edges = cloth
    .flatMap(([a, b, c]) => [[a, b] as const, [b, c] as const, [c, a] as const])
    .filter(([from, to]) => keys.has(from) && keys.has(to));
  const alike = groupBy(edges, edge =>
    edge
      .map(point => keys.get(point))
      .sort()
      .join(' '),
  );
  return [...alike.values()].flatMap(same => (same.length === 1 ? same : []));
}

/** Returns a function that checks whether a point is in the same position as one of `places`. */
export function createPositionCheck(places: readonly ClothPoint[]): (point: ClothPoint) => boolean {
  const keys = new Set(places.map(positionKey));
  return point => keys.has(positionKey(point));
}

const NEARBY = 0.001;

/** Returns a point's new position. May change the vector that it receives. */
type Field = (at: Vector3) => Vector3;

// Reused for speed: garments have thousands of points, and the user may be typing while they are bent.
const aside = new Vector3();
const along = new Vector3();

/** Moves a point, and turns its normal with the surface so that no seam shows. */
function bend({ at, normal }: ClothPoint, move: Field, place: Vector3, turned: Vector3): void {
  aside.set(normal.y, normal.z, normal.x).cross(normal).normalize();
  along.copy(normal).cross(aside);
  place.copy(move(place.copy(at)));
  aside.multiplyScalar(NEARBY).add(at);
  along.multiplyScalar(NEARBY).add(at);
  turned
    .copy(move(aside))
    .sub(place)
    .cross(along.copy(move(along)).sub(place))
    .normalize();
  if (turned.lengthSq() === 0) turned.copy(normal);
}

export function bendCloth(cloth: Cloth, move: Field): Cloth {
  return replacePoints(cloth, point => {
    const at = new Vector3();
    const normal = new Vector3();
    bend(point, move, at, normal);
    return { at, normal, shade: point.shade, weights: point.weights };
  });
}

const place = new Vector3();
const turned = new Vector3();

/**
 * Creates the geometry of a garment whose points are moved by `move`. `bones` are the names of the
 * skeleton's bones, in order.
 */
export function createClothGeometry(cloth: Cloth, bones: readonly string[], move: Field): BufferGeometry {
  const points = new Map<ClothPoint, number>();
  const corners = new Uint32Array(3 * cloth.length);
  let corner = 0;
  for (const triangle of cloth)
    for (const point of triangle) {
      const known = points.get(point) ?? points.size;
      if (known === points.size) points.set(point, known);
      corners[corner] = known;
      corner += 1;
    }
  const numbers = new Map(bones.map((name, i) => [name, i]));
  const position = new Float32Array(3 * points.size);
  const normals = new Float32Array(3 * points.size);
  const colors = new Float32Array(3 * points.size);
  const joints = new Uint16Array(4 * points.size);
  const weights = new Float32Array(4 * points.size);
  points.forEach((i, point) => {
    bend(point, move, place, turned);
    place.toArray(position, 3 * i);
    turned.toArray(normals, 3 * i);
    for (let channel = 0; channel < 3; channel += 1) colors[3 * i + channel] = point.shade[channel] ?? 1;
    let influence = 4 * i;
    point.weights.forEach((weight, name) => {
      const bone = numbers.get(name);
      if (bone === undefined) throw new Error(`Anime garment requires missing bone: ${name}`);
      joints[influence] = bone;
      weights[influence] = weight;
      influence += 1;
    });
  });
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(position, 3));
  geometry.setAttribute('normal', new BufferAttribute(normals, 3));
  geometry.setAttribute('color', new BufferAttribute(colors, 3));
  geometry.setAttribute('skinIndex', new BufferAttribute(joints, 4));
  geometry.setAttribute('skinWeight', new BufferAttribute(weights, 4));
  geometry.setIndex(new BufferAttribute(corners, 1));
  return geometry;
}
