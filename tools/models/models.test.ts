/*
 * Loads finished GLB models from the asset folder and checks that their skeletons, materials,
 * sizes and clips match the listed outfits, looks and numbers. Small helpers flatten the scene
 * into nodes, names and boxes, and each group of tests builds on them. Gait checks pose a model
 * moment by moment and measure how one vertex of the sole travels, which changes the pose of the
 * scene they are given. Avatar checks also read the raw glTF JSON, because their bones and blink
 * shapes are listed there by index.
 */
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
import { CLASSIC_OUTFITS, STYLIZED_LOOKS } from '#rules/appearance/bodies.ts';

const folder = resolve(import.meta.dirname, '../../assets/lounge');
async function load(file: string): Promise<GLTF> {
  const { buffer, byteOffset, byteLength } = readFileSync(resolve(folder, `${file}.glb`));
  // A Node buffer can be a window into a larger shared block of memory, so exactly this file's
  // bytes are copied out before parsing.
  return new GLTFLoader().parseAsync(buffer.slice(byteOffset, byteOffset + byteLength) as ArrayBuffer, '');
}

function getNodes(root: Object3D): Object3D[] {
  const found: Object3D[] = [];
  root.traverse(node => found.push(node));
  return found;
}
/**
 * The loader makes a separate mesh for each primitive, so `material` can be typed as a single
 * material instead of an array.
 */
const isMesh = (node: Object3D): node is Mesh<Mesh['geometry'], Material> => 'isMesh' in node;
const getMaterialNames = (root: Object3D) =>
  getNodes(root)
    .filter(isMesh)
    .map(mesh => mesh.material.name);
const getBoneNames = (root: Object3D) =>
  getNodes(root)
    .filter(node => node instanceof Bone)
    .map(bone => bone.name);
/**
 * The second argument measures the vertices themselves, so the box fits the mesh closely instead
 * of enclosing rotated boxes.
 */
const getBox = (root: Object3D) => new Box3().setFromObject(root, true);

/** Finds the lowest vertex that follows a bone. Returns a function that returns its current position. */
function findLowest(root: Object3D, bone: Object3D): () => Vector3 {
  // The infinite height lets the first matching vertex win. If no vertex follows the bone, it
  // stays infinite, never counts as on the ground, and the measured speed is 0.
  let found = () => new Vector3(0, Infinity, 0);
  for (const mesh of getNodes(root)) {
    if (!(mesh instanceof SkinnedMesh)) continue;
    // For a mesh that doesn't use this bone, the index is -1, which no vertex can refer to, so the
    // mesh adds nothing.
    const joint = mesh.skeleton.bones.indexOf(bone as Bone);
    const { skinIndex, skinWeight, position } = mesh.geometry.attributes;
    for (let i = 0; i < (position?.count ?? 0); i++) {
      // Only the first of a vertex's bone slots is read. A vertex counts when that slot holds this
      // bone with at least half of the weight.
      if (skinIndex?.getX(i) !== joint || (skinWeight?.getX(i) ?? 0) < 0.5) continue;
      // The position is worked out again on each call, so the same vertex can be followed after
      // the pose changes. World matrices must be up to date by then.
      const getPosition = () => mesh.getVertexPosition(i, new Vector3()).applyMatrix4(mesh.matrixWorld);
      if (getPosition().y < found().y) found = getPosition;
    }
  }
  return found;
}

/**
 * Follows a foot through a clip. Returns how fast its sole moves back while it is on the ground, how long that
 * takes, and how deep it sinks.
 */
