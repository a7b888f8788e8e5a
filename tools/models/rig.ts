import { Box3, Matrix4, Quaternion, Vector3 } from 'three';
import { type Figure, type Joints, jointAt } from './body.ts';
import type { Model, ModelMesh, ModelNode, ModelSurface } from './glb.ts';
import type { Piece } from './pieces.ts';
import { type Thinning, thinned } from './thin.ts';

/** Bones by name, each with its parent; parents stand before their children. */
export type Family = Readonly<Record<string, string | null>>;

const limb = (side: 'left' | 'right'): Family => ({
  [`${side}UpperArm`]: 'chest',
  [`${side}LowerArm`]: `${side}UpperArm`,
  [`${side}Hand`]: `${side}LowerArm`,
  [`${side}UpperLeg`]: 'hips',
  [`${side}LowerLeg`]: `${side}UpperLeg`,
  [`${side}Foot`]: `${side}LowerLeg`,
});
/** The bones of a person; the hands and feet end the limbs. */
export const PERSON: Family = {
  hips: null,
  spine: 'hips',
  chest: 'spine',
  neck: 'chest',
  head: 'neck',
  ...limb('left'),
  ...limb('right'),
};

/** The shares that bones have in the movement of one place. */
export type Shares = readonly (readonly [bone: string, share: number])[];
export const mixed = (a: Shares, b: Shares, t: number): Shares => [
  ...a.map(([bone, share]) => [bone, share * (1 - t)] as const),
  ...b.map(([bone, share]) => [bone, share * t] as const),
];
const clamped = (v: number) => Math.max(0, Math.min(1, v));
export const between = (from: number, to: number, v: number) => clamped((v - from) / (to - from));
export const softly = (from: number, to: number, v: number) => {
  const t = between(from, to, v);
  return t * t * (3 - 2 * t);
};

/** A chain of bones bends like a rope. */
function alongChain(joints: Joints, chain: readonly string[], at: Vector3): Shares {
  const places = chain.map(bone => new Vector3(...jointAt(joints, bone)));
  let nearest: { readonly distance: number; readonly shares: Shares } = { distance: Infinity, shares: [] };
  for (let i = 1; i < chain.length; i++) {
    const [a, b] = [places[i - 1], places[i]];
    const [from, to] = [chain[i - 1], chain[i]];
    if (!a || !b || from === undefined || to === undefined) continue;
    const way = b.clone().sub(a);
    const t = clamped(at.clone().sub(a).dot(way) / way.lengthSq());
    const distance = a.clone().addScaledVector(way, t).distanceTo(at);
    if (distance < nearest.distance)
      nearest = { distance, shares: mixed([[from, 1]], [[to, 1]], softly(0.3, 1, t)) };
  }
  return nearest.shares;
}

/** Before a bone's name: what is made of clay or wood, and bends nowhere. */
const STIFF = 'stiff ';

/**
 * How a person's clothes follow the body. The trunk bends from hips to chest; hems below the hips lie on the lap of
 * somebody who sits; shafts of boots go with the shin.
 */
export function sharesOfPerson(joints: Joints, bone: string, at: Vector3): Shares {
  if (bone.startsWith(STIFF)) return [[bone.slice(STIFF.length), 1]];
  const height = (name: string) => jointAt(joints, name)[1];
  if (bone.endsWith('Foot')) {
    const ankle = height(bone);
    return mixed([[bone, 1]], [[bone.replace('Foot', 'LowerLeg'), 1]], softly(ankle, ankle * 2.2, at.y));
  }
  if (bone !== 'chest' && bone !== 'hips') return [[bone, 1]];

  const [hips, spine, chest] = [height('hips'), height('spine'), height('chest')];
  const trunk: Shares =
    bone === 'hips'
      ? [['hips', 1]]
      : at.y < spine
        ? mixed([['hips', 1]], [['spine', 1]], between(hips, spine, at.y))
        : mixed([['spine', 1]], [['chest', 1]], between(spine, chest, at.y));
  const below = hips - at.y;
  const thigh = Math.abs(jointAt(joints, 'leftUpperLeg')[0]) + 0.026;
  // A hem that stands off from the legs sinks onto them; turned as far as they are, it would stand up as a hoop.
  const sinking = below > 0 ? Math.min(1, (thigh + below) / (Math.max(0.001, at.z) + below)) : 1;
  const onLap =
    (1 - softly(hips - 0.12, hips, at.y)) *
    (bone === 'hips' ? softly(-0.09, 0.05, at.z) : softly(-0.03, 0.11, at.z)) *
    sinking;
  const lap = mixed([['rightUpperLeg', 1]], [['leftUpperLeg', 1]], softly(-0.05, 0.05, at.x));
  return mixed(trunk, lap, onLap);
}

