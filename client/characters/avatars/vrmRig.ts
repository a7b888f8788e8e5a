import { MathUtils, Mesh, type Object3D, Quaternion, SkinnedMesh, Vector3 } from 'three';
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';
import { getNodes } from '#scene/models.ts';
import { joinMeshes } from '../body/meshes/joinMeshes.ts';
import { OVER_LAP } from '../body/motion/limbPoses.ts';

/** Bones that are posed, parents first. */
const HUMANOID_BONES = [
  'hips',
  'spine',
  'chest',
  'neck',
  'head',
  'leftUpperArm',
  'leftLowerArm',
  'rightUpperArm',
  'rightLowerArm',
  'leftUpperLeg',
  'leftLowerLeg',
  'rightUpperLeg',
  'rightLowerLeg',
  'leftFoot',
  'rightFoot',
] as const;
export type HumanoidBone = (typeof HUMANOID_BONES)[number];

const OPTIONAL_BONES: readonly HumanoidBone[] = ['chest', 'neck', 'leftFoot', 'rightFoot'];

/** The joint that each limb bone points at. All other bones point up. */
const BONE_CHILDREN: Partial<Record<HumanoidBone, string>> = {
  leftUpperArm: 'leftLowerArm',
  leftLowerArm: 'leftHand',
  rightUpperArm: 'rightLowerArm',
  rightLowerArm: 'rightHand',
  leftUpperLeg: 'leftLowerLeg',
  leftLowerLeg: 'leftFoot',
  rightUpperLeg: 'rightLowerLeg',
  rightLowerLeg: 'rightFoot',
};

/** The part of the files' VRM extension that is read here. */
type VrmExtension = {
  readonly humanoid?: { readonly humanBones?: readonly { readonly bone: string; readonly node: number }[] };
  readonly blendShapeMaster?: {
    readonly blendShapeGroups?: readonly {
      readonly presetName?: string;
      readonly binds?: readonly { readonly mesh: number; readonly index: number; readonly weight: number }[];
    }[];
  };
};

type BoneRest = {
  /** Index in the model's list of nodes. */
  readonly index: number;
  readonly local: Quaternion;
  readonly parentWorld: Quaternion;
  /** Direction that the bone points in, in the model's coordinates. */
  readonly dir: Vector3;
};

/**
 * An avatar model at its real height, standing on the floor. It is measured once for all bodies made
 * from it. Lengths in metres.
 */
export type VrmRig = {
  readonly scene: Object3D;
  readonly rest: ReadonlyMap<HumanoidBone, BoneRest>;
  readonly blink: readonly { readonly index: number; readonly morph: number; readonly weight: number }[];
  readonly height: number;
  readonly hipY: number;
  readonly thigh: number;
  readonly shin: number;
  /** Indexes of the hands in the model's list of nodes. */
  readonly hand: number;
  readonly leftHand: number;
  readonly armReach: number;
  readonly shoulderSpan: number;
  /** How far the belly is in front of the shoulders. */
  readonly front: number;
  /** How far the back is behind the middle. */
  readonly back: number;
  /** How much further out the hips or a coat are than the shoulders. */
  readonly side: number;
  /** Direction of a forearm that rests on the lap: outwards, upwards and forwards. */
  readonly toLap: Vector3;
};

const getPosition = (node: Object3D) => node.getWorldPosition(new Vector3());
const getDistance = (from: Object3D, to: Object3D) => getPosition(from).distanceTo(getPosition(to));

/** Finds the model's nodes by the joint names that all files of this format use. */
export function findHumanoidNodes(
  file: GLTF,
  nodes: readonly Object3D[],
  associations: GLTF['parser']['associations'],
): ReadonlyMap<string, Object3D> {
  const numbered = new Map(nodes.map(node => [associations.get(node)?.nodes, node]));
  const vrm: VrmExtension | undefined = file.userData.gltfExtensions?.VRM;
  const bones = vrm?.humanoid?.humanBones ?? [];
  return new Map(
    bones.flatMap(({ bone, node }) => {
      const found = numbered.get(node);
      return found ? [[bone, found]] : [];
    }),
  );
}

/**
 * Distances from the middle between which the back is measured, in metres. People lie on this part: anything right in the
 * middle sinks into the bed.
 */
const SPINE = { from: 0.035, to: 0.07 } as const;

/**
 * Measures how far the trunk reaches forwards, backwards and to the side between two heights. The model must be in
 * its rest pose and face -z.
 */
function trunkSize(
  nodes: readonly Object3D[],
  trunk: readonly Object3D[],
  [low, high]: readonly [number, number],
): { readonly front: number; readonly back: number; readonly side: number } {
  let front = 0;
  let back = 0;
  let side = 0;
  const at = new Vector3();
  for (const mesh of nodes) {
    if (!(mesh instanceof SkinnedMesh)) continue;
    const { position, skinIndex } = mesh.geometry.attributes;
    if (!position || !skinIndex) continue;
    const isTrunk = mesh.skeleton.bones.map(bone => trunk.includes(bone));
    for (let vertex = 0; vertex < position.count; vertex += 1) {
      if (!isTrunk[skinIndex.getX(vertex)]) continue;
      at.fromBufferAttribute(position, vertex).applyMatrix4(mesh.matrixWorld);
      if (at.y < low || at.y > high) continue;
      front = Math.max(front, -at.z);
      const aside = Math.abs(at.x);
      if (aside > SPINE.from && aside < SPINE.to) back = Math.max(back, at.z);
      // Skip wings and tails, which start further back.
      if (at.z < 0.04) side = Math.max(side, Math.abs(at.x));
    }
  }
  return { front, back, side };
}