function followFoot({ scene, animations }: GLTF, clipName: string, footName: string) {
  const clip = animations.find(({ name }) => name === clipName);
  const foot = scene.getObjectByName(footName);
  if (!clip || !foot) throw new Error(`No ${clipName} for ${footName}.`);
  const mixer = new AnimationMixer(scene);
  const action = mixer.clipAction(clip).play();
  const MOMENTS = 48;
  const show = (moment: number) => {
    // Setting the time directly and updating by 0 shows an exact moment without playing on. The
    // world matrices are refreshed because vertex positions are read from them straight
    // afterwards.
    action.time = (clip.duration * moment) / MOMENTS;
    mixer.update(0);
    scene.updateMatrixWorld(true);
  };
  // Heights below 0.7% of the model's height count as touching the ground: about 13 mm for a
  // person of 1.8 m.
  const ground = getBox(scene).max.y * 0.007;
  const heights: number[] = [];
  const speeds: number[] = [];
  for (let moment = 0; moment < MOMENTS; moment++) {
    show(moment);
    // The lowest vertex is chosen afresh at each moment, because contact can move from heel to
    // toes. Within one step the same vertex is compared, so that a change of vertex isn't taken
    // for movement.
    const sole = findLowest(scene, foot);
    const before = sole();
    heights.push(before.y);
    show(moment + 1);
    // Both ends of the step must be on the ground, which leaves out landing and lifting off. In a
    // clip of 0.7 s, a move of 0.04375 m in one of 48 steps gives 0.04375 * 48 / 0.7 = 3 m/s.
    if (before.y < ground && sole().y < ground)
      speeds.push((before.distanceTo(sole()) * MOMENTS) / clip.duration);
  }
  // Stopping gives the bones back the values from before the clip, which matters because callers
  // pass the same model again for the next foot or clip.
  mixer.stopAllAction();
  // Sorted by number so that the middle entry is the median, which a few uneven steps hardly
  // affect.
  speeds.sort((a, b) => a - b);
  return {
    speed: speeds[Math.floor(speeds.length / 2)] ?? 0,
    standing: speeds.length / MOMENTS,
    deepest: Math.min(...heights),
  };
}

const LIMBS = ['UpperArm', 'LowerArm', 'Wrist', 'UpperLeg', 'LowerLeg', 'Foot'];

describe('people with exchangeable parts', () => {
  for (const [body, outfits] of Object.entries(CLASSIC_OUTFITS)) {
    it.each([...outfits])(`$file fits every ${body} body`, async ({ file, hairMaterials }) => {
      const { scene } = await load(`characters/${file}`);
      const armature = scene.getObjectByName('CharacterArmature');
      // The armature holds both the root of the skeleton and the body parts, so whatever isn't a
      // bone is a part.
      const parts = armature?.children.filter(child => !(child instanceof Bone)) ?? [];
      const part = (name: string) => parts.find(child => child.name.endsWith(`_${name}`)) ?? scene;

      // Everything up to the last underscore is dropped, and sorting makes the order in the file
      // irrelevant. An extra or missing part fails the test.
      expect(parts.map(child => child.name.replace(/^.*_/, '')).sort()).toEqual([
        'Body',
        'Feet',
        'Head',
        'Legs',
      ]);
      expect(getBoneNames(scene)).toEqual(
        expect.arrayContaining(['Head', 'Chest', ...LIMBS.flatMap(limb => [`${limb}L`, `${limb}R`])]),
      );
      expect(getMaterialNames(part('Head'))).toEqual(expect.arrayContaining(['Skin', ...hairMaterials]));
      // Each garment needs at least one material besides skin, even if it also shows some skin.
      for (const name of ['Body', 'Legs', 'Feet'])
        expect(getMaterialNames(part(name)).filter(material => !material.startsWith('Skin'))).not.toEqual([]);

      const { min, max } = getBox(scene);
      expect(min.y).toBeCloseTo(0, 2);
      expect(max.y).toBeGreaterThan(1.75);
      expect(max.y).toBeLessThan(1.95);
      const hips = scene.getObjectByName('UpperLegL')?.getWorldPosition(new Vector3());
      // The two bodies have different hip heights, and every outfit must match its own body to
      // within half a millimetre.
      expect(hips?.y).toBeCloseTo(body === 'masculine' ? 0.87 : 0.96, 3);
      // The left side is at +x here, unlike in the avatars, where it is at -x.
      expect(hips?.x).toBeGreaterThan(0);
    });

    it(`the ${body} base has clips for standing, walking without sliding feet, and waving`, async () => {
      const model = await load(`characters/${outfits[0]?.file}`);
      expect(model.animations.map(({ name }) => name)).toEqual(['Idle', 'Walk', 'Wave']);
      const keyed = model.animations.map(clip => clip.tracks.map(track => track.name));
      // One distinct list means that all clips key the same tracks in the same order, so no clip
      // leaves out a bone that another one moves.
      expect(new Set(keyed.map(names => names.join())).size).toBe(1);

      for (const foot of ['FootL', 'FootR']) {
        const { speed, standing, deepest } = followFoot(model, 'Walk', foot);
        // With 0 digits, the speed may differ from 3 m/s by less than 0.5.
        expect(speed).toBeCloseTo(3, 0);
        // At least 10 of the 48 steps must be on the ground, since 9 / 48 is below 0.2.
        expect(standing).toBeGreaterThan(0.2);
        expect(deepest).toBeGreaterThan(-0.03);
      }
    });
  }
});

