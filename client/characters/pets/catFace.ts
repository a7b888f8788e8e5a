import {
  type BufferGeometry,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  type Object3D,
  QuadraticBezierCurve3,
  SphereGeometry,
  TubeGeometry,
  Vector3,
} from 'three';
import { SIDES, type Triple } from '#scene/pieces.ts';

const MIDDLE = 0.00072;

/** Gives the cat's head eyes, nose, mouth and whiskers. The model stands at its full height and faces +z. */
export function addCatFace(model: Object3D): void {
  const head = model.getObjectByName('Bone003');
  if (!head) throw new Error('Cat model is missing its head bone');
  const matt = (color: string, roughness: number) => new MeshStandardMaterial({ color, roughness });
  const rim = matt('#42434b', 0.85);
  const iris = matt('#88bd9e', 0.65);
  const pupil = matt('#182b2b', 0.6);
  const shine = new MeshBasicMaterial({ color: '#ffffff' });
  const muzzle = matt('#eee8df', 0.95);
  const nose = matt('#d88f9d', 0.8);
  const whisker = matt('#d6d3ce', 0.95);

  const face = new Group();
  face.name = 'CatFace';
  const add = (name: string, geometry: BufferGeometry, material: Material) => {
    const mesh = new Mesh(geometry, material);
    mesh.name = name;
    face.add(mesh);
    return mesh;
  };
  const unit = new SphereGeometry(1, 16, 12);
  const ball = (name: string, material: Material, at: Triple, size: Triple, turn = 0) => {
    const mesh = add(name, unit, material);
    mesh.position.set(...at);
    mesh.scale.set(...size);
    mesh.rotation.y = turn;
  };
  const line = (
    name: string,
    material: Material,
    radius: number,
    points: readonly [Triple, Triple, Triple],
  ) => {
    const [from, over, to] = points;
    const curve = new QuadraticBezierCurve3(new Vector3(...from), new Vector3(...over), new Vector3(...to));
    add(name, new TubeGeometry(curve, 8, radius, 4), material);
  };

  for (const s of SIDES) {
    const x = MIDDLE + 0.021 * s;
    const turn = 0.55 * s;
    ball(`CatEye${s}`, rim, [x, 0.189, 0.158], [0.0102, 0.0076, 0.0025], turn);
    ball(`CatIris${s}`, iris, [x + 0.0007 * s, 0.189, 0.16], [0.009, 0.0067, 0.0019], turn);
    ball(`CatPupil${s}`, pupil, [x + 0.001 * s, 0.189, 0.1618], [0.0038, 0.005, 0.001], turn);
    // Light falls from one side: both are shifted the same way.
    const lit = x + 0.001 * s;
    ball(`CatEyeShine${s}`, shine, [lit - 0.002, 0.1915, 0.163], [0.0018, 0.0018, 0.0008], turn);
    ball(`CatEyeGlimmer${s}`, shine, [lit + 0.002, 0.187, 0.163], [0.0008, 0.0008, 0.0005], turn);
    ball(`CatMuzzle${s}`, muzzle, [MIDDLE + 0.006 * s, 0.1695, 0.179], [0.008, 0.0055, 0.0035]);
    line(`CatMouth${s}`, rim, 0.00045, [
      [MIDDLE, 0.169, 0.183],
      [MIDDLE + 0.0025 * s, 0.1645, 0.1825],
      [MIDDLE + 0.0055 * s, 0.168, 0.182],
    ]);
    for (const j of [0, 1])
      line(`CatWhisker${s}-${j}`, whisker, 0.0003, [
        [MIDDLE + 0.012 * s, 0.171 - 0.003 * j, 0.18],
        [MIDDLE + 0.025 * s, 0.172 - 0.005 * j, 0.176],
        [MIDDLE + 0.035 * s, 0.175 - 0.008 * j, 0.168],
      ]);
  }
  ball('CatNose', nose, [MIDDLE, 0.175, 0.183], [0.0038, 0.0023, 0.0015]);

  // Placed as the whole cat sees it; from here on it belongs to the head.
  model.updateMatrixWorld(true);
  face.applyMatrix4(head.matrixWorld.clone().invert().multiply(model.matrixWorld));
  head.add(face);
}
