import {
  BoxGeometry,
  type BufferGeometry,
  CylinderGeometry,
  Euler,
  LatheGeometry,
  Matrix4,
  PlaneGeometry,
  Quaternion,
  Vector2,
  Vector3,
} from 'three';
import { roundedBox } from '../../client/rooms/themes/kit/roundedBox.ts';
import type { Model, ModelSurface } from '../models/file/model.ts';
import { type Paint, paint } from '../models/shapes/pieces.ts';

type Row = readonly number[];
/** A shape in one colour with its position, rotation and scale. */
type Part = readonly [paint: Paint, shape: BufferGeometry, at: Row, turn?: Row, size?: Row];

const vector = ([x = 0, y = 0, z = 0]: Row) => new Vector3(x, y, z);

/** Creates a surface of revolution from points [radius, height]. The outside must be listed from the bottom up. */
const turned = (points: readonly Row[], segments = 28) =>
  new LatheGeometry(
    points.map(([radius = 0, height = 0]) => new Vector2(radius, height)),
    segments,
  );
const stick = (top: number, bottom: number, height: number) => new CylinderGeometry(top, bottom, height, 16);

function surface([color, shape, at, [x = 0, y = 0, z = 0] = [], size = [1, 1, 1]]: Part): ModelSurface {
  // Turns around the vertical axis first, so that leaves fan out.
  const turn = new Quaternion().setFromEuler(new Euler(x, y, z, 'YXZ'));
  const geometry = shape.clone().applyMatrix4(new Matrix4().compose(vector(at), turn, vector(size)));
  const numbers = (name: string) => Array.from(geometry.getAttribute(name).array);
  return {
    paint: color,
    positions: numbers('position'),
    normals: numbers('normal'),
    index: Array.from(geometry.getIndex()?.array ?? []),
    joints: [],
    weights: [],
  };
}

/** Merges surfaces of the same colour. */
function mergeSurfaces(surfaces: readonly ModelSurface[]): ModelSurface {
  const [first] = surfaces;
  if (!first) throw new Error('Nothing to join.');
  let corners = 0;
  const index = surfaces.flatMap(({ positions, index }) => {
    const moved = index.map(at => at + corners);
    corners += positions.length / 3;
    return moved;
  });
  return {
    ...first,
    positions: surfaces.flatMap(({ positions }) => positions),
    normals: surfaces.flatMap(({ normals }) => normals),
    index,
  };
}

/** Creates a model that stands on the floor, faces +z and has no bones. */
function model(name: string, parts: readonly Part[]): Model {
  const surfaces = parts.map(surface);
  const paints = [...new Set(surfaces.map(part => part.paint))];
  return {
    nodes: [{ name, parent: null }],
    skin: [],
    meshes: [
      {
        name: `${name}Body`,
        parent: 0,
        surfaces: paints.map(color => mergeSurfaces(surfaces.filter(part => part.paint === color))),
      },
    ],
  };
}

/** A leaf that bends outwards along +z. */
function blade(): BufferGeometry {
  const leaf = new PlaneGeometry(1, 1, 2, 6);
  const places = leaf.getAttribute('position');
  for (let at = 0; at < places.count; at++) {
    const across = places.getX(at) * 2;
    const along = places.getY(at) + 0.5;
    const wide = Math.sin(Math.PI * Math.min(1, along * 0.92 + 0.06) ** 0.8) * 0.17;
    const droop = along * along * 0.36 - Math.abs(across) * wide * 0.45;
    places.setXYZ(at, across * wide, Math.sin(along * 1.3) * 0.86, droop);
  }
  leaf.computeVertexNormals();
  return leaf;
}
/** Returns the shape with its faces flipped, as the back of a thin surface. */
function getBack(shape: BufferGeometry): BufferGeometry {
  const back = shape.clone();
  back.getIndex()?.array.reverse();
  const normals = back.getAttribute('normal');
  for (let at = 0; at < normals.count; at++)
    normals.setXYZ(at, -normals.getX(at), -normals.getY(at), -normals.getZ(at));
  return back;
}

const WOOD = paint('wood', '#b48a63', { roughness: 0.55 });