/** Reads the bones and the blink of an avatar. */
function readAvatar({ userData, parser }: GLTF) {
  const { humanoid, blendShapeMaster } = userData.gltfExtensions.VRM as {
    humanoid: { humanBones: { bone: string; node: number }[] };
    blendShapeMaster: {
      blendShapeGroups: { presetName: string; binds: { mesh: number; index: number }[] }[];
    };
  };
  // The extension refers to nodes by their index in the file, so names come from the raw JSON.
  // They lead to scene objects only if the loader kept them unchanged.
  const nodeNames: string[] = parser.json.nodes.map((node: { name: string }) => node.name);
  return {
    bones: new Map(humanoid.humanBones.map(({ bone, node }) => [bone, nodeNames[node] ?? ''])),
    blink: blendShapeMaster.blendShapeGroups.find(({ presetName }) => presetName === 'blink')?.binds ?? [],
  };
}
/**
 * If nothing is found, x is NaN while y and z are 0, so comparisons of x and distances fail
 * instead of passing by chance.
 */
const getPosition = (root: Object3D, name = '') =>
  root.getObjectByName(name)?.getWorldPosition(new Vector3()) ?? new Vector3(Number.NaN);

const HUMANOID = [
  ...['hips', 'spine', 'chest', 'neck', 'head'],
  ...['left', 'right'].flatMap(side =>
    ['UpperArm', 'LowerArm', 'Hand', 'UpperLeg', 'LowerLeg', 'Foot'].map(part => side + part),
  ),
];
/** Checks that an avatar faces -z with its left at -x, stands on the floor and can blink. */
async function expectAvatar(file: string): Promise<GLTF> {
  const model = await load(`characters/avatars/${file}`);
  const { bones, blink } = readAvatar(model);
  expect([...bones.keys()].sort()).toEqual([...HUMANOID].sort());
  for (const name of bones.values()) expect(model.scene.getObjectByName(name)).toBeInstanceOf(Bone);
  expect(getPosition(model.scene, bones.get('leftUpperArm')).x).toBeLessThan(0);
  expect(getBox(model.scene).min.y).toBeCloseTo(0, 2);
  // An avatar without a blink passes this loop, so a test that requires one must also check that
  // the list isn't empty.
  for (const { mesh, index } of blink)
    expect(model.parser.json.meshes[mesh].primitives[0].targets[index]).toBeDefined();
  return model;
}

