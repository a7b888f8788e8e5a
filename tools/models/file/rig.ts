import { Box3, Matrix4, Quaternion, Vector3 } from 'three';
import { type Figure, type Joints, jointAt } from '../body/figure.ts';
import type { Piece } from '../shapes/pieces.ts';
import type { Model, ModelMesh, ModelNode, ModelSurface } from './model.ts';
import { between, type Family, mixed, type Shares, softly } from './shares.ts';
import { type Thinning, thinned } from './thin.ts';

/** Returns the weights for a chain of bones that bends like a rope. */
function alongChain(joints: Joints, chain: readonly string[], at: Vector3): Shares {
  const places = chain.map(bone => new Vector3(...jointAt(joints, bone)));
  let nearest: { readonly distance: number; readonly shares: Shares } = { distance: Infinity, shares: [] };
  for (let i = 1; i < chain.length; i++) {
    const [a, b] = [places[i - 1], places[i]];
    const [from, to] = [chain[i - 1], chain[i]];
    if (!a || !b || from === undefined || to === undefined) continue;
    const way = b.clone().sub(a);
    const t = between(0, way.lengthSq(), at.clone().sub(a).dot(way));
    const distance = a.clone().addScaledVector(way, t).distanceTo(at);
    if (distance < nearest.distance)
      nearest = { distance, shares: mixed([[from, 1]], [[to, 1]], softly(0.3, 1, t)) };
  }
  return nearest.shares;
}

export type Rig = {
  readonly figure: Figure;
  /** The parent of each bone. Names that end with `End` only mark where a bone ends: they move nothing and come last. */
  readonly family: Family;
  /** Returns the name of a bone in the file. */
  readonly nameOf?: (bone: string) => string;
  /** Returns the rotation of a bone at rest. By default, bones aren't rotated. */
  readonly turnOf?: (bone: string) => Quaternion;
  readonly shares: (bone: string, at: Vector3) => Shares;
  /** Returns the name of the mesh that a piece belongs to. */
  readonly meshOf: (piece: Piece) => string;
  /** Name of the node that contains everything. */
  readonly armature: string;
  readonly armatureTurn?: Quaternion;
  /** True if the character faces -z instead of +z. */
  readonly turnedRound?: boolean;
  /** True if the eyes can close. */
  readonly blinks?: boolean;
  readonly thinning: Thinning;
};

/** Returns the bones, skin and meshes of a character as stored in the file. */
export function rigged(rig: Rig): Pick<Model, 'nodes' | 'skin' | 'meshes'> {
  const { figure, family, turnOf = () => new Quaternion() } = rig;
  const facing = rig.turnedRound ? -1 : 1;
  const bones = Object.keys(family);
  const rest = bones.map(bone => {
    const [x, y, z] = jointAt(figure.joints, bone);
    return new Matrix4().compose(new Vector3(x * facing, y, z * facing), turnOf(bone), new Vector3(1, 1, 1));
  });
  return {
    nodes: nodesOf(rig, bones, rest),
    skin: rest.flatMap((matrix, i) => (bones[i]?.endsWith('End') ? [] : [{ node: i + 1, rest: matrix }])),
    meshes: meshesOf(rig, bones),
  };
}

/** Returns the armature, then each bone with its position relative to its parent. */
function nodesOf(
  { family, nameOf = bone => bone, armature, armatureTurn }: Rig,
  bones: readonly string[],
  rest: readonly Matrix4[],
): ModelNode[] {
  return [
    { name: armature, parent: null, ...(armatureTurn && { turn: armatureTurn }) },
    ...bones.map((bone, i) => {
      const parent = bones.indexOf(family[bone] ?? '');
      const local = (rest[parent] ?? new Matrix4())
        .clone()
        .invert()
        .multiply(rest[i] ?? new Matrix4());
      const [position, turn] = [new Vector3(), new Quaternion()];
      local.decompose(position, turn, new Vector3());
      return { name: nameOf(bone), parent: parent + 1, position, turn };
    }),
  ];
}

