/*
 * Builds jellyfish from a small hierarchy of transforms per animal and draws them through shared
 * instanced meshes. Each body carries a bell, arms and tentacles, and those transforms are the
 * places where the instances are drawn. The returned function runs once per moment: it lets `swim`
 * position each body, poses the bell and limbs, refreshes the world matrices and then hands the
 * places to `updateInstances`. The order of the places therefore has to stay as it was when the
 * meshes were made.
 */
import {
  type BufferGeometry,
  Color,
  CylinderGeometry,
  type Group,
  type Object3D,
  PlaneGeometry,
  SphereGeometry,
  TorusGeometry,
} from 'three';
import type { Triple } from '#scene/pieces.ts';
import { shade } from '../../toolkit/colors.ts';
import { place, type ShowcaseKit, updateInstances } from '../showcaseKit.ts';
import { createSwimmer, type Moment, swim } from './swim.ts';

const LENGTH = 0.14;
const RINGS = [0, 1, 2, 3];
const TENTACLES = Array.from({ length: 14 }, (_, at) => at);
/**
 * A quarter turn around x lays a torus, which is created facing z, flat around the y axis.
 */
const LYING: Triple = [Math.PI / 2, 0, 0];

/** Returns evenly spaced positions on a circle under the bell. */
const around = (count: readonly number[], radius: number, height: number, start = 0) =>
  count.map(at => {
    const angle = start + (2 * Math.PI * at) / count.length;
    // Turning by minus the angle points the local x axis of each part away from the centre.
    return place([radius * Math.cos(angle), height, radius * Math.sin(angle)], [0, -angle, 0]);
  });

function createJellyfish(color: string, random: () => number) {
  const body = place([0, 0, 0]);
  const bell = place([0, 0, 0]);
  const inside = around(RINGS, 0.022, 0.012);
  const arms = around(RINGS, 0.018, -0.02, 0.4);
  const tentacles = around(TENTACLES, 0.06, -0.022);
  // The inner rings belong to the bell and are squeezed with it, while arms and tentacles hang
  // from the body and keep their size.
  bell.add(...inside);
  body.add(bell, ...arms, ...tentacles);
  return {
    color: new Color(color),
    body,
    bell,
    inside,
    arms,
    tentacles,
    limbs: [...arms, ...tentacles],
    swimmer: createSwimmer(random, LENGTH, true),
  };
}

function armShape(): BufferGeometry {
  // The top edge moves to the origin, so that an arm swings from where it is attached.
  const arm = new PlaneGeometry(0.02, 0.16, 2, 12).translate(0, -0.08, 0);
  const places = arm.getAttribute('position');
  for (let at = 0; at < places.count; at++) {
    const [x, y] = [places.getX(at), places.getY(at)];
    const wave = Math.sin(110 * y + (x > 0 ? 2 : 0));
    // `y` runs from 0 down to -0.16, so the width factor falls from 1 to 0.2 and the arm tapers
    // towards its tip.
    places.setX(at, x * (1 + 5 * y) + 0.002 * wave);
    places.setZ(at, 0.005 * wave * Math.sign(x));
  }
  return arm;
}

type Jellyfish = ReturnType<typeof createJellyfish>;

/** Adds glowing jellyfish to a tank, one of each colour. Returns a function that moves them. */
export function addJellyfish(
  showcase: ShowcaseKit,
  tank: Group,
  colors: readonly string[],
  random: () => number,
): (moment: Moment) => void {
  if (colors.length === 0) return () => undefined;
  const { many, physical, unlit } = showcase;
  const all = colors.map(color => createJellyfish(color, random));
  const veil = unlit({ transparent: true, opacity: 0.6, depthWrite: false, side: 2 });
  const dome = new SphereGeometry(0.07, 40, 20, 0, 2 * Math.PI, 0, 0.56 * Math.PI).scale(1, 0.72, 1);

  /** Draws the same part of all jellyfish in one draw call. */
  function addParts(shape: BufferGeometry, partsOf: (fish: Jellyfish) => readonly Object3D[], light = 1) {
    const places = all.flatMap(partsOf);
    // The colour is cloned because `multiplyScalar` changes it in place, and the other parts and
    // the dome still need the plain one.
    const colors = all.flatMap(fish => partsOf(fish).map(() => fish.color.clone().multiplyScalar(light)));
    const shapes = many(tank, places, { shape, material: veil, colors });
    shapes.renderOrder = 1;
    return { shapes, places };
  }
  const draws = [
    addParts(
      new CylinderGeometry(0.0012, 0.0007, 0.17, 4).translate(0, -0.085, 0),
      ({ tentacles }) => tentacles,
    ),
    addParts(armShape(), ({ arms }) => arms),
    addParts(new TorusGeometry(0.016, 0.004, 6, 16).rotateX(LYING[0]), ({ inside }) => inside, 1.4),
    addParts(
      new TorusGeometry(0.066, 0.003, 6, 32).rotateX(LYING[0]).translate(0, -0.0115, 0),
      ({ bell }) => [bell],
    ),
  ];
  for (const { color, bell } of all) {
    const text = `#${color.getHexString()}`;
    // Instance colours don't tint emissive light, so each dome needs its own material and draw
    // call.
    const skin = physical(shade(text, 0.35), {
      emissive: text,
      emissiveIntensity: 0.9,
      transparent: true,
      opacity: 0.55,
      roughness: 0.1,
      clearcoat: 1,
      envMapIntensity: 0.3,
      depthWrite: false,
    });
    const shapes = many(tank, [bell], { shape: dome, material: skin });
    // Domes come after the parts with order 1, so the translucent skin blends over what is inside.
    shapes.renderOrder = 2;
    draws.push({ shapes, places: [bell] });
  }

  return moment => {
    const { seconds } = moment;
    let number = 0;
    for (const { swimmer, body, bell, limbs } of all) {
      swim(swimmer, number++, moment, body);
      const pulse = Math.sin(2.2 * seconds + swimmer.phase);
      // The bell flattens as it widens: at a pulse of 1 it is 1.1 times as wide and 0.86 times as
      // high.
      bell.scale.set(1 + 0.1 * pulse, 1 - 0.14 * pulse, 1 + 0.1 * pulse);
      let n = 0;
      for (const limb of limbs) {
        limb.rotation.z = 0.25 * Math.sin(1.6 * seconds + n);
        limb.rotation.x = 0.2 * Math.cos(1.3 * seconds + 1.7 * n);
        n++;
      }
      body.updateMatrixWorld();
    }
    for (const { shapes, places } of draws) updateInstances(shapes, places);
  };
}