describe('people whose clothes are cut and combined', () => {
  /** Returns the vertices of a garment, and its open edges. */
  function getGarment(root: Object3D, material: string) {
    const found = getNodes(root)
      .filter(isMesh)
      .filter(mesh => mesh.material.name.includes(material));
    const [mesh] = found;
    // Measuring just one of several meshes would give wrong heights and edges, so anything but a
    // single match stops the test.
    if (!mesh || found.length > 1) throw new Error(`${material} must be one mesh, not ${found.length}.`);
    const { position } = mesh.geometry.attributes;
    const index = mesh.geometry.getIndex()?.array ?? [];
    const uses = new Map<string, number>();
    index.forEach((a, i) => {
      // Pairs each corner with the next one in its triangle, and the last with the first: 3 with
      // 4, 4 with 5, 5 with 3.
      const b = index[i % 3 === 2 ? i - 2 : i + 1] ?? 0;
      // Neighbouring triangles may run along a shared edge in opposite directions. With the
      // smaller index first, 7 to 3 and 3 to 7 both count as "3,7".
      const edge = [Math.min(a, b), Math.max(a, b)].join();
      uses.set(edge, (uses.get(edge) ?? 0) + 1);
    });
    // These are the stored positions, without bones or node transforms, yet the tests compare them
    // with world heights.
    const getVertex = (i: number) =>
      position ? new Vector3().fromBufferAttribute(position, i) : new Vector3();
    // An edge used by a single triangle is a border. Seams where vertices are duplicated also
    // count, because edges are matched by index and not by position.
    const open = [...uses].filter(([, count]) => count === 1).map(([edge]) => edge.split(',').map(Number));
    return {
      vertices: Array.from({ length: position?.count ?? 0 }, (_, i) => getVertex(i)),
      open: open.map(edge => edge.map(getVertex)),
    };
  }
  const getHeights = (vertices: readonly Vector3[]) => vertices.map(({ y }) => y);

  it.each([
    { file: 'studio-male', hips: 1.008 },
    { file: 'studio-female', hips: 0.95 },
  ])('$file has the skeleton that exchangeable clothes are made for', async ({ file, hips }) => {
    const { scene } = await expectAvatar(file);
    expect(getPosition(scene, 'J_Bip_C_Hips').y).toBeCloseTo(hips, 3);
    const neck = getPosition(scene, 'J_Bip_C_Neck').y;
    expect(neck - hips).toBeCloseTo(0.417, 3);
    expect(getPosition(scene, 'J_Bip_L_UpperLeg').x).toBeLessThan(0);
    expect(getPosition(scene, 'J_Bip_R_UpperLeg').x).toBeGreaterThan(0);
    for (const slot of ['SKIN', 'HAIR', 'EyeIris', 'Tops', 'Shoes'])
      expect(getMaterialNames(scene).filter(name => name.includes(slot))).toHaveLength(1);
    // Below the chin, the neck has to fit through the narrowest collar.
    const skin = getGarment(scene, 'SKIN').vertices.filter(
      ({ x, y }) => y > neck - 0.022 && y < neck - 0.01 && Math.abs(x) < 0.2,
    );
    // Without this check, an empty band would pass the next one, because the maximum of nothing is
    // -Infinity.
    expect(skin.length).toBeGreaterThan(0);
    expect(Math.max(...skin.map(({ x }) => Math.abs(x)))).toBeLessThanOrEqual(0.05);
  });

  it('clothes have edges where the client cuts them', async () => {
    const male = await load('characters/avatars/studio-male');
    const female = await load('characters/avatars/studio-female');
    const neck = getPosition(male.scene, 'J_Bip_C_Neck').y;

    const top = getGarment(male.scene, 'Tops');
    // Both ends must lie close to the neck, which keeps the borders at the hem and the sleeves out
    // of the count.
    const collar = top.open.filter(edge => edge.every(({ x, y }) => y > neck - 0.08 && Math.abs(x) < 0.14));
    expect(collar.length).toBeGreaterThan(20);
    expect(Math.min(...getHeights(top.vertices))).toBeLessThan(0.99);

    const trousers = getGarment(male.scene, 'Bottoms');
    // A cut needs a ring of vertices at its height. The small tolerance is there because positions
    // are stored with less precision than these numbers.
    for (const edge of [0.625, 0.365])
      expect(getHeights(trousers.vertices).filter(y => Math.abs(y - edge) < 1e-5).length).toBeGreaterThan(20);
    // The trousers reach up to 1.04 and the top reaches below 0.99, so they overlap by about 5 cm.
    expect(Math.max(...getHeights(trousers.vertices))).toBeCloseTo(1.04, 3);
    // The legs must end below the top of the shoes, so that no gap shows between them.
    expect(Math.min(...getHeights(trousers.vertices))).toBeLessThan(
      Math.max(...getHeights(getGarment(male.scene, 'Shoes').vertices)),
    );

    const skirt = getGarment(female.scene, 'Tops');
    expect(getHeights(skirt.vertices).filter(y => Math.abs(y - 0.969) < 1e-5).length).toBeGreaterThan(20);
  });
});

describe('people who always wear the same clothes', () => {
  it.each([...STYLIZED_LOOKS.cute, ...STYLIZED_LOOKS.anime])(
    '$label ($file) is as tall as listed and can blink',
    async ({ file, height }) => {
      const model = await expectAvatar(file);
      const { bones, blink } = readAvatar(model);
      expect(getBox(model.scene).max.y).toBeCloseTo(height, 1);
      expect(blink).not.toEqual([]);
      // Thighs and shins of the same length keep the feet on the floor when crouching.
      const [hip, knee, foot] = ['Upper', 'Lower', ''].map(part =>
        getPosition(model.scene, bones.get(part ? `left${part}Leg` : 'leftFoot')),
      );
      // The ratio may differ from 1 by less than 0.05. The checks before it satisfy the compiler,
      // as destructured entries may be undefined.
      expect(hip && knee && foot && hip.distanceTo(knee) / knee.distanceTo(foot)).toBeCloseTo(1, 1);
    },
  );
});

