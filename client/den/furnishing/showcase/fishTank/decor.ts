/*
 * Makes the contents of a fish tank: gravel, rocks, driftwood, swaying plants and rising bubbles.
 * Still things are placed once, while addPlants and addBubbles return a function that the tank
 * calls on each frame to move their objects and copy the results into instanced shapes.
 * Coordinates are relative to the tank's group. The functions that take a random source advance
 * it, so the order of the calls and the number of values they draw decide how everything made
 * later looks.
 */
import {
  type BufferGeometry,
  Color,
  DodecahedronGeometry,
  type Group,
  IcosahedronGeometry,
  type Object3D,
  SphereGeometry,
  Vector3,
} from 'three';
import { mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';
import type { Part } from '#rooms/themes/kit/parts.ts';
import type { Triple } from '#scene/pieces.ts';
import { tube } from '../shapes.ts';
import { place, type ShowcaseKit, updateInstances } from '../showcaseKit.ts';
import { WATER } from './swim.ts';

type Random = () => number;

const STONES = 720;
const BUBBLES = 14;
/** Position of the air stone, from which bubbles rise. */
const AIR_STONE: Triple = [0.43, 0.6545, -0.1];

/**
 * Returns a value around zero, at most half the width to either side.
 */
const spread = (random: Random, width: number) => (random() - 0.5) * width;

export function layGravel(
  showcase: ShowcaseKit,
  tank: Group,
  colors: readonly string[],
  random: Random,
): void {
  const tints = colors.map(color => new Color(color));
  const chosen: Color[] = [];
  const places = Array.from({ length: STONES }, () => {
    const [x, z] = [spread(random, 0.95), spread(random, 0.34)];
    // The bed slopes gently, and the half behind z = 0 is raised by 0.014. Before the random part,
    // a stone at z = 0.17 lies at about 0.648 and one at z = -0.17 at about 0.652.
    const y = 0.6485 - 0.03 * (0.19 - z) + (z < 0 ? 0.014 : 0) + 0.008 * random();
    const turn = [3 * random(), 3 * random(), 3 * random()] as const;
    const size = [0.8 + 0.9 * random(), 0.6 + 0.5 * random(), 0.8 + 0.9 * random()] as const;
    // With an empty colour list the lookup finds nothing, and the stone falls back to white.
    chosen.push(tints[Math.floor(random() * tints.length)] ?? new Color());
    return place([x, y, z], turn, size);
  });
  const stone = showcase.cachedGeometry('gravel', () => new DodecahedronGeometry(0.011));
  const material = showcase.surface({ roughness: 0.85 }, 0);
  showcase.many(tank, places, { shape: stone, material, colors: chosen });
}

function rockShape(random: Random): BufferGeometry {
  // The icosahedron's triangles don't share corners. With normals and texture coordinates gone,
  // corners at the same place are equal and can be merged; otherwise the random shifts below would
  // tear the surface open.
  const ball = new IcosahedronGeometry(1, 2).deleteAttribute('normal').deleteAttribute('uv');
  const rock = mergeVertices(ball);
  const places = rock.getAttribute('position');
  const at = new Vector3();
  for (let corner = 0; corner < places.count; corner++) {
    const { x, y, z } = at.fromBufferAttribute(places, corner);
    // Moves a corner in or out by about a fifth at most. The waves make broad bumps and the random
    // part adds roughness. The next line makes the rock wide and low.
    const out = 1 + 0.09 * (Math.sin(5 * x + 1) + Math.cos(6 * y + 3 * z)) + spread(random, 0.05);
    places.setXYZ(corner, x * out * 1.25, y * out * 0.7, z * out);
  }
  ball.dispose();
  rock.computeVertexNormals();
  return rock;
}

export const rocks = (random: Random): readonly Part[] =>
  (
    [
      [-0.3, -0.05, 0.085, '#4d473f'],
      [-0.22, 0.08, 0.05, '#57514a'],
      [0.28, -0.08, 0.07, '#413c35'],
    ] as const
  ).map(([x, z, size, color]): Part => {
    const rock = rockShape(random).scale(size, size, size);
    // The centre is only 0.35 of the size above the bottom, while the rock reaches down by about
    // 0.7 of it, so its foot is sunk in the gravel.
    return ['shape', rock, [x, WATER.bottom + 0.35 * size, z], color, { turn: [0, 3 * random(), 0] }];
  });

const WOOD: readonly Triple[] = [
  [-0.3, 0.6625, 0.04],
  [-0.22, 0.7125, 0.02],
  [-0.12, 0.7825, -0.02],
  [-0.02, 0.7625, 0.02],
  [0.04, 0.7025, 0.05],
];
/**
 * Created once when the module loads, so tanks with wood share this geometry. The points are
 * already tank coordinates, which is why the part sits at zero.
 */
export const driftwood: Part = ['shape', tube(WOOD, 0.017, [24, 8]), [0, 0, 0], '#5a4028'];

export type PlantClump = readonly [x: number, z: number, stems: number, height: number, color: string];

/**
 * Holds what sway needs. For a grown stem the joints run from the bottom up, because a later joint
 * bends more.
 */
type Stem = { readonly joints: readonly Object3D[]; readonly phase: number; readonly strength: number };

/** Creates a plant stem: a chain of four joints, each attached to the previous one. */
function growStem([x, z, , height, color]: PlantClump, random: Random) {
  const root = place([x + spread(random, 0.06), WATER.bottom, z + spread(random, 0.04)]);
  // Length of one joint, a quarter of 0.7 to 1.2 times the clump's height. A height of 0.34 and a
  // random value of 0.5 give about 0.081.
  const part = (height * (0.7 + 0.5 * random())) / 4;
  const joints: Object3D[] = [];
  const leaves = [0, 1, 2, 3].map(joint => {
    const made = place([0, joint === 0 ? 0 : part, 0]);
    (joints.at(-1) ?? root).add(made);
    joints.push(made);
    // The leaf is a unit ball that is scaled, so its half height is 0.62 of the joint's length. It
    // overlaps its neighbours and hides the bends. The scale is on the leaf and not on the joint,
    // or it would pass on to the joints above.
    const leaf = place(
      [0, part / 2, 0],
      [0, 3 * random(), 0],
      [0.009 * (1 - 0.12 * joint), 0.62 * part, 0.004],
    );
    made.add(leaf);
    return leaf;
  });
  return {
    root,
    joints,
    leaves,
    color: new Color(color),
    phase: 6 * random(),
    strength: 0.09 + 0.06 * random(),
  };
}

const FAN_LEAVES = [0, 1, 2, 3, 4, 5, 6];

function growFan() {
  const root = place([-0.1, WATER.bottom, -0.1]);
  const joints: Object3D[] = [];
  // The turn around the root, the outward lean and the sway have a separate object each. Since
  // sway overwrites the joint's rotation, a lean stored there would be lost. Nothing random is
  // used, so adding the fan doesn't change what is made after it.
  const leaves = FAN_LEAVES.map(n => {
    const side = place([0, 0, 0], [0, (2 * Math.PI * n) / 7, 0]);
    const lean = place([0, 0, 0], [0, 0, 0.35 + 0.1 * (n % 3)]);
    const joint = place([0, 0, 0]);
    const leaf = place([0, 0.15, 0], [0, Math.PI / 2, 0], [0.026, 0.15, 0.005]);
    root.add(side.add(lean.add(joint.add(leaf))));
    joints.push(joint);
    return leaf;
  });
  return { root, joints, leaves, color: new Color('#3d9b45'), phase: 1.3, strength: 0.05 };
}

function sway({ joints, phase, strength }: Stem, seconds: number): void {
  let at = 0;
  for (const joint of joints) {
    // The swing grows along the list: with a strength of 0.1, four joints reach 0.05, 0.1, 0.15
    // and 0.2 radians. In a stem these add up, because a joint carries the ones above it. The
    // shift of 0.5 per joint makes the bend travel like a wave.
    joint.rotation.z = (Math.sin(0.9 * seconds + phase + 0.5 * at) * strength * (at + 1)) / 2;
    joint.rotation.x = Math.cos(0.7 * seconds + phase + 0.4 * at) * strength * 0.5;
    at++;
  }
}

/** Adds swaying plants, which all share one draw call. Returns a function that moves them. */
export function addPlants(
  showcase: ShowcaseKit,
  tank: Group,
  { clumps, hasFan }: { readonly clumps: readonly PlantClump[]; readonly hasFan: boolean },
  random: Random,
): (seconds: number) => void {
  const stems = clumps.flatMap(clump => Array.from({ length: clump[2] }, () => growStem(clump, random)));
  if (hasFan) stems.push(growFan());
  const leaves = stems.flatMap(stem => stem.leaves);
  const leaf = showcase.cachedGeometry('water plant', () => new SphereGeometry(1, 8, 6));
  const shapes = showcase.many(tank, leaves, {
    shape: leaf,
    material: showcase.surface({ roughness: 0.6 }, 0),
    colors: stems.flatMap(stem => stem.leaves.map(() => stem.color)),
  });
  return seconds => {
    for (const stem of stems) {
      sway(stem, seconds);
      // The root has no parent, so this computes matrices relative to the tank, as the instances
      // need. It must follow sway and come before the instances are updated.
      stem.root.updateMatrixWorld();
    }
    updateInstances(shapes, leaves);
  };
}

/** Adds bubbles that keep rising from an air stone. Returns a function that moves them. */
export function addBubbles(showcase: ShowcaseKit, tank: Group, random: Random): (seconds: number) => void {
  showcase.add(tank, [['cylinder', [0.012, 0.012, 0.014], AIR_STONE, '#2a2a2e']]);
  const bubbles = Array.from({ length: BUBBLES }, () => ({
    radius: 0.0065 + 0.006 * random(),
    start: 4 * random(),
    speed: 0.1 + 0.08 * random(),
    wobble: 6 * random(),
    at: place([0, 0, 0]),
  }));
  const places = bubbles.map(({ at }) => at);
  const shine = showcase.physical('#ffffff', {
    transparent: true,
    opacity: 0.45,
    roughness: 0,
    clearcoat: 1,
    envMapIntensity: 2,
    depthWrite: false,
  });
  const shape = showcase.cachedGeometry('bubble', () => new SphereGeometry(1, 10, 8));
  const shapes = showcase.many(tank, places, { shape, material: shine });
  // Draws the bubbles after transparent things with the default order of 0, such as the water.
  shapes.renderOrder = 1;
  return seconds => {
    for (const { at, radius, start, speed, wobble } of bubbles) {
      // Only the fraction counts, so a bubble that reaches the top starts again at the bottom.
      // With a start of 2.5, a speed of 0.1 and 7 seconds the sum is 3.2: the bubble is 0.2 of the
      // way up, 0.09 above the bottom, at 0.72 of its radius.
      const way = (start + seconds * speed) % 1;
      at.position.set(
        AIR_STONE[0] + 0.01 * Math.sin(2 * seconds + wobble),
        WATER.bottom + 0.45 * way,
        AIR_STONE[2] + 0.01 * Math.cos(1.7 * seconds + wobble),
      );
      at.scale.setScalar(radius * (0.6 + 0.6 * way));
      at.updateMatrixWorld();
    }
    updateInstances(shapes, places);
  };
}
