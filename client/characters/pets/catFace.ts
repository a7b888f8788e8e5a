import {
  type BufferGeometry,
  Color,
  Euler,
  Matrix4,
  Mesh,
  MeshStandardMaterial,
  type Object3D,
  QuadraticBezierCurve3,
  Quaternion,
  SphereGeometry,
  TubeGeometry,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { SIDES, setColor, type Triple } from '#scene/pieces.ts';

const MIDDLE = 0.00072;
const COLORS = {
  rim: '#42434b',
  iris: '#88bd9e',
  pupil: '#182b2b',
  shine: '#ffffff',
  muzzle: '#eee8df',
  nose: '#d88f9d',
  whisker: '#d6d3ce',
} as const;
type Paint = keyof typeof COLORS;

function ball(paint: Paint, at: Triple, size: Triple, turn = 0): BufferGeometry {
  const rotation = new Quaternion().setFromEuler(new Euler(0, turn, 0));
  const place = new Matrix4().compose(new Vector3(...at), rotation, new Vector3(...size));
  return setColor(new SphereGeometry(1, 12, 8).applyMatrix4(place), new Color(COLORS[paint]));
}

function line(paint: Paint, radius: number, points: readonly [Triple, Triple, Triple]): BufferGeometry {
  const [from, over, to] = points;
  const curve = new QuadraticBezierCurve3(new Vector3(...from), new Vector3(...over), new Vector3(...to));
  return setColor(new TubeGeometry(curve, 8, radius, 4), new Color(COLORS[paint]));
}

/** An eye and half of the muzzle, mouth and whiskers, in the coordinates of the whole cat. */
const halfFace = (s: -1 | 1): BufferGeometry[] => {
  const x = MIDDLE + 0.021 * s;
  const turn = 0.55 * s;
  // Light comes from one side, so the highlights are shifted the same way in both eyes.
  const lit = x + 0.001 * s;
  return [
    ball('rim', [x, 0.189, 0.158], [0.0102, 0.0076, 0.0025], turn),
    ball('iris', [x + 0.0007 * s, 0.189, 0.16], [0.009, 0.0067, 0.0019], turn),
    ball('pupil', [x + 0.001 * s, 0.189, 0.1618], [0.0038, 0.005, 0.001], turn),
    ball('shine', [lit - 0.002, 0.1915, 0.163], [0.0018, 0.0018, 0.0008], turn),
    ball('shine', [lit + 0.002, 0.187, 0.163], [0.0008, 0.0008, 0.0005], turn),
    ball('muzzle', [MIDDLE + 0.006 * s, 0.1695, 0.179], [0.008, 0.0055, 0.0035]),
    line('rim', 0.00045, [
      [MIDDLE, 0.169, 0.183],
      [MIDDLE + 0.0025 * s, 0.1645, 0.1825],
      [MIDDLE + 0.0055 * s, 0.168, 0.182],
    ]),
    ...[0, 1].map(j =>
      line('whisker', 0.0003, [
        [MIDDLE + 0.012 * s, 0.171 - 0.003 * j, 0.18],
        [MIDDLE + 0.025 * s, 0.172 - 0.005 * j, 0.176],
        [MIDDLE + 0.035 * s, 0.175 - 0.008 * j, 0.168],
      ]),
    ),
  ];
};

/** Adds a face to the cat's head, as one mesh. The model must stand at its full height and face +z. */
export function addCatFace(model: Object3D): void {
  const head = model.getObjectByName('Bone003');
  if (!head) throw new Error('Cat model is missing its head bone');
  const nose = ball('nose', [MIDDLE, 0.175, 0.183], [0.0038, 0.0023, 0.0015]);
  const face = new Mesh(
    mergeGeometries([...SIDES.flatMap(halfFace), nose]),
    new MeshStandardMaterial({ vertexColors: true, roughness: 0.8 }),
  );
  face.name = 'CatFace';
  // Attach the face to the head without moving it.
  model.updateMatrixWorld(true);
  face.applyMatrix4(head.matrixWorld.clone().invert().multiply(model.matrixWorld));
  head.add(face);
}