/** Height of a resting hand above the hips: as a fraction of the body's height or, on a coat, in thigh thicknesses. */
const LAP = 0.052;
const COAT_ON_LAP = 1.5;

type Arm = {
  /** How much further out and higher the shoulder is than a hand on the thigh. */
  readonly aside: number;
  readonly above: number;
  readonly upper: number;
  readonly fore: number;
};

/** Returns the direction of a forearm whose hand rests on the lap. Short arms only reach towards it. */
function forearmToLap({ aside, above, upper, fore }: Arm): Vector3 {
  const { x, y } = new Vector3().copy(OVER_LAP).setLength(upper);
  const out = MathUtils.clamp(-(aside + x) / fore, -0.5, 0);
  const up = MathUtils.clamp(-(above + y) / fore, -0.8, 0.5);
  return new Vector3(out, up, Math.sqrt(1 - out ** 2 - up ** 2));
}

/** Scales a model to its height, stands it on the floor and measures it. */
export function analyseVrmRig(
  file: GLTF,
  height: number,
  scene: Object3D = file.scene,
  associations: GLTF['parser']['associations'] = file.parser.associations,
): VrmRig {
  const bones = findHumanoidNodes(file, getNodes(scene), associations);
  const bone = (name: string): Object3D => {
    const found = bones.get(name);
    if (!found) throw new Error('Avatar is missing humanoid bones.');
    return found;
  };
  for (const name of HUMANOID_BONES) if (!OPTIONAL_BONES.includes(name)) bone(name);

  const vrm: VrmExtension | undefined = file.userData.gltfExtensions?.VRM;
  const blinks = vrm?.blendShapeMaster?.blendShapeGroups?.filter(({ presetName }) => presetName === 'blink');
  const binds = blinks?.flatMap(group => group.binds ?? []) ?? [];
  const { box } = joinMeshes(scene, {
    roughness: 0.9,
    getClosingMorph: mesh =>
      binds.find(
        bind =>
          associations.get(mesh)?.meshes === bind.mesh &&
          bind.index < (mesh.morphTargetInfluences?.length ?? 0),
      )?.index,
  });
  const nodes = getNodes(scene);
  const weight = Math.min(1, (binds[0]?.weight ?? 100) / 100);
  const blink = nodes.flatMap((node, index) =>
    node instanceof Mesh && node.morphTargetInfluences ? [{ index, morph: 0, weight }] : [],
  );

  scene.updateMatrixWorld(true);
  const scale = height / Math.max(0.1, box.max.y - box.min.y);
  scene.scale.multiplyScalar(scale);
  scene.position.y = (scene.position.y - box.min.y) * scale;
  scene.updateMatrixWorld(true);

  const rest = new Map<HumanoidBone, BoneRest>();
  for (const name of HUMANOID_BONES) {
    const node = bones.get(name);
    if (!node) continue;
    const child = bones.get(BONE_CHILDREN[name] ?? '');
    rest.set(name, {
      index: nodes.indexOf(node),
      local: node.quaternion.clone(),
      parentWorld: node.parent?.getWorldQuaternion(new Quaternion()) ?? new Quaternion(),
      dir: child ? getPosition(child).sub(getPosition(node)).normalize() : new Vector3(0, 1, 0),
    });
  }

  const arms = (['left', 'right'] as const).map(side => {
    const lower = bone(`${side}LowerArm`);
    const hand = bones.get(`${side}Hand`) ?? lower;
    return {
      hand: nodes.indexOf(hand),
      reach: getDistance(bone(`${side}UpperArm`), lower) + getDistance(lower, hand),
    };
  });
  const armReach = Math.min(...arms.map(({ reach }) => reach));
  const shoulders = getPosition(bone('leftUpperArm'));
  const trunk = ['hips', 'spine', 'chest'].flatMap(name => bones.get(name) ?? []);
  const { front, back, side } = trunkSize(nodes, trunk, [
    shoulders.y - 1.15 * armReach,
    shoulders.y - 0.2 * armReach,
  ]);
  const hip = getPosition(bone('leftUpperLeg'));
  const thigh = getDistance(bone('leftUpperLeg'), bone('leftLowerLeg'));
  const hem = scene.getObjectByName('J_Bip_L_FrontHem');
  const lap = hem && !hem.userData.lap ? COAT_ON_LAP * (getPosition(hem).y - hip.y) : LAP * height;
  return {
    scene,
    rest,
    blink,
    height,
    hipY: getPosition(bone('leftUpperLeg')).y,
    thigh,
    shin: getDistance(bone('leftLowerLeg'), bones.get('leftFoot') ?? bone('leftLowerLeg')),
    leftHand: arms[0]?.hand ?? 0,
    hand: arms[1]?.hand ?? 0,
    armReach,
    shoulderSpan: getDistance(bone('leftUpperArm'), bone('rightUpperArm')),
    front: front + shoulders.z,
    back,
    side: side - Math.abs(shoulders.x),
    // If the belly covers the lap, the hands rest on the belly.
    toLap:
      thigh < front
        ? new Vector3(0.08, -0.35, 1)
        : forearmToLap({
            aside: Math.abs(shoulders.x) - Math.abs(hip.x),
            above: shoulders.y - hip.y - lap,
            upper: getDistance(bone('leftUpperArm'), bone('leftLowerArm')),
            fore: getDistance(bone('leftLowerArm'), bones.get('leftHand') ?? bone('leftLowerArm')),
          }),
  };
}
