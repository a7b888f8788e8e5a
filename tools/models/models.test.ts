import { readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import {
  AnimationMixer,
  Bone,
  Box3,
  type Material,
  type Mesh,
  type Object3D,
  SkinnedMesh,
  Vector3,
} from 'three';
import { type GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { describe, expect, it } from 'vitest';
import { CLASSIC_OUTFITS } from '#rules/appearance/models.ts';

const folder = resolve(import.meta.dirname, '../../assets/lounge');
async function load(file: string): Promise<GLTF> {
  const { buffer, byteOffset, byteLength } = readFileSync(resolve(folder, `${file}.glb`));
  return new GLTFLoader().parseAsync(buffer.slice(byteOffset, byteOffset + byteLength) as ArrayBuffer, '');
}

function nodes(root: Object3D): Object3D[] {
  const found: Object3D[] = [];
  root.traverse(node => found.push(node));
  return found;
}
const isMesh = (node: Object3D): node is Mesh<Mesh['geometry'], Material> => 'isMesh' in node;
const materials = (root: Object3D) =>
  nodes(root)
    .filter(isMesh)
    .map(mesh => mesh.material.name);
const boneNames = (root: Object3D) =>
  nodes(root)
    .filter(node => node instanceof Bone)
    .map(bone => bone.name);
const box = (root: Object3D) => new Box3().setFromObject(root, true);

/** The lowest corner of what hangs on a bone, as a function that says where it is now. */
function lowest(root: Object3D, bone: Object3D): () => Vector3 {
  let found = () => new Vector3(0, Infinity, 0);
  for (const mesh of nodes(root)) {
    if (!(mesh instanceof SkinnedMesh)) continue;
    const joint = mesh.skeleton.bones.indexOf(bone as Bone);
    const { skinIndex, skinWeight, position } = mesh.geometry.attributes;
    for (let i = 0; i < (position?.count ?? 0); i++) {
      if (skinIndex?.getX(i) !== joint || (skinWeight?.getX(i) ?? 0) < 0.5) continue;
      const place = () => mesh.getVertexPosition(i, new Vector3()).applyMatrix4(mesh.matrixWorld);
      if (place().y < found().y) found = place;
    }
  }
  return found;
}

/** Follows a foot through a clip: how fast its sole runs back while it stands, how long that is, and how deep it sinks. */
function tread({ scene, animations }: GLTF, clipName: string, footName: string) {
  const clip = animations.find(({ name }) => name === clipName);
  const foot = scene.getObjectByName(footName);
  if (!clip || !foot) throw new Error(`No ${clipName} for ${footName}.`);
  const mixer = new AnimationMixer(scene);
  const action = mixer.clipAction(clip).play();
  const MOMENTS = 48;
  const show = (moment: number) => {
    action.time = (clip.duration * moment) / MOMENTS;
    mixer.update(0);
    scene.updateMatrixWorld(true);
  };
  const heights: number[] = [];
  const speeds: number[] = [];
  for (let moment = 0; moment < MOMENTS; moment++) {
    show(moment);
    const sole = lowest(scene, foot);
    const before = sole();
    heights.push(before.y);
    show(moment + 1);
    if (before.y < 0.01 && sole().y < 0.01)
      speeds.push((before.distanceTo(sole()) * MOMENTS) / clip.duration);
  }
  mixer.stopAllAction();
  speeds.sort((a, b) => a - b);
  return {
    speed: speeds[Math.floor(speeds.length / 2)] ?? 0,
    standing: speeds.length / MOMENTS,
    deepest: Math.min(...heights),
  };
}

const LIMBS = ['UpperArm', 'LowerArm', 'Wrist', 'UpperLeg', 'LowerLeg', 'Foot'];

describe('people whose parts change places', () => {
  for (const [body, outfits] of Object.entries(CLASSIC_OUTFITS)) {
    it.each([...outfits])(`$file fits every ${body} body`, async ({ file, hairMaterials }) => {
      const { scene } = await load(`characters/${file}`);
      const armature = scene.getObjectByName('CharacterArmature');
      const parts = armature?.children.filter(child => !(child instanceof Bone)) ?? [];
      const part = (name: string) => parts.find(child => child.name.endsWith(`_${name}`)) ?? scene;

      expect(parts.map(child => child.name.replace(/^.*_/, '')).sort()).toEqual([
        'Body',
        'Feet',
        'Head',
        'Legs',
      ]);
      expect(boneNames(scene)).toEqual(
        expect.arrayContaining(['Head', 'Chest', ...LIMBS.flatMap(limb => [`${limb}L`, `${limb}R`])]),
      );
      expect(materials(part('Head'))).toEqual(expect.arrayContaining(['Skin', ...hairMaterials]));
      for (const name of ['Body', 'Legs', 'Feet'])
        expect(materials(part(name)).filter(material => !material.startsWith('Skin'))).not.toEqual([]);

      const { min, max } = box(scene);
      expect(min.y).toBeCloseTo(0, 2);
      expect(max.y).toBeGreaterThan(1.75);
      expect(max.y).toBeLessThan(1.95);
      const hips = scene.getObjectByName('UpperLegL')?.getWorldPosition(new Vector3());
      expect(hips?.y).toBeCloseTo(body === 'masculine' ? 0.87 : 0.96, 3);
      expect(hips?.x).toBeGreaterThan(0);
    });

    it(`the ${body} base stands, walks with planted feet and waves`, async () => {
      const model = await load(`characters/${outfits[0]?.file}`);
      expect(model.animations.map(({ name }) => name)).toEqual(['Idle', 'Walk', 'Wave']);
      const keyed = model.animations.map(clip => clip.tracks.map(track => track.name));
      expect(new Set(keyed.map(names => names.join())).size).toBe(1);

      for (const foot of ['FootL', 'FootR']) {
        const { speed, standing, deepest } = tread(model, 'Walk', foot);
        expect(speed).toBeCloseTo(3, 0);
        expect(standing).toBeGreaterThan(0.2);
        expect(deepest).toBeGreaterThan(-0.03);
      }
    });
  }
});
