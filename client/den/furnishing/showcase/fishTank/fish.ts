/*
 * Builds the fish of a tank and moves them. A fish is a pair of plain objects, a body with a tail
 * attached, plus a swimmer that holds its movement. Fish of one species are drawn together as
 * instances of a body, a set of fins and eyes, and a tail. On each frame swim gets the pair of
 * every fish, the matrices are brought up to date, and only then are they copied to the instances.
 */
import {
  type BufferGeometry,
  Color,
  DoubleSide,
  type Group,
  type Material,
  type Object3D,
  Shape,
  ShapeGeometry,
  SphereGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { lathe } from '#scene/lathe.ts';
import { SIDES, setColor } from '#scene/pieces.ts';
import { place, type ShowcaseKit, updateInstances } from '../showcaseKit.ts';
import { FISH_SPECIES, type FishSpecies } from './species.ts';
import { createSwimmer, type Moment, swim } from './swim.ts';

// The outline of a fish, one unit long and facing +x, with its tail at -0.5: distance from the tail, and radius.

const BODY = [
  [0, 0],
  [0.05, 0.05],
  [0.1, 0.2],
  [0.16, 0.42],
  [0.2, 0.6],
  [0.19, 0.76],
  [0.13, 0.9],
  [0.05, 0.98],
  [0, 1],
] as const;

/** Creates a fish body. Both sides show the same picture, from the belly up to the back. */
function bodyShape(): BufferGeometry {
  // In the outline, the first number of a pair is used as the radius and the second as the
  // distance from the tail. The lathe stands the fish on its tail, so the loop below must read y
  // as the length before the body is laid along x.
  const body = lathe(BODY, 24);
  const uvs = body.getAttribute('uv');
  const places = body.getAttribute('position');
  for (let at = 0; at < uvs.count; at++) {
    const around = uvs.getX(at);
    const isNear = around < 0.25 || around > 0.75;
    // Mirrors one half onto the other, so both sides run from 0.25 at the belly to 0.75 at the
    // back. On the near side 0.1 becomes 0.4 and 0.9 becomes 0.6, while the far side keeps its
    // values.
    uvs.setXY(at, isNear ? (1.5 - around) % 1 : around, places.getY(at));
  }
  return body
    .rotateZ(-Math.PI / 2)
    .translate(-0.5, 0, 0)
    .scale(1, 1, 0.6);
}

function fanTail(): Shape {
  const tail = new Shape();
  // Both tails have their root at the origin and extend towards -x, so turning the tail object
  // swings them around the point where they join the body. The curve can start without a moveTo
  // because a new shape begins at 0, 0.
  tail.bezierCurveTo(-0.2, 0.42, -0.55, 0.5, -0.62, 0.1);
  tail.lineTo(-0.62, -0.1);
  tail.bezierCurveTo(-0.55, -0.5, -0.2, -0.42, 0, 0);
  return tail;
}
function forkedTail(): Shape {
  const tail = new Shape();
  tail.moveTo(0, 0.04);
  tail.lineTo(-0.55, 0.34);
  tail.quadraticCurveTo(-0.4, 0, -0.55, -0.34);
  tail.lineTo(0, -0.04);
  return tail;
}
function backFin(): Shape {
  const fin = new Shape();
  fin.moveTo(-0.18, 0.16);
  fin.quadraticCurveTo(-0.02, 0.4, 0.22, 0.17);
  return fin;
}
function sideFin(): Shape {
  const fin = new Shape();
  fin.quadraticCurveTo(-0.12, -0.1, -0.22, -0.02);
  fin.quadraticCurveTo(-0.1, 0.05, 0, 0);
  return fin;
}

/** Creates the fins and eyes. */
function detailShape(fin: string): BufferGeometry {
  // The colours are stored in the geometry, so fins, whites and pupils can share one material and
  // one draw call.
  const parts = [setColor(new ShapeGeometry(backFin(), 6), new Color(fin))];
  for (const side of SIDES) {
    const ball = (radius: number, color: string, x: number, z: number) =>
      setColor(new SphereGeometry(radius, 12, 8).translate(x, 0.06, side * z), new Color(color));
    // The pupil is smaller than the white but sits further out. It reaches 0.094 + 0.042 = 0.136
    // from the middle against 0.13 for the white, so it shows on the surface.
    parts.push(
      setColor(
        new ShapeGeometry(sideFin(), 5).rotateY(side * 0.5).translate(0.2, -0.06, side * 0.1),
        new Color(fin),
      ),
      ball(0.055, '#f4f1e8', 0.28, 0.075),
      ball(0.042, '#0a0a0c', 0.292, 0.094),
    );
  }
  // Merging copies the data, so the parts can be disposed afterwards. It needs the same attributes
  // on all of them, so a new part has to go through setColor too.
  const whole = mergeGeometries(parts);
  for (const part of parts) part.dispose();
  return whole;
}

/** Adds all fish of one species. They take three draw calls, however many there are. */
function addSpecies(showcase: ShowcaseKit, tank: Group, species: FishSpecies, fish: readonly Fish[]) {
  const { cachedGeometry, many, painted, physical, surface } = showcase;
  const { tail, fin, fan, paint } = FISH_SPECIES[species];
  const map = painted(`fish ${species}`, [128, 256], context => paint(context, 128, 256));
  const scales = physical('#ffffff', {
    map,
    // Makes the fish look lit by the lamp above them.
    emissive: '#ffffff',
    emissiveMap: map,
    emissiveIntensity: 0.25,
    roughness: 0.32,
    clearcoat: 0.5,
    clearcoatRoughness: 0.2,
    envMapIntensity: 0.15,
  });
  // Fins and tails are flat shapes without thickness, so they would vanish from one side if both
  // faces weren't drawn.
  const skin = surface({ vertexColors: true, roughness: 0.6, side: DoubleSide }, 0);
  const tailShape = () => setColor(new ShapeGeometry(fan ? fanTail() : forkedTail(), 8), new Color(tail));
  const bodies = fish.map(({ body }) => body);
  const tails = fish.map(each => each.tail);
  const draw = (places: readonly Object3D[], shape: BufferGeometry, material: Material) => ({
    places,
    shapes: many(tank, places, { shape, material }),
  });
  // Bodies and details follow the same list of objects and so stay together. The body's outline is
  // shared by all species, but the other two keys contain the species because their colours or
  // shape depend on it.
  return [
    draw(bodies, cachedGeometry('fish', bodyShape), scales),
    draw(
      bodies,
      cachedGeometry(`fish ${species}`, () => detailShape(fin)),
      skin,
    ),
    draw(tails, cachedGeometry(`fish tail ${species}`, tailShape), skin),
  ];
}

function createFish(species: FishSpecies, random: () => number) {
  const { length } = FISH_SPECIES[species];
  const body = place([0, 0, 0], [0, 0, 0], [length, length, length]);
  // The tail hangs at the body's end, -0.5 in body units. As a child of the scaled body it takes
  // on the fish's length too.
  const tail = place([-0.5, 0, 0]);
  body.add(tail);
  return { species, body, tail, swimmer: createSwimmer(random, length) };
}
type Fish = ReturnType<typeof createFish>;

/** Adds fish to a tank. Returns a function that moves them. */
export function addFish(
  showcase: ShowcaseKit,
  tank: Group,
  kinds: readonly FishSpecies[],
  random: () => number,
): (moment: Moment) => void {
  const all = kinds.map(species => createFish(species, random));
  // Handles a species once however often it occurs. Two clown fish, a tang and a yellow make three
  // species and nine instanced shapes. With no fish, nothing is drawn.
  const draws = [...new Set(kinds)].flatMap(species =>
    addSpecies(
      showcase,
      tank,
      species,
      all.filter(fish => fish.species === species),
    ),
  );
  return moment => {
    let number = 0;
    for (const { swimmer, body, tail } of all) {
      swim(swimmer, number++, moment, body, tail);
      // Also updates the tail, which is a child of the body. It has to run after swim and before
      // the instances are copied.
      body.updateMatrixWorld();
    }
    for (const { shapes, places } of draws) updateInstances(shapes, places);
  };
}
