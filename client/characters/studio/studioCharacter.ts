import {
  Bone,
  Box3,
  DoubleSide,
  type Material,
  MeshStandardMaterial,
  type Object3D,
  Quaternion,
  Skeleton,
  SkinnedMesh,
  Vector3,
} from 'three';
import type { GLTF } from 'three/addons/loaders/GLTFLoader.js';
import type { CharacterAppearance } from '#contract/people/character.ts';
import { bonesIn, materialsOf, meshesIn, nodesIn } from '#scene/models.ts';
import { type AttachFrames, headFrames, torsoFrame } from '../accessories/attachFrames.ts';
import type { Dress } from '../accessories/dress.ts';
import { type FittingRoom, prepareFittedAvatar } from '../avatars/fittedAvatar.ts';
import { humanoidNodes } from '../avatars/vrmRig.ts';
import type { CharacterBody } from '../body/characterBody.ts';
import type { MotionStyles } from '../body/limbPoses.ts';
import { setWorldPlace } from '../body/turnBones.ts';
import { type Cloth, clothOf, geometryOf, pointsOf } from './cloth.ts';
import {
  cutAhead,
  type Garment,
  garmentsFor,
  SKIRT_BONES,
  type StudioSlot,
  studioSlotOf,
  stylesOf,
} from './garments.ts';
import { addJacketPattern } from './jacketPattern.ts';
import { type Landmarks, landmarksOf, shapeStudioBody } from './studioBody.ts';

/** How much of a thigh's turn the skirt over it takes. */
const SKIRT_SHARE = 0.7;
const UNTURNED = new Quaternion();

/** The models that all clothes are cut from. */
export const STUDIO_BASES = { male: 'avatars/studio-male', female: 'avatars/studio-female' } as const;

/** These heads are all of one size; a taller body only scales them. */
const framesAt = (scale: number): AttachFrames =>
  headFrames({
    middle: 0.082 * scale,
    radius: 0.128 * scale,
    cover: 1.09,
    apart: 0.336,
    eyes: -0.17,
    back: torsoFrame({ radius: 0.175 * scale, high: 1.35, collar: 0.085 * scale }),
  });

type Models = ReadonlyMap<string, GLTF>;

function basesOf(models: Models) {
  const modelOf = (file: string) => {
    const model = models.get(file);
    if (!model) throw new Error(`Missing character model: ${file}`);
    return model;
  };
  return { male: modelOf(STUDIO_BASES.male), female: modelOf(STUDIO_BASES.female) };
}

/** Makes building this character short, so that nobody who is typing notices. */
export function prepareStudioCharacter(models: Models, appearance: CharacterAppearance): Promise<void> {
  const { male, female } = basesOf(models);
  const isFeminine = appearance.body === 'feminine';
  const base = isFeminine ? female : male;
  return cutAhead({
    male: male.scene,
    female: female.scene,
    wearer: base.scene,
    isFeminine,
    body: landmarksOf(humanoidNodes(base, nodesIn(base.scene), base.parser.associations)),
    styles: stylesOf(appearance),
  });
}

type StudioOptions = {
  readonly models: Models;
  readonly appearance: CharacterAppearance;
  readonly styles: MotionStyles;
  readonly dress: Dress;
};