export type Rig = {
  readonly figure: Figure;
  readonly family: Family;
  /** What a bone is called in the file. */
  readonly nameOf?: (bone: string) => string;
  /** How a bone is turned at rest; upright like the world unless said. */
  readonly turnOf?: (bone: string) => Quaternion;
  readonly shares: (bone: string, at: Vector3) => Shares;
  /** Which mesh a piece belongs to. */
  readonly meshOf: (piece: Piece) => string;
  /** The name of the node that holds everything. */
  readonly armature: string;
  readonly armatureTurn?: Quaternion;
  /** Looks towards -z instead of +z. */
  readonly turnedRound?: boolean;
  /** Its eyes can close. */
  readonly blinks?: boolean;
  readonly thinning: Thinning;
};

/** A figure's bones and skin as they stand in the file. */
export function rigged(rig: Rig): Pick<Model, 'nodes' | 'skin' | 'meshes'> {
  const { figure, family, nameOf = bone => bone, turnOf = () => new Quaternion(), turnedRound } = rig;
  const facing = turnedRound ? -1 : 1;
  const bones = Object.keys(family);
  const rest = bones.map(bone => {
    const [x, y, z] = jointAt(figure.joints, bone);
    return new Matrix4().compose(new Vector3(x * facing, y, z * facing), turnOf(bone), new Vector3(1, 1, 1));
  });
  const nodes: ModelNode[] = [
    { name: rig.armature, parent: null, ...(rig.armatureTurn && { turn: rig.armatureTurn }) },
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

  const surfaces = new Map<string, Map<string, ModelSurface>>();
  for (const piece of figure.pieces) {
    const mesh = rig.meshOf(piece);
    const ofMesh = surfaces.get(mesh) ?? new Map<string, ModelSurface>();
    surfaces.set(mesh, ofMesh);
    const key = `${piece.paint.name} ${piece.paint.color}`;
    const added = thinned(surfaceOf(piece), { ...rig.thinning, lift: piece.lift });
    const before = ofMesh.get(key);
    ofMesh.set(key, before ? joined(before, added) : added);
  }

  function surfaceOf({ geometry, bone, paint }: Piece): ModelSurface {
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
      // A closed eye is a dark line; what shines in it sinks behind.
      if (lidAt)
        closing.push(0, (lidAt.y - at.y) * 0.88, paint.name === 'Eye' ? 0 : -0.1 * lidAt.depth * facing);
      const shares = bone.includes('+')
        ? alongChain(figure.joints, bone.split('+'), at)
        : rig.shares(bone, at);
      const four = strongest(shares);
      for (let k = 0; k < 4; k++) {
        const [name, share] = four[k] ?? [bones[0] ?? '', 0];
        if (!bones.includes(name)) throw new Error(`${figure.name} has no bone called ${name}.`);
        joints.push(share ? bones.indexOf(name) : 0);
        weights.push(share);
      }
    }
    const shades = Array.from({ length: position.count }, () => paint.shade ?? 1);
    const index = Array.from(geometry.getIndex()?.array ?? []);
    return { paint, positions, normals, joints, weights, index, shades, ...(lidAt && { closing }) };
  }

  const finished = ({ shades, ...surface }: ModelSurface): ModelSurface => ({
    ...surface,
    ...(shades?.some(shade => shade !== 1) && { shades }),
  });
  const meshes: ModelMesh[] = [...surfaces].map(([name, ofMesh]) => ({
    name,
    parent: 0,
    surfaces: [...ofMesh.values()].map(finished),
  }));
  return { nodes, skin: rest.map((matrix, i) => ({ node: i + 1, rest: matrix })), meshes };
}

/** Two surfaces of one colour as one. */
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

/** The four largest shares, added up to one. */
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

/** The height of a piece's middle, and how deep it is. */
function middle(geometry: Piece['geometry']) {
  geometry.computeBoundingBox();
  const { min, max } = geometry.boundingBox ?? new Box3();
  return { y: (min.y + max.y) / 2, depth: max.y - min.y };
}
