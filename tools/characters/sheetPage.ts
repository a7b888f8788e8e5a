/*
 * Takes one still picture per portrait, inside a browser page with WebGL. One renderer, camera,
 * floor, seat and bed serve all portraits, while each portrait gets a scene and a body of its own.
 * The body is created, posed and then animated in fixed time steps without drawing, so the pose
 * depends on the requested seconds and not on how fast the machine renders. Only the final state
 * is rendered and handed on with its label, before the next portrait reuses the canvas.
 */
import {
  BoxGeometry,
  Mesh,
  MeshStandardMaterial,
  PerspectiveCamera,
  PlaneGeometry,
  Scene,
  WebGLRenderer,
} from 'three';
import { SEAT_EDGE } from '../../client/characters/body/motion/seatedLegs.ts';
import { createCharacterKit } from '../../client/characters/characterKit.ts';
import { getNeckHeight } from '../../client/characters/preview/neckHeight.ts';
import { lightScene } from '../../client/characters/stage/lightScene.ts';
import { createPlatformKit } from '../../client/characters/stage/platformKit.ts';
import { wait } from '../../client/core/async.ts';
import { createFilmGrade } from '../../client/scene/filmGrade.ts';
import { getMeshes } from '../../client/scene/models.ts';
import { repeatableRandom } from '../../client/scene/paintTexture.ts';
import { getPicture, showFigure } from '../pictures/showFigure.ts';
import type { Sheet } from './readSheet.ts';

const WIDTH = 260;
const HEIGHT = 340;
const FRAME_SECONDS = 0.05;
const SEAT = 0.55;
const MATTRESS = 0.5;
const WALK_SPEED = 3;

/** Draws each character of a sheet as the client shows it, one after the other. */
export async function drawSheet({ portraits, closer, turn, at, platform }: Sheet): Promise<void> {
  const kit = await createCharacterKit();
  const renderer = new WebGLRenderer({ antialias: true, alpha: true, preserveDrawingBuffer: true });
  renderer.setSize(WIDTH, HEIGHT);
  renderer.toneMapping = createFilmGrade();
  renderer.toneMappingExposure = 1.1;
  const camera = new PerspectiveCamera(28, WIDTH / HEIGHT, 0.1, 25);
  const floor = new Mesh(new PlaneGeometry(8, 8), new MeshStandardMaterial({ color: '#4a3f78' }));
  floor.rotation.x = -Math.PI / 2;
  const wood = new MeshStandardMaterial({ color: '#8f7fd0' });
  const seat = new Mesh(new BoxGeometry(0.65, 0.1, 0.6), wood);
  // The top of the seat ends up at exactly 0.55 (centre at 0.5 plus half its height), and its
  // front edge at `SEAT_EDGE`.
  seat.position.set(0, SEAT - 0.05, SEAT_EDGE - 0.3);
  const bed = new Mesh(new BoxGeometry(1, 0.25, 2.1), wood);
  bed.position.set(0, MATTRESS - 0.125, -0.9);
  for (const { label, look, pose: given, emote, seconds, tablet } of portraits) {
    const isLying = given === 'lie';
    const pose = isLying ? 'idle' : given;
    const scene = new Scene();
    lightScene(scene);
    if (isLying) scene.add(bed);
    if (pose === 'sit') scene.add(seat);
    // An object has one parent in three.js, so adding the shared floor, seat or bed takes it out
    // of the previous portrait's scene. A platform radius of 0 counts as none.
    scene.add(platform ? createPlatformKit().create(platform) : floor);
    // Uses the same random numbers for every picture, so that pictures of one walk match.
    Math.random = repeatableRandom(7);
    const body = kit.create(look, { tablet, petStageRadius: platform });
    scene.add(body.object);
    // Wait for models that load later. Creating the same pet separately shows when the pet's model has loaded.
    const pet = kit.pet(look.pet ?? 0, '#ffffff');
    await pet?.ready;
    pet?.dispose();
    while (getMeshes(body.object).length === 0) await wait(50);
    if (pose === 'sit') body.object.position.y = SEAT;
    if (isLying) {
      // Turns the body face up with its head towards negative z, where the bed extends. The lift
      // by `backDepth` lays its back on the mattress instead of its centre line.
      body.object.rotation.x = -Math.PI / 2;
      body.object.position.y = MATTRESS + body.backDepth;
    }
    body.animate(pose, 0.2);
    if (emote) body.emote(emote);
    // One second makes 20 steps of 0.05, in which a walker covers 3 m. The margin of 0.001 keeps
    // rounding errors in the sum from adding a step.
    for (let time = 0; time < seconds - 0.001; time += FRAME_SECONDS) {
      if (pose === 'walk') body.object.position.z += WALK_SPEED * FRAME_SECONDS;
      body.animate(pose, FRAME_SECONDS);
    }
    const neck = getNeckHeight(body.object) ?? 1.4;
    // An explicit `at` wins, even 0. With `closer` at 2.5 and a neck at 1.4, the camera aims at
    // 1.64 from 1.68 away and 0.14 higher up.
    const middle = at ?? (isLying ? 0.5 : closer >= 2 ? neck + 0.24 : platform ? 0.7 : 0.95);
    const away = (isLying ? 5.4 : 4.2) / closer;
    const z = isLying ? -0.8 : body.object.position.z;
    camera.position.set(Math.sin(turn) * away, middle + 0.35 / closer, z + Math.cos(turn) * away);
    camera.lookAt(0, middle, z);
    // Keeps the floor under a walker, and brings it back for the portrait after a walk.
    floor.position.z = z;
    renderer.render(scene, camera);
    showFigure(label, getPicture(renderer));
    body.dispose();
  }
  kit.dispose();
}
