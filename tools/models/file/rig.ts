import { Box3, Matrix4, Quaternion, Vector3 } from 'three';
import { type Character, getJoint, type Joints } from '../body/character.ts';
import type { Piece } from '../shapes/pieces.ts';
import type { Model, ModelMesh, ModelNode, ModelSurface } from './model.ts';
import { type SimplifyOptions, simplifySurface } from './simplify.ts';
import { type BoneParents, type BoneWeights, inverseLerp, mixWeights, smoothstep } from './weights.ts';

/** Returns the weights for a chain of bones that bends like a rope. */
function getChainWeights(joints: Joints, chain: readonly string[], at: Vector3): BoneWeights {
  const bonePositions = chain.map(bone => new Vector3(...getJoint(joints, bone)));
  let nearest: { readonly distance: number; readonly boneWeights: BoneWeights } = {
    distance: Infinity,
    boneWeights: [],
  };
  for (let i = 1; i < chain.length; i++) {
    const [a, b] = [bonePositions[i - 1], bonePositions[i]];
    const [from, to] = [chain[i - 1], chain[i]];
    if (!a || !b || from === undefined || to === undefined) continue;
    const direction = b.clone().sub(a);
    const t = inverseLerp(0, direction.lengthSq(), at.clone().sub(a).dot(direction));
    const distance = a.clone().addScaledVector(direction, t).distanceTo(at);
    if (distance < nearest.distance)
      nearest = { distance, boneWeights: mixWeights([[from, 1]], [[to, 1]], smoothstep(0.3, 1, t)) };
  }
  return nearest.boneWeights;
}

export type Rig = {
  readonly character: Character;
  /** The parent of each bone. Names that end with `End` only mark where a bone ends: they move nothing and come last. */
  readonly boneParents: BoneParents;
  /** Returns the name of a bone in the file. */
  readonly getBoneName?: (bone: string) => string;
  /** Returns the rotation of a bone at rest. By default, bones aren't rotated. */
  readonly getRestRotation?: (bone: string) => Quaternion;
  readonly getWeights: (bone: string, at: Vector3) => BoneWeights;
  readonly getMeshName: (piece: Piece) => string;
  /** Name of the root node. */
  readonly armature: string;
  readonly armatureRotation?: Quaternion;
  /** True if the character faces -z instead of +z. */
  readonly facesBack?: boolean;
  readonly canBlink?: boolean;
  readonly simplification: SimplifyOptions;
};

/** Returns the bones, skin and meshes of a character as stored in the file. */
export function rigCharacter(rig: Rig): Pick<Model, 'nodes' | 'skin' | 'meshes'> {
  const { character, boneParents, getRestRotation = () => new Quaternion() } = rig;
  const facing = rig.facesBack ? -1 : 1;
  const bones = Object.keys(boneParents);
  const rest = bones.map(bone => {
    const [x, y, z] = getJoint(character.joints, bone);
    return new Matrix4().compose(
      new Vector3(x * facing, y, z * facing),
      getRestRotation(bone),
      new Vector3(1, 1, 1),
    );
  });
  return {
    nodes: createNodes(rig, bones, rest),
    skin: rest.flatMap((matrix, i) => (bones[i]?.endsWith('End') ? [] : [{ node: i + 1, rest: matrix }])),
    meshes: createMeshes(rig, bones),
  };
}

/** Returns the armature, then each bone with its position relative to its parent. */
function createNodes(
  { boneParents, getBoneName = bone => bone, armature, armatureRotation }: Rig,
  bones: readonly string[],
  rest: readonly Matrix4[],
): ModelNode[] {
  return [
    { name: armature, parent: null, ...(armatureRotation && { rotation: armatureRotation }) },
    ...bones.map((bone, i) => {
      const parent = bones.indexOf(boneParents[bone] ?? '');
      const local = (rest[parent] ?? new Matrix4())
        .clone()
        .invert()
        .multiply(rest[i] ?? new Matrix4());
      const [position, rotation] = [new Vector3(), new Quaternion()];
      local.decompose(position, rotation, new Vector3());
      return { name: getBoneName(bone), parent: parent + 1, position, rotation };
    }),
  ];
}