/** Creates the meshes. Pieces of the same mesh and colour are joined into one surface. */
function meshesOf(rig: Rig, bones: readonly string[]): ModelMesh[] {
  const meshes = new Map<string, Map<string, ModelSurface>>();
  for (const piece of rig.figure.pieces) {
    const name = rig.meshOf(piece);
    const surfaces = meshes.get(name) ?? new Map<string, ModelSurface>();
    meshes.set(name, surfaces);
    const key = `${piece.paint.name} ${piece.paint.color}`;
    const added = thinned(surfaceOf(piece, rig, bones), { ...rig.thinning, lift: piece.lift });
    const before = surfaces.get(key);
    surfaces.set(key, before ? joined(before, added) : added);
  }
  const withoutEvenShades = ({ shades, ...surface }: ModelSurface): ModelSurface => ({
    ...surface,
    ...(shades?.some(shade => shade !== 1) && { shades }),
  });
  return [...meshes].map(([name, surfaces]) => ({
    name,
    parent: 0,
    surfaces: [...surfaces.values()].map(withoutEvenShades),
  }));
}

/** Converts a piece to a surface, with the bones that each vertex follows and its movement when the eyes close. */
function surfaceOf({ geometry, bone, paint }: Piece, rig: Rig, bones: readonly string[]): ModelSurface {
  const { name: owner, joints: places } = rig.figure;
  const facing = rig.turnedRound ? -1 : 1;
  const positions: number[] = [];
  const normals: number[] = [];
  const joints: number[] = [];
  const weights: number[] = [];
  const closing: number[] = [];
  const lidAt = rig.blinks && /^Eye(Iris|Shine)?$/.test(paint.name) ? middle(geometry) : null;
  const position = geometry.getAttribute('position');
  const normal = geometry.getAttribute('normal');
  for (let i = 0; i < position.count; i++) {
    const at = new Vector3().fromBufferAttribute(position, i);
    positions.push(at.x * facing, at.y, at.z * facing);
    normals.push(normal.getX(i) * facing, normal.getY(i), normal.getZ(i) * facing);
    // A closed eye is a dark line. The iris and the highlight sink behind it.
    if (lidAt)
      closing.push(0, (lidAt.y - at.y) * 0.88, paint.name === 'Eye' ? 0 : -0.1 * lidAt.depth * facing);
    const shares = bone.includes('+') ? alongChain(places, bone.split('+'), at) : rig.shares(bone, at);
    const four = strongest(shares);
    for (let k = 0; k < 4; k++) {
      const [name, share] = four[k] ?? [bones[0] ?? '', 0];
      if (!bones.includes(name)) throw new Error(`${owner} has no bone called ${name}.`);
      joints.push(share ? bones.indexOf(name) : 0);
      weights.push(share);
    }
  }
  const shades = Array.from({ length: position.count }, () => paint.shade ?? 1);
  const index = Array.from(geometry.getIndex()?.array ?? []);
  return { paint, positions, normals, joints, weights, index, shades, ...(lidAt && { closing }) };
}

/** Joins two surfaces of the same colour. */
function joined(a: ModelSurface, b: ModelSurface): ModelSurface {
  const corners = a.positions.length / 3;
  const both = (name: 'closing' | 'shades') => [...(a[name] ?? []), ...(b[name] ?? [])];
  return {
    paint: a.paint,
    positions: [...a.positions, ...b.positions],
    normals: [...a.normals, ...b.normals],
    joints: [...a.joints, ...b.joints],
    weights: [...a.weights, ...b.weights],
    index: [...a.index, ...b.index.map(corner => corner + corners)],
    shades: both('shades'),
    ...(a.closing && { closing: both('closing') }),
  };
}

/** Returns the four largest weights, scaled so that they add up to 1. */
function strongest(shares: Shares): Shares {
  const sums = new Map<string, number>();
  for (const [bone, share] of shares) sums.set(bone, (sums.get(bone) ?? 0) + share);
  const four = [...sums]
    .filter(([, share]) => share > 0.004)
    .sort((a, b) => b[1] - a[1])
    .slice(0, 4);
  const total = four.reduce((sum, [, share]) => sum + share, 0);
  return four.map(([bone, share]) => [bone, share / total]);
}

/** Returns the y position of a piece's middle, and its height. */
function middle(geometry: Piece['geometry']) {
  geometry.computeBoundingBox();
  const { min, max } = geometry.boundingBox ?? new Box3();
  return { y: (min.y + max.y) / 2, depth: max.y - min.y };
}
