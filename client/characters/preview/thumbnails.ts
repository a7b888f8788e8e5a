import {
  Box3,
  DirectionalLight,
  HemisphereLight,
  MathUtils,
  type Object3D,
  PerspectiveCamera,
  Scene,
  SkinnedMesh,
  SRGBColorSpace,
  Vector3,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three';
import { createQueue, nextFrame, wait } from '#core/async.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import { getMeshes } from '#scene/models.ts';
import type { CharacterKit } from '../body/characterBody.ts';
import { getNeckHeight } from './neckHeight.ts';

/** Width and height in pixels. */
const SIZE = 192;
const FIELD_OF_VIEW = 26;
const CHECK_MS = 100;
const CHECKS = 100;

type Subject = {
  readonly object: Object3D;
  /** Settles when the subject can be drawn. */
  arrive(): Promise<unknown>;
  /** Called just before the picture is taken. */
  pose(): void;
  dispose(): void;
};

/** Waits until the model has loaded. After ten seconds, whatever is there is drawn. */
async function awaitModel(object: Object3D, isWanted: () => boolean): Promise<void> {
  for (let check = 0; check < CHECKS && isWanted(); check += 1) {
    if (getMeshes(object).some(mesh => mesh instanceof SkinnedMesh)) return;
    await wait(CHECK_MS);
  }
}

function aim(camera: PerspectiveCamera, object: Object3D, isHead: boolean): void {
  object.updateMatrixWorld(true);
  const box = new Box3().setFromObject(object, true);
  const { x: width, y: height } = box.getSize(new Vector3());
  // Slim people have small heads, but a large head can be wider than half the body. Wings and tails may be cut off.
  const tall = 1.2 * (box.max.y - (getNeckHeight(object) ?? box.max.y));
  const head = Math.max(tall, Math.min(0.48 * height, 1.4 * width), Math.min(width, 0.62 * height));
  const framed = isHead ? head : Math.max(height, 0.9 * width) * 1.08;
  // Leave room for a name below the face.
  const down = Math.max(0.46 * tall, Math.min(0.22 * height, 0.46 * head));
  const middle = isHead ? box.max.y - down : box.min.y + height / 2;
  const away = framed / 2 / Math.tan(MathUtils.degToRad(FIELD_OF_VIEW / 2));
  camera.position.set(0, middle + 0.05 * framed, away);
  camera.lookAt(0, middle, 0);
}

/** Turns pixels into a data URL. The rows are from bottom to top, and the colours have premultiplied alpha. */
function createPicture(pixels: Uint8ClampedArray): string {
  const canvas = document.createElement('canvas');
  canvas.width = canvas.height = SIZE;
  const paint = canvas.getContext('2d');
  if (!paint) throw new Error('This browser cannot draw pictures.');
  const picture = paint.createImageData(SIZE, SIZE);
  const row = 4 * SIZE;
  for (let y = 0; y < SIZE; y += 1)
    picture.data.set(pixels.subarray(y * row, (y + 1) * row), (SIZE - 1 - y) * row);
  const { data } = picture;
  for (let at = 0; at < data.length; at += 4) {
    const alpha = data[at + 3] ?? 0;
    if (alpha === 0 || alpha === 255) continue;
    for (let channel = at; channel < at + 3; channel += 1)
      data[channel] = ((data[channel] ?? 0) * 255) / alpha;
  }
  paint.putImageData(picture, 0, 0);
  return canvas.toDataURL('image/png');
}

/** Takes small pictures of characters and pets, one after the other, with the renderer of a stage. */
export function createThumbnails(renderer: WebGLRenderer, kit: CharacterKit) {
  const scene = new Scene();
  const key = new DirectionalLight('#fff0db', 3);
  key.position.set(2, 4, 5);
  scene.add(new HemisphereLight('#f0f5ff', '#55536e', 2.6), key);
  const camera = new PerspectiveCamera(FIELD_OF_VIEW, 1, 0.05, 20);

  const enqueue = createQueue();
  const closing = new AbortController();
  const closed = new Promise<never>((_resolve, reject) => {
    closing.signal.addEventListener('abort', () => reject(closing.signal.reason));
  });
  // Handled here, or the browser would report an unhandled rejection.
  closed.catch(() => undefined);
  let shown: Subject | null = null;
  /** Kept until the next picture is taken: shaders are freed with the last body that uses them. */
  let previous: Subject | null = null;
  const clear = () => {
    shown?.object.removeFromParent();
    previous?.dispose();
    previous = shown;
    shown = null;
  };

  async function shoot(object: Object3D, isHead: boolean): Promise<string> {
    scene.add(object);
    aim(camera, object, isHead);
    const target = new WebGLRenderTarget(SIZE, SIZE, {
      samples: 4,
      colorSpace: SRGBColorSpace,
      internalFormat: 'RGBA8',
    });
    // The renderer applies tone mapping only to the screen, and to render targets marked as a headset's.
    Object.assign(target, { isXRRenderTarget: true });
    const pixels = new Uint8ClampedArray(4 * SIZE * SIZE);
    const drawTo = <Result>(draw: () => Result): Result => {
      renderer.setRenderTarget(target);
      try {
        return draw();
      } finally {
        renderer.setRenderTarget(null);
      }
    };
    try {
      // The page stays responsive while the graphics card prepares and draws.
      await drawTo(() => renderer.compileAsync(scene, camera));
      drawTo(() => {
        renderer.clear();
        renderer.render(scene, camera);
      });
      await renderer.readRenderTargetPixelsAsync(target, 0, 0, SIZE, SIZE, pixels);
    } finally {
      target.dispose();
    }
    return createPicture(pixels);
  }

  const take = (isHead: boolean, make: () => Subject | null) =>
    enqueue(async () => {
      // Let the stage draw a frame between two pictures.
      await Promise.race([nextFrame(), closed]);
      shown = make();
      if (!shown) return '';
      try {
        await Promise.race([shown.arrive(), closed]);
        shown.pose();
        return await Promise.race([shoot(shown.object, isHead), closed]);
      } finally {
        clear();
      }
    });

  return {
    /** Returns a picture of this character, or only of its head, as a data URL. */
    thumbnail: (appearance: unknown, headOnly = false): Promise<string> =>
      take(headOnly, () => {
        const bare = { ...normalizeAppearance(appearance), aura: 0, trail: 0, pet: 0 };
        const body = kit.create(headOnly ? { ...bare, heldItem: 0 } : bare);
        return {
          object: body.object,
          arrive: () => awaitModel(body.object, () => shown?.object === body.object),
          pose() {
            body.animate('idle', 0);
            body.object.rotation.y = -0.35;
          },
          dispose: body.dispose,
        };
      }),
    /** Returns a picture of the pet at this index in the list, as a data URL. Returns '' for "none". */
    petThumbnail: (index: number, color: string): Promise<string> =>
      take(false, () => {
        const pet = kit.pet(index, color);
        return (
          pet && {
            object: pet.object,
            arrive: async () => pet.ready,
            pose() {
              pet.update(0, { moving: false });
              pet.object.rotation.y = 0.55;
            },
            dispose: pet.dispose,
          }
        );
      }),
    /** Call this before disposing the kit. Pictures that aren't finished reject. */
    dispose(): void {
      closing.abort(new Error('The stage has closed.'));
      clear();
      // Removes the previous picture's subject, too, which is otherwise kept until the next picture.
      clear();
    },
  };
}