/** Creates the meshes. Pieces of the same mesh and colour are joined into one surface. */
function createMeshes(rig: Rig, bones: readonly string[]): ModelMesh[] {
  const meshes = new Map<string, Map<string, ModelSurface>>();
  for (const piece of rig.character.pieces) {
    const name = rig.getMeshName(piece);
    const surfaces = meshes.get(name) ?? new Map<string, ModelSurface>();
    meshes.set(name, surfaces);
    const key = `${piece.paint.name} ${piece.paint.color}`;
    const added = simplifySurface(createSurface(piece, rig, bones), {
      ...rig.simplification,
      lift: piece.lift,
    });
    const before = surfaces.get(key);
    surfaces.set(key, before ? joinSurfaces(before, added) : added);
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
function createSurface({ geometry, bone, paint }: Piece, rig: Rig, bones: readonly string[]): ModelSurface {
  const { name: owner, joints: bonePositions } = rig.character;
  const facing = rig.facesBack ? -1 : 1;
  const positions: number[] = [];
  const normals: number[] = [];
  const joints: number[] = [];
  const weights: number[] = [];
  const blinkOffsets: number[] = [];
  const lidAt = rig.canBlink && /^Eye(Iris|Shine)?$/.test(paint.name) ? getMiddle(geometry) : null;
  const position = geometry.getAttribute('position');
  const normal = geometry.getAttribute('normal');
  for (let i = 0; i < position.count; i++) {
    const at = new Vector3().fromBufferAttribute(position, i);
    positions.push(at.x * facing, at.y, at.z * facing);
    normals.push(normal.getX(i) * facing, normal.getY(i), normal.getZ(i) * facing);
    // A closed eye is a dark line. The iris and the highlight sink behind it.
    if (lidAt)
      blinkOffsets.push(0, (lidAt.y - at.y) * 0.88, paint.name === 'Eye' ? 0 : -0.1 * lidAt.height * facing);
    const boneWeights = bone.includes('+')
      ? getChainWeights(bonePositions, bone.split('+'), at)
      : rig.getWeights(bone, at);
    const four = getStrongestWeights(boneWeights);
    for (let k = 0; k < 4; k++) {
      const [name, weight] = four[k] ?? [bones[0] ?? '', 0];
      if (!bones.includes(name)) throw new Error(`${owner} has no bone called ${name}.`);
      joints.push(weight ? bones.indexOf(name) : 0);
      weights.push(weight);
    }
  }
  const shades = Array.from({ length: position.count }, () => paint.shade ?? 1);
  const index = Array.from(geometry.getIndex()?.array ?? []);
  return { paint, positions, normals, joints, weights, index, shades, ...(lidAt && { blinkOffsets }) };
}

/** Joins two surfaces of the same colour. */
function joinSurfaces(a: ModelSurface, b: ModelSurface): ModelSurface {
  const vertexCount = a.positions.length / 3;
  const both = (name: 'blinkOffsets' | 'shades') => [...(a[name] ?? []), ...(b[name] ?? [])];
  return {
    paint: a.paint,
    positions: [...a.positions, ...b.positions],
    normals: [...a.normals, ...b.normals],
    joints: [...a.joints, ...b.joints],
    weights: [...a.weights, ...b.weights],
    index: [...a.index, ...b.index.map(vertex => vertex + vertexCount)],
    shades: both('shades'),
    ...(a.blinkOffsets && { blinkOffsets: both('blinkOffsets') }),
  };
}

/** Returns the four largest weights, scaled so that they add up to 1. */
function getStrongestWeights(boneWeights: BoneWeights): BoneWeights {
  const sums = new Map<string, number>();
  for (const [bone, weight] of boneWeights) sums.set(bone, (sums.get(bone) ?? 0) + weight);
  const four = [...sums]
    .filter(([, weight]) => weight > 0.004)
    .sort((a, b) => b[1] - a[1])
    .slice(0, 4);
  const total = four.reduce((sum, [, weight]) => sum + weight, 0);
  return four.map(([bone, weight]) => [bone, weight / total]);
}

/** Returns the y position of a piece's middle, and its height. */
function getMiddle(geometry: Piece['geometry']) {
  geometry.computeBoundingBox();
  const { min, max } = geometry.boundingBox ?? new Box3();
  return { y: (min.y + max.y) / 2, height: max.y - min.y };
}