function tableCoffee(): Model {
  const top = turned(
    [
      [0, 0],
      [1.22, 0],
      [1.28, 0.02],
      [1.3, 0.055],
      [1.27, 0.09],
      [1.2, 0.1],
      [0, 0.1],
    ],
    72,
  );
  const legs = [
    [-0.8, 0.26],
    [0.8, 0.26],
    [-0.8, -0.26],
    [0.8, -0.26],
  ].map(([x = 0, z = 0]): Part => [WOOD, stick(0.075, 0.045, 0.82), [x, 0.41, z], [z * 0.3, 0, -x * 0.1]]);
  return model('tableCoffee', [[WOOD, top, [0, 0.81, 0], [], [1, 1, 0.55]], ...legs]);
}

function pottedPlant(): Model {
  const pot = turned([
    [0, 0],
    [0.19, 0],
    [0.22, 0.03],
    [0.27, 0.4],
    [0.285, 0.42],
    [0.285, 0.47],
    [0.25, 0.47],
    [0.24, 0.4],
    [0, 0.4],
  ]);
  const earth = paint('earth', '#3e2a24', { roughness: 1 });
  const plant = paint('plant', '#6f9a58', { roughness: 0.7 });
  const leaf = blade();
  const under = getBack(leaf);
  const leaves = Array.from({ length: 15 }, (_, at): Part[] => {
    // Leaves are spread by the golden angle. Younger ones are steeper.
    const around = at * 2.4;
    const out = at / 15;
    const size = [1.05, 1.42 - out * 0.5 + 0.06 * (at % 4), 0.75 + 0.08 * (at % 3)];
    return [leaf, under].map(side => [
      plant,
      side,
      [Math.sin(around) * 0.06, 0.4, Math.cos(around) * 0.06],
      [0.02 + out * 0.4, around, 0],
      size,
    ]);
  });
  return model('pottedPlant', [
    [WOOD, pot, [0, 0, 0]],
    [earth, new CylinderGeometry(0.24, 0.24, 0.03, 24), [0, 0.41, 0]],
    ...leaves.flat(),
  ]);
}

function lampRoundFloor(): Model {
  const metal = paint('metal', '#716049', { roughness: 0.4 });
  const lamp = paint('lamp', '#ffe2b0', { glows: true });
  const foot = turned([
    [0, 0],
    [0.16, 0],
    [0.17, 0.02],
    [0.15, 0.04],
    [0.03, 0.06],
    [0.018, 0.12],
  ]);
  const shade = turned([
    [0.13, 0.31],
    [0.2, 0.06],
    [0.215, 0],
    [0.205, 0],
    [0.19, 0.06],
    [0.12, 0.31],
    [0.13, 0.31],
  ]);
  return model('lampRoundFloor', [
    [metal, foot, [0, 0, 0]],
    [metal, stick(0.014, 0.016, 1.46), [0, 0.78, 0]],
    [metal, stick(0.03, 0.03, 0.05), [0, 1.74, 0]],
    // The outline above runs up the inside and down the outside, so the faces must be flipped.
    [lamp, getBack(shade), [0, 1.4, 0]],
    [lamp, new CylinderGeometry(0.05, 0.05, 0.1, 16), [0, 1.52, 0]],
  ]);
}

function books(): Model {
  const pages = paint('pages', '#fbf1df');
  const covers = [
    ['#c8503c', 0.34, 0.25, -0.08],
    ['#efe0cb', 0.315, 0.235, 0.14],
    ['#3f8f86', 0.29, 0.22, -0.1],
  ] as const;
  const box = (width: number, height: number, depth: number) =>
    roundedBox({ size: [width, height, depth], radius: 0.005, steps: 1 });
  const parts = covers.flatMap(([color, width, depth, turn], at): Part[] => {
    const cover = paint(`cover${at}`, color);
    const y = 0.027 + at * 0.054;
    const across = Math.cos(turn);
    const along = -Math.sin(turn);
    const spine = -width / 2 + 0.008;
    return [
      [cover, box(width, 0.012, depth), [0, y + 0.02, 0], [0, turn, 0]],
      [cover, box(width, 0.012, depth), [0, y - 0.02, 0], [0, turn, 0]],
      [cover, new BoxGeometry(0.016, 0.046, depth), [spine * across, y, spine * along], [0, turn, 0]],
      [pages, new BoxGeometry(width - 0.03, 0.03, depth - 0.02), [0.002, y, 0], [0, turn, 0]],
    ];
  });
  return model('books', parts);
}

/**
 * The furniture of the lounge that is loaded from files. The client finds the materials by name and
 * scales each piece to its width.
 */
export const FURNITURE = { tableCoffee, pottedPlant, lampRoundFloor, books };