/** Somebody in clothes and proportions of their own choice. */
export function buildStudioCharacter({
  models,
  appearance,
  styles: motion,
  dress,
}: StudioOptions): CharacterBody {
  const { male, female } = basesOf(models);
  const styles = stylesOf(appearance);
  const isFeminine = appearance.body === 'feminine';
  const skirt: { readonly bone: Object3D; readonly thigh: Object3D; readonly rest: Quaternion }[] = [];
  let fitted: Object3D | null = null;

  function tailor({ model, bones }: FittingRoom): void {
    fitted = model;
    const body = landmarksOf(bones);
    const bareSkin = removeClothes(model);
    const garments = garmentsFor({
      male: male.scene,
      female: female.scene,
      wearer: model,
      isFeminine,
      body,
      styles,
    });
    const skin = bareSkin.map(
      (source): Garment => ({
        slot: 'skin',
        source,
        cloth: visibleSkin(clothOf(source), { garments, body, isInTrousers: styles.bottom === 'Trousers' }),
      }),
    );

    const skeletonBones = [...(bareSkin[0]?.skeleton.bones ?? [])];
    if (styles.bottom === 'Skirt')
      for (const side of ['left', 'right'] as const) {
        const thigh = bones.get(`${side}UpperLeg`);
        if (!thigh?.parent)
          throw new Error(`Anime skirt is missing its ${side === 'left' ? 'L' : 'R'} thigh anchor.`);
        const bone = new Bone();
        bone.name = SKIRT_BONES[side];
        bone.position.copy(thigh.position);
        bone.quaternion.copy(thigh.quaternion);
        thigh.parent.add(bone);
        skeletonBones.push(bone);
        skirt.push({ bone, thigh, rest: thigh.quaternion.clone() });
      }
    shapeBones(model, at => shapeStudioBody(at, body, appearance));

    const materialOf = (source: Material, slot: StudioSlot) => {
      const material = slotMaterial(source, slot, appearance);
      if (slot === 'top' && styles.top === 'Jacket') addJacketPattern(material, body.hips);
      return material;
    };
    const skeleton = new Skeleton(skeletonBones);
    const names = skeletonBones.map(({ name }) => name);
    for (const mesh of meshesIn(model)) {
      const slot = studioSlotOf(mesh);
      const [source] = materialsOf(mesh);
      if (source) mesh.material = materialOf(source, slot);
      mesh.name = `anime-${slot}`;
      if (!(mesh instanceof SkinnedMesh)) continue;
      mesh.skeleton.dispose();
      mesh.bind(skeleton, mesh.matrixWorld);
    }
    for (const { slot, source, cloth } of [...skin, ...garments]) {
      const geometry = geometryOf(cloth, names, at => shapeStudioBody(at, body, appearance));
      const [material] = materialsOf(source);
      if (!material) continue;
      const mesh = new SkinnedMesh(geometry, materialOf(material, slot));
      mesh.name = `anime-${slot}`;
      model.add(mesh);
      mesh.bind(skeleton);
    }
  }

  const avatar = prepareFittedAvatar({
    file: isFeminine ? female : male,
    height: appearance.height / 100,
    tailor,
    styles: motion,
    dress: worn => dress({ ...worn, frames: framesAt(fitted?.scale.x ?? 1) }),
  });
  if (skirt.length === 0) return avatar;

  const swinging = skirt.map(({ bone, thigh, rest }) => ({ bone, thigh, rest, back: rest.clone().invert() }));
  const turn = new Quaternion();
  const animate: CharacterBody['animate'] = (pose, step) => {
    avatar.animate(pose, step);
    for (const { bone, thigh, rest, back } of swinging) {
      turn
        .copy(back)
        .multiply(thigh.quaternion)
        .slerp(UNTURNED, 1 - SKIRT_SHARE);
      bone.quaternion.copy(rest).multiply(turn);
    }
  };
  animate('idle', 0);
  return { ...avatar, animate };
}

/** Leaves a face without a body, and gives the skin that was taken off it. */
function removeClothes(model: Object3D): SkinnedMesh[] {
  const skin: SkinnedMesh[] = [];
  for (const mesh of meshesIn(model)) {
    const slot = studioSlotOf(mesh);
    if (slot === 'eyes' || slot === 'detail') continue;
    if (slot === 'skin' && mesh instanceof SkinnedMesh) skin.push(mesh);
    mesh.removeFromParent();
  }
  return skin;
}

type Clothing = {
  readonly garments: readonly Garment[];
  readonly body: Landmarks;
  readonly isInTrousers: boolean;
};

/** Skin under clothes would come through them when they bend. */
function visibleSkin(skin: Cloth, { garments, body, isInTrousers }: Clothing): Cloth {
  const boxOf = (slot: StudioSlot): Box3 => {
    const points = garments
      .filter(garment => garment.slot === slot)
      .flatMap(({ cloth }) => [...pointsOf(cloth)]);
    if (points.length === 0) throw new Error(`Anime outfit is missing anime-${slot}.`);
    return new Box3().setFromPoints(points.map(({ at }) => at));
  };
  const { hips, neck, unit, armLimit, thighTop } = body;
  const top = boxOf('top');
  const legLine = isInTrousers ? boxOf('bottom').min.y + 0.04 * unit : thighTop;
  const shoeTop = boxOf('shoes').max.y - 0.025 * unit;
  const isBare = ({ x, y }: Vector3) =>
    y > neck.y - 0.09 * unit || (Math.abs(x) > armLimit && y > hips + 0.12) || y < legLine;
  const isSeen = ({ x, y }: Vector3) =>
    y > shoeTop &&
    (y > neck.y - 0.045 * unit || y < legLine || x < top.min.x + 0.04 * unit || x > top.max.x - 0.04 * unit);
  return skin.filter(
    corners => corners.every(({ at }) => isBare(at)) && corners.some(({ at }) => isSeen(at)),
  );
}

/** Moves the joints to where a field has them. */
function shapeBones(model: Object3D, shape: (at: Vector3) => Vector3): void {
  model.updateMatrixWorld(true);
  const places = bonesIn(model).map(bone => ({ bone, place: shape(bone.getWorldPosition(new Vector3())) }));
  for (const { bone, place } of places) setWorldPlace(bone, place);
  model.updateMatrixWorld(true);
}

function slotMaterial(source: Material, slot: StudioSlot, appearance: CharacterAppearance): Material {
  const material = source.clone();
  material.name = `anime-${slot}`;
  if (slot === 'detail' || !(material instanceof MeshStandardMaterial)) return material;
  const colors = {
    skin: appearance.skinColor,
    hair: appearance.hairColor,
    eyes: appearance.eyeColor,
    top: appearance.topColor,
    bottom: appearance.bottomColor,
    shoes: appearance.shoeColor,
  };
  material.color.set(colors[slot]);
  if (slot === 'skin') material.color.multiplyScalar(1.08);
  // One sees into sleeves, hems and shafts.
  if (slot === 'top' || slot === 'bottom' || slot === 'shoes') material.side = DoubleSide;
  return material;
}