describe('pets', () => {
  const HOUND = ['L', 'R'].flatMap(side => [
    ...[`FrontUpperLeg${side}`, `FrontLowerLeg${side}`, `IKFrontLeg${side}`],
    ...[`BackLeg${side}`, `BackUpperLeg${side}`, `BackLowerLeg${side}`, `IKBackLeg${side}`],
  ]);
  // Shared by the dog and the fox. One front paw and the opposite back paw stand for all four.
  const hound = { coat: 'Main', bones: ['Back', ...HOUND], paws: ['FrontLowerLegL', 'BackLowerLegR'] };
  it.each([
    {
      file: 'cat',
      height: 0.29,
      coat: 'Grey',
      idle: 'CatArmature|Idle',
      speeds: { 'CatArmature|Walking': 0.4, 'CatArmature|Running': 1.8 },
      bones: ['Bone', ...Array.from({ length: 17 }, (_, i) => `Bone${String(i + 3).padStart(3, '0')}`)],
      paws: ['Bone016', 'Bone019', 'Bone010', 'Bone013'],
    },
    { file: 'dog', height: 0.35, idle: 'Idle', speeds: { Walk: 0.45, Gallop: 1.4 }, ...hound },
    { file: 'fox', height: 0.34, idle: 'Idle', speeds: { Walk: 0.45, Gallop: 1.8 }, ...hound },
    {
      file: 'rabbit',
      height: 0.24,
      coat: 'Fur',
      idle: 'Armature|Basic',
      speeds: { 'Armature|Running': 1.5 },
      bones: [
        'Hips',
        ...['L', 'R'].flatMap(side => [
          ...[`FrontUpLeg_${side}`, `FrontLeg_${side}`, `FrontPaw_${side}`],
          ...[`BackUpLeg_${side}`, `BackLeg_${side}`, `BackLeg_${side}001`, `BackPaw_${side}`],
        ]),
      ],
      paws: ['FrontPaw_L', 'FrontPaw_R', 'BackPaw_L', 'BackPaw_R'],
    },
  ])(
    '$file stands on the floor, and its paws move back as fast as it moves forward',
    async ({ file, height, coat, idle, speeds, bones, paws }) => {
      const model = await load(`pets/${file}`);
      const { scene, animations } = model;
      expect(getBoneNames(scene)).toEqual(expect.arrayContaining(bones));
      expect(getMaterialNames(scene)).toContain(coat);
      // Order counts: the idle clip comes first, then the moving clips in the order in which
      // `speeds` lists them.
      expect(animations.map(({ name }) => name)).toEqual([idle, ...Object.keys(speeds)]);
      const { min, max } = getBox(scene);
      expect(min.y).toBeCloseTo(0, 3);
      expect(max.y).toBeCloseTo(height, 2);

      for (const [clip, listed] of Object.entries(speeds))
        for (const paw of paws) {
          const { speed, deepest } = followFoot(model, clip, paw);
          // Paws may be up to 25% off: for a listed 0.45 m/s, between 0.3375 and 0.5625. The
          // message names clip and paw, which the loops would otherwise hide.
          expect(speed / listed, `${clip} ${paw}`).toBeGreaterThan(0.75);
          expect(speed / listed, `${clip} ${paw}`).toBeLessThan(1.25);
          expect(deepest, `${clip} ${paw}`).toBeGreaterThan(-0.017);
        }
    },
  );

  it('the cat faces +x and is as long as its painted face requires', async () => {
    const { scene } = await load('pets/cat');
    const { min, max } = getBox(scene);
    expect(max.x - min.x).toBeCloseTo(0.356, 2);
    // Facing is judged from two bones: `Bone003` must lie further along +x than `Bone`.
    expect(getPosition(scene, 'Bone003').x).toBeGreaterThan(getPosition(scene, 'Bone').x);
  });
});
