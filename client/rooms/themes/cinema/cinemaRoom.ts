/*
 * Assembles the cinema from the theme's builders and returns the handle that updates and disposes
 * of it. The builders share one seeded kit and its random sequence, so their order affects the
 * result. Several of them return halos, which are collected and added together at the end. The
 * projection booth with its beam and the dust in the air are made here as well.
 */
import { CylinderGeometry, DoubleSide, Group, InstancedMesh, Mesh, type Scene, ShaderMaterial } from 'three';
import { CINEMA_HALL, CINEMA_SCREEN } from '#rules/rooms/cinema.ts';
import { ADDED_LIGHT } from '#scene/addedLight.ts';
import { SIDES, type Triple } from '#scene/pieces.ts';
import type { BuiltRoom } from '../kit/builtRoom.ts';
import { addHalos, type Halo } from '../kit/halos.ts';
import { createMotes } from '../kit/motes.ts';
import { createRoomKit, type RoomKit } from '../kit/roomKit.ts';
import { createVelvet } from './curtains.ts';
import { furnishFoyer } from './foyer.ts';
import { buildHall, dressSideWalls, GOLD, weaveCarpet } from './hall.ts';
import { hangPosters } from './posters.ts';
import { buildStage } from './stage.ts';
import { placeStalls } from './stalls.ts';
import { buildTiers } from './tiers.ts';

const SEED = 4242;
const VELVET_AIR = { dusk: '#16040f', air: '#ffa08a', brim: 2.6 };
const MOTES = 160;
const DRIFT = { reach: [0.4, 0.3, 0.4], speed: [0.0002, 0.0003, 0.00025] } as const;

const BOOTH_Y = 6.2;
const BOOTH_X = 1.1;
/**
 * face is 1 where the cone's surface points at the camera and 0 at its outline. near is the
 * texture coordinate along the beam, which runs from 1 at the narrow end to 0 at the wide one.
 */
const BEAM_VERTEX = `varying float face;
varying float near;
void main() {
  vec4 eye = modelViewMatrix * vec4(position, 1.0);
  face = abs(dot(normalize(normalMatrix * normal), normalize(eye.xyz)));
  near = uv.y;
  gl_Position = projectionMatrix * eye;
}`;
/**
 * Raising face to a power hides the cone's hard outline. The squared near fades the beam towards
 * the screen: halfway, the opacity is at most 0.2 * 0.25 = 0.05.
 */
const BEAM_FRAGMENT = `varying float face;
varying float near;
void main() {
  // The opacity matches the brightness, because a page may be visible through the canvas.
  gl_FragColor = vec4(1.0, 0.84, 0.68, pow(face, 2.2) * 0.2 * near * near);
}`;

/** Adds two windows high in the back wall. The film is projected from one of them. */
function openBooth(kit: RoomKit, root: Group): Halo[] {
  const wall = CINEMA_HALL.halfDepth;
  for (const side of SIDES) {
    kit.box([1.1, 0.8, 0.1], [side * BOOTH_X, BOOTH_Y, wall - 0.06], '#1d0a0b', 0.03);
    kit.box(
      [0.9, 0.6, 0.04],
      [side * BOOTH_X, BOOTH_Y, wall - 0.12],
      '#f2e6d6',
      0.01,
      undefined,
      false,
      true,
    );
  }
  const lens = kit.cylinder(0.14, 0.14, 0.06, [BOOTH_X, BOOTH_Y, wall - 0.17], '#ffffff', undefined, true);
  lens.rotation.x = Math.PI / 2;

  const from: Triple = [BOOTH_X, BOOTH_Y, wall - 0.3];
  const to: Triple = [0, CINEMA_SCREEN.centreHeight, CINEMA_SCREEN.z + 0.2];
  const length = Math.hypot(from[0] - to[0], from[1] - to[1], from[2] - to[2]);
  // A cylinder's axis is y, with the narrow top at the positive end. The rotation moves that end
  // to positive z, the side that lookAt turns towards its target, so the beam starts at the booth.
  // The position has to be set before lookAt, which derives the direction from it.
  const beam = new Mesh(
    kit.track(new CylinderGeometry(0.08, 3.4, length, 40, 8, true).rotateX(Math.PI / 2)),
    kit.track(
      new ShaderMaterial({
        vertexShader: BEAM_VERTEX,
        fragmentShader: BEAM_FRAGMENT,
        ...ADDED_LIGHT,
        side: DoubleSide,
        forceSinglePass: true,
      }),
    ),
  );
  beam.position.set((from[0] + to[0]) / 2, (from[1] + to[1]) / 2, (from[2] + to[2]) / 2);
  beam.lookAt(...from);
  beam.renderOrder = 4;
  // Lets pointer rays pass through the beam to whatever is behind it.
  beam.raycast = () => undefined;
  root.add(beam);
  return SIDES.map(side => ({
    at: [side * BOOTH_X, BOOTH_Y, wall - 0.3],
    size: 3,
    color: '#ffe2c0',
    strength: 0.5,
  }));
}

/** Adds dust in the air, but not in front of the screen. */
function addDust(kit: RoomKit) {
  const { halfWidth, halfDepth, height } = CINEMA_HALL;
  const places: Triple[] = [];
  // Draws again until enough places lie outside the block with z below -4 and x between -7 and 7.
  // The hall has to extend beyond that block, or the loop would not end.
  while (places.length < MOTES) {
    const x = 2 * (halfWidth - 0.5) * (kit.random() - 0.5);
    const z = 2 * (halfDepth - 1) * (kit.random() - 0.5);
    const y = 1 + (height - 1.5) * kit.random();
    if (z >= -4 || Math.abs(x) >= 7) places.push([x, y, z]);
  }
  return createMotes(kit, { places, size: 0.035, color: '#ffe8cf', opacity: 0.55 });
}

export function buildCinemaRoom(scene: Scene, colliders: Group): BuiltRoom {
  const root = new Group();
  root.name = 'cinema';
  scene.add(root);
  const kit = createRoomKit(root, colliders, SEED, VELVET_AIR);
  // Changes the gold material before the builders ask for it by the same colour.
  Object.assign(kit.material(GOLD), { roughness: 0.34, metalness: 0.45 });
  const carpet = weaveCarpet(kit);
  const velvet = createVelvet(kit);

  buildHall(kit, carpet);
  const noses = buildTiers(kit, carpet);
  const sconces = dressSideWalls(kit, velvet);
  const { bulbs, halos } = buildStage(kit, velvet);
  placeStalls(kit);
  const foyer = furnishFoyer(kit);
  hangPosters(kit);
  const booth = openBooth(kit, root);
  kit.light([0, 3, -8.5], '#ff8a7a', 5, 12, 1.4);
  const dust = addDust(kit);
  // Runs after the builders have added their meshes. The halos, bulbs and dust join the root later
  // and stay out of the batch.
  kit.batch(mesh => mesh instanceof InstancedMesh, 'Cinema');

  addHalos(kit, root, [...noses, ...sconces, ...halos, ...foyer, ...booth]);
  root.add(bulbs, dust.points);
  return {
    ready: Promise.resolve(),
    setOverview: () => undefined,
    update: time => dust.drift(time, DRIFT),
    dispose: kit.dispose,
  };
}
