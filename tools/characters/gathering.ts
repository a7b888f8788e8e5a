import {
  DirectionalLight,
  HemisphereLight,
  Mesh,
  MeshStandardMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  WebGLRenderer,
} from 'three';
import { createCharacterKit } from '../../client/characters/characterKit.ts';
import { wait } from '../../client/core/async.ts';
import { GUESTS } from './guests.ts';

const FRAMES = 300;
const FRAME_SECONDS = 1 / 30;

export type Gathering = {
  /** Draw calls of one frame, shadows included. */
  readonly calls: number;
  readonly triangles: number;
  /** JavaScript time for animating everyone in one frame, in milliseconds. */
  readonly moving: number;
  /** The longest time that one arrival blocked the main thread, in milliseconds. */
  readonly longestArrival: number;
};

/** Adds twelve people and eight pets, lets some of them walk, and measures the cost. */
export async function gather(): Promise<Gathering> {
  const kit = await createCharacterKit();
  const renderer = new WebGLRenderer();
  renderer.setSize(320, 200);
  renderer.shadowMap.enabled = true;
  renderer.info.autoReset = false;
  const scene = new Scene();
  const sun = new DirectionalLight('#fff1d9', 2.2);
  sun.position.set(-9, 12, 8);
  sun.castShadow = true;
  Object.assign(sun.shadow.camera, { left: -15, right: 15, top: 15, bottom: -15, far: 40 });
  const floor = new Mesh(new PlaneGeometry(30, 30), new MeshStandardMaterial());
  floor.rotation.x = -Math.PI / 2;
  floor.receiveShadow = true;
  scene.add(new HemisphereLight(), sun, floor);
  const camera = new PerspectiveCamera(50, 1.6, 0.1, 60);
  camera.position.set(0, 6, 11);
  camera.lookAt(0, 0.5, 0);

  let longestArrival = 0;
  const people = [];
  for (const [at, guest] of GUESTS.entries()) {
    await kit.prepare(guest);
    await wait(20);
    const start = performance.now();
    const body = kit.create(guest);
    scene.add(body.object);
    body.animate('idle', 0);
    longestArrival = Math.max(longestArrival, performance.now() - start);
    body.object.position.set(((at % 4) - 1.5) * 2, 0, (Math.floor(at / 4) - 1) * 2.2);
    people.push(body);
  }
  await wait(1000);
  const start = performance.now();
  for (let frame = 0; frame < FRAMES; frame += 1)
    for (const [at, body] of people.entries()) body.animate(at % 3 === 0 ? 'walk' : 'idle', FRAME_SECONDS);
  const moving = (performance.now() - start) / FRAMES;

  renderer.render(scene, camera);
  renderer.info.reset();
  renderer.render(scene, camera);
  const { calls, triangles } = renderer.info.render;
  // Leaves out the floor, which belongs to the room.
  return { calls: calls - 1, triangles: triangles - 2, moving, longestArrival };
}
