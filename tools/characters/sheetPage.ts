import { PerspectiveCamera, Scene, WebGLRenderer } from 'three';
import { createCharacterKit } from '../../client/characters/kit/characterKit.ts';
import { meshesIn } from '../../client/characters/kit/models.ts';
import { lightScene } from '../../client/characters/stage/lighting.ts';
import { createPlatformKit } from '../../client/characters/stage/platform.ts';
import { wait } from '../../client/core/async.ts';
import type { Sheet } from './sheets.ts';

const WIDTH = 260;
const HEIGHT = 340;
const FRAME_SECONDS = 0.05;

/** Draws everybody of a sheet as the client shows them, one after the other. */
export async function drawSheet({ people, closer = 1, turn = 0.35, platform }: Sheet): Promise<void> {
  const kit = await createCharacterKit();
  const renderer = new WebGLRenderer({ antialias: true, alpha: true, preserveDrawingBuffer: true });
  renderer.setSize(WIDTH, HEIGHT);
  const camera = new PerspectiveCamera(32, WIDTH / HEIGHT, 0.1, 25);
  for (const { label, look, pose = 'idle', emote, seconds = 1, tablet = false } of people) {
    const scene = new Scene();
    lightScene(scene);
    if (platform) scene.add(createPlatformKit().create(platform));
    const body = kit.create(look, { tablet, petStageRadius: platform });
    scene.add(body.object);
    // Some models come later than the body. The pet of another body is loaded when its own is.
    const pet = kit.pet(look.pet ?? 0, '#ffffff');
    await pet?.ready;
    pet?.dispose();
    while (meshesIn(body.object).length === 0) await wait(50);
    if (emote) body.emote(emote);
    if (pose === 'sit') body.object.position.y = 0.55;
    for (let time = 0; time < seconds; time += FRAME_SECONDS) {
      if (pose === 'walk') body.object.position.z += FRAME_SECONDS;
      body.animate(pose, FRAME_SECONDS);
    }
    const middle = closer > 1.5 ? 1.6 : platform ? 0.8 : 1;
    const away = 4.4 / closer;
    const { z } = body.object.position;
    camera.position.set(Math.sin(turn) * away, middle + 0.35 / closer, z + Math.cos(turn) * away);
    camera.lookAt(0, middle, z);
    renderer.render(scene, camera);
    const picture = document.createElement('figure');
    const image = new Image(WIDTH, HEIGHT);
    image.src = renderer.domElement.toDataURL();
    picture.append(image, label);
    document.body.append(picture);
    body.dispose();
  }
  kit.dispose();
}
