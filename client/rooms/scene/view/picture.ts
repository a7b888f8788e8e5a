import { type Camera, type Object3D, PCFShadowMap, type Scene } from 'three';
import { ignoreFailure, once, within } from '#core/async.ts';
import { filmGrade } from '#scene/filmGrade.ts';
import { openCanvas } from '#scene/openCanvas.ts';
import type { SceneTheme } from '../surroundings/sceneTheme.ts';
import { readQuality } from './quality.ts';
import { createResolution } from './resolution.ts';

/** A room is shown with its textures, unless they take longer than this. */
const TEXTURES_MS = 1_500;
/** After this long, a frame that halts the page is better than no frame. */
const COMPILE_MS = 5_000;

/** The picture of a room, as finely drawn as its owner wants and the machine can. */
export function openPicture(container: HTMLElement, theme: SceneTheme, onFirst?: () => void) {
  const { antialias, pixelRatio, hasShadows, framesPerSecond } = readQuality();
  const stage = openCanvas(container, { antialias, powerPreference: 'low-power' });
  const { renderer, canvas } = stage;
  canvas.tabIndex = 0;
  canvas.ariaLabel = '3D server lounge';
  // It covers the pages on the television, and lets them be seen through the screen.
  Object.assign(canvas.style, { position: 'relative', zIndex: '1' });
  const startRatio = Math.min(devicePixelRatio, pixelRatio);
  renderer.setPixelRatio(startRatio);
  renderer.toneMapping = filmGrade();
  renderer.shadowMap.enabled = hasShadows && theme !== 'Plain';
  renderer.shadowMap.type = PCFShadowMap;
  // Shadows are drawings too.
  renderer.info.autoReset = false;
  const resolution = createResolution(startRatio, performance.now());
  let drawnAt = performance.now();
  let isShown = false;
  const tellFirst = once(() => onFirst?.());

  /** Settles when something can be drawn without a halt, in the light of the scene that it is for. */
  function compile(object: Object3D, camera: Camera, scene: Scene): Promise<void> {
    const compiling = within(COMPILE_MS, renderer.compileAsync(object, camera, scene));
    return ignoreFailure(compiling, 'the first frame with it then waits for the graphics card');
  }

  return {
    renderer,
    canvas,
    followSize: stage.followSize,
    onLost: stage.onLost,
    dispose: stage.close,
    intervalMs: 1000 / framesPerSecond,
    compile,
    /** Draws from now on, as soon as everything is ready for it. */
    async show(scene: Scene, camera: Camera, textures: Promise<void> | null): Promise<void> {
      if (textures)
        await Promise.all([
          ignoreFailure(within(TEXTURES_MS, textures), 'they can still come later'),
          // All but what shows them is ready by then.
          compile(scene, camera, scene),
        ]);
      await compile(scene, camera, scene);
      isShown = true;
    },
    draw(scene: Scene, camera: Camera, now: number): void {
      if (!isShown) return;
      const ratio = resolution(now - drawnAt, now);
      drawnAt = now;
      if (ratio !== null) renderer.setPixelRatio(ratio);
      renderer.info.reset();
      renderer.render(scene, camera);
      tellFirst();
    },
    /** The next picture, as a JPEG. */
    snapshot(scene: Scene, camera: Camera): Promise<Blob | null> {
      renderer.render(scene, camera);
      return new Promise(resolve => canvas.toBlob(resolve, 'image/jpeg', 0.85));
    },
  };
}
