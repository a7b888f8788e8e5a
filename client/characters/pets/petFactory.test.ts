/*
 * Builds pets through the factory, with canvases and model files supplied by helpers, and judges
 * them from outside: by their bounding boxes, material and vertex colours, and the geometries they
 * free. Pets are moved by calling `update` with fixed steps, so no test waits for real time to
 * pass. Only loading is asynchronous, and `loadPet` waits for it.
 */
import { Box3, BufferGeometry, type MeshStandardMaterial, Object3D, Vector3 } from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { beforeEach, expect, test, vi } from 'vitest';
import { setMotionPreference } from '#core/settings/motion.ts';
import { PETS, REALISTIC_PETS } from '#rules/appearance/extras.ts';
import { getMeshes } from '#scene/models.ts';
import type { PetModel, PetStep } from '../body/petModel.ts';
import { serveBlankCanvases, serveShippedModels } from '../testing/shippedModels.ts';
import { createPetFactory } from './petFactory.ts';

const COAT = '#f3c08a';
beforeEach(() => {
  // Must come first, since restoring after the helpers would also undo the spies they set up.
  vi.restoreAllMocks();
  serveBlankCanvases();
  serveShippedModels();
});

async function loadPet(kind: number, color = COAT): Promise<PetModel> {
  const pet = createPetFactory().build(kind, color);
  if (!pet) throw new Error('No pet.');
  // Pets built in code have no `ready`, and awaiting undefined simply goes on.
  await pet.ready;
  return pet;
}
function play(pet: PetModel, seconds: number, how: PetStep): void {
  for (let time = 0; time < seconds; time += 0.02) pet.update(0.02, how);
}
function getBox(object: Object3D): Box3 {
  // The box is measured in world space, so the matrices must be current. The precise mode visits
  // each vertex, which makes the pose of the bones count.
  object.updateMatrixWorld(true);
  return new Box3().setFromObject(object, true);
}

// The first entry means "no pet", and `at + 1` restores the index that slicing shifted.
test.each(PETS.slice(1).map((name, at) => ({ name, kind: at + 1 })))(
  'a $name stands on the floor, and is lower while it lies down',
  async ({ kind }) => {
    const pet = await loadPet(kind);
    // Pets built in code don't have this property, so false has to become undefined here.
    expect(pet.realistic).toBe(REALISTIC_PETS.has(kind) || undefined);
    play(pet, 0.5, { moving: false });
    const standing = getBox(pet.object);
    expect(standing.min.y).toBeCloseTo(0, 1);
    expect(standing.max.y).toBeGreaterThan(0.18);
    expect(standing.max.y).toBeLessThan(0.5);
    // One second is well beyond the fade of 0.2 seconds, so only the lying pose is measured.
    play(pet, 1, { moving: false, pose: 'lie' });
    const lying = getBox(pet.object);
    expect(lying.max.y).toBeLessThan(standing.max.y);
    expect(lying.min.y).toBeCloseTo(0, 2);
    pet.dispose();
    expect(pet.object.children).toEqual([]);
  },
);

test('a hopping rabbit stands in its idle pose as soon as motion is reduced', async () => {
  const [standing, hopping] = [await loadPet(3), await loadPet(3)];
  play(hopping, 0.4, { moving: true });
  setMotionPreference('reduce');
  // With a step of 0 a fade would never advance, and the rabbit would stay in its hop.
  hopping.update(0, { moving: false });
  setMotionPreference('system');
  expect(getBox(hopping.object).max.y).toBeCloseTo(getBox(standing.object).max.y, 2);
});

test('returns null for no pet and for an index outside the list', () => {
  expect([0, 9].map(kind => createPetFactory().build(kind, COAT))).toEqual([null, null]);
});

test('colours only the coat, and only if another colour was chosen', async () => {
  const colors = async (color: string) => {
    const materials = getMeshes((await loadPet(1, color)).object).map(
      mesh => mesh.material as MeshStandardMaterial,
    );
    // Several meshes can have materials of the same name; the index keeps them apart in the map.
    return new Map(
      materials.map((material, at) => [`${material.name}${at}`, material.color?.getHexString()]),
    );
  };
  const own = await colors('#F3C08A');
  const red = await colors('#ff0000');
  const changed = [...red].filter(([name, color]) => own.get(name) !== color);
  expect(changed.length).toBeGreaterThan(0);
  expect(changed.every(([name, color]) => name.startsWith('Grey') && color === 'ff0000')).toBe(true);
});

test('pets of the same kind can have different coats, and each disposes its own', () => {
  const factory = createPetFactory();
  const bears = ['#ff0000', '#0000ff'].map(color => {
    const object = factory.build(7, color)?.object ?? new Object3D();
    const furs = getMeshes(object).flatMap(({ geometry }) => geometry.attributes.color ?? []);
    // Takes the colour of the first vertex of each mesh, as text because a set compares arrays by
    // identity.
    return new Set(furs.map(({ array }) => [...array.slice(0, 3)].join()));
  });
  expect(bears.map(colors => colors.has('1,0,0'))).toEqual([true, false]);
  expect(bears.map(colors => colors.has('0,0,1'))).toEqual([false, true]);

  const freed = vi.spyOn(BufferGeometry.prototype, 'dispose');
  const passing = factory.build(7, '#00ff00');
  const shapes = getMeshes(passing?.object ?? new Object3D()).map(({ geometry }) => geometry);
  // Forgets calls made while building, so that only those from the pet's own `dispose` count.
  freed.mockClear();
  passing?.dispose();
  // Everything except the shadow, whose geometry is shared with other pets.
  expect(new Set(freed.mock.contexts)).toEqual(new Set(shapes.filter(({ attributes }) => attributes.color)));
});

test('loads one file for two cats, and builds both in code if the file is missing', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  serveShippedModels('cat');
  // The tests above have already loaded the cat for everyone.
  vi.resetModules();
  const factory = (await import('./petFactory.ts')).createPetFactory();
  const cats = [factory.build(1, COAT), factory.build(1, '#000000')];
  await Promise.all(cats.map(cat => cat?.ready));
  expect(GLTFLoader.prototype.loadAsync).toHaveBeenCalledTimes(1);
  expect(cats.map(cat => cat?.realistic)).toEqual([false, false]);
  expect(log).toHaveBeenCalledWith('Failed to load pet model: cat', expect.any(Error));
  const [cat] = cats;
  // The loaded cat is scaled to 0.29, so a greater height shows that this one was built in code.
  expect(cat && getBox(cat.object).getSize(new Vector3()).y).toBeGreaterThan(0.3);
});
