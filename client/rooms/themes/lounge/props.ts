/*
 * Fills the lounge with furniture that is loaded as models. A list says what stands where; each
 * model is loaded once, then cloned, repainted and placed for every entry that uses it. A vase
 * made of simple shapes follows at the end. The room can close while the models load, so the code
 * checks for that before it adds any prop, and disposes of the models if they are no longer
 * wanted.
 */
import { Box3, type Material, MeshStandardMaterial, type Object3D, Vector3 } from 'three';
import { createCache } from '#scene/cacheByKey.ts';
import { disposeModels, getMaterials, getMeshes, loadModel } from '#scene/models.ts';
import { SIDES } from '#scene/pieces.ts';
import type { RoomKit } from '../kit/roomKit.ts';

/**
 * The order links names to loaded scenes, which are looked up by their index in this list.
 */
const MODELS = ['tableCoffee', 'pottedPlant', 'lampRoundFloor', 'books'] as const;
type ModelName = (typeof MODELS)[number];
type Colors = Readonly<Record<string, string>>;

type Prop = {
  readonly model: ModelName;
  readonly width: number;
  readonly x: number;
  readonly z: number;
  readonly heading?: number;
  /** The height of the surface on which the model stands, in metres. */
  readonly y?: number;
};

/**
 * Keys are the names of materials inside the models. A material without an entry keeps its own
 * colour, as in `books`.
 */
const COLORS: Readonly<Record<ModelName, Colors>> = {
  tableCoffee: { wood: '#97734f' },
  pottedPlant: { wood: '#ccb696', plant: '#557c51' },
  lampRoundFloor: { metal: '#716049', lamp: '#ecd7ae' },
  books: {},
};

/**
 * The heights follow the furniture in walls.ts. The sideboard's top is at 0.83 + 0.04 = 0.87, and
 * the lowest shelf's at 0.35 + 0.045 = 0.395, so the books stand at 0.87 and 0.4.
 */
const PROPS: readonly Prop[] = [
  { model: 'tableCoffee', width: 2.6, x: 0, z: 0 },
  { model: 'books', width: 0.48, x: -0.6, z: 0, heading: 0.2, y: 0.96 },
  { model: 'books', width: 0.48, x: 0.3, z: 11.6, heading: -0.2, y: 0.87 },
  ...[0.4, 1.2, 2, 2.8].flatMap(y =>
    [-6.9, -5.3].map((z): Prop => ({ model: 'books', width: 0.36, x: 10.3, z, heading: Math.PI / 2, y })),
  ),
  ...SIDES.map((side): Prop => ({ model: 'pottedPlant', width: 0.75, x: -9, z: side * 11, y: 0.5 })),
  ...[
    [8, -11],
    [8.9, 10.8],
    [-8, -5.8],
    [-8, 5.8],
  ].map(([x = 0, z = 0]): Prop => ({ model: 'pottedPlant', width: 0.75, x, z })),
  { model: 'lampRoundFloor', width: 0.43, x: 7.9, z: 3.6 },
  { model: 'lampRoundFloor', width: 0.43, x: -8, z: 8.2 },
];

/** Scales a model to its width, and puts its base at the given position. */
function placeModel(model: Object3D, { width, x, z, heading = 0, y = 0.04 }: Prop): void {
  const box = new Box3().setFromObject(model);
  // The width is measured before the heading applies, so books turned by a quarter take up their
  // 0.36 along z.
  const scale = width / box.getSize(new Vector3()).x;
  // The offset that brings the middle of the base to the origin. With a scale of 0.5 and a centre
  // at x = 0.4, it is -0.2 in x.
  const middle = box.getCenter(new Vector3()).setY(box.min.y).multiplyScalar(-scale);
  model.scale.multiplyScalar(scale);
  // The model turns around its own origin, so the offset has to turn with it. Otherwise a model
  // with an off-centre origin would swing away from its place.
  model.position.copy(middle.applyAxisAngle(new Vector3(0, 1, 0), heading)).add(new Vector3(x, y, z));
  model.rotation.y = heading;
}

function placeVase(kit: RoomKit): void {
  kit.cylinder(0.13, 0.2, 0.4, [0.5, 1.15, 0], '#e0d1b3');
  for (const side of SIDES) {
    kit.cylinder(0.0075, 0.0075, 0.42, [0.5 + side * 0.08, 1.53, 0], '#596b43').rotation.z = -side * 0.24;
    kit.ellipsoid([0.5 + side * 0.16, 1.7, 0], [0.12, 0.048, 0.066], '#69825a').rotation.z = side * 0.5;
  }
}

/** Loads the furniture that comes as models, and adds all of it to the room together. */
export async function placeLoungeProps(kit: RoomKit, root: Object3D, isClosed: () => boolean): Promise<void> {
  // Adds the table's collider before its model has loaded, so that the table blocks the way from the start.
  kit.collider([2.6, 0.7, 1.5], [0, 0.35, 0]);
  // Waits for all loads even if one fails, so that the models that did load can be disposed of.
  const loads = await Promise.allSettled(MODELS.map(name => loadModel(`furniture/${name}`)));
  const scenes = loads.flatMap(load => (load.status === 'fulfilled' ? [load.value.scene] : []));
  const failed = loads.find(load => load.status === 'rejected');
  // A failed load leaves a gap in `scenes` that shifts the indices, so the lookup by index below
  // is valid only past this check.
  if (failed || isClosed()) {
    disposeModels(scenes);
    if (failed && !isClosed()) throw failed.reason;
    return;
  }
  // Clones share their geometries with the source, so tracking the sources once covers all copies.
  for (const mesh of scenes.flatMap(getMeshes)) kit.track(mesh.geometry);
  const materials = createCache<string, Material>();
  for (const prop of PROPS) {
    const source = scenes[MODELS.indexOf(prop.model)];
    if (!source) continue;
    const model = source.clone();
    for (const mesh of getMeshes(model)) {
      const [painted] = getMaterials(mesh);
      if (!(painted instanceof MeshStandardMaterial)) continue;
      // The key includes the model, because the same material name can have different colours:
      // `wood` is darker on the table than on the plant.
      mesh.material = materials.get(`${prop.model}/${painted.name}`, () => {
        const { color, emissive, name } = painted;
        const surface = kit.surface({ color: COLORS[prop.model][name] ?? color, emissive, roughness: 0.86 });
        if (prop.model === 'tableCoffee') kit.growWood(surface);
        return surface;
      });
      mesh.castShadow = mesh.receiveShadow = true;
    }
    placeModel(model, prop);
    root.add(model);
  }
  placeVase(kit);
}
