import { type Camera, type Object3D, PCFShadowMap, type Scene } from 'three';
import { ignoreFailure, once, withTimeout } from '#core/async.ts';
import { createFilmGrade } from '#scene/filmGrade.ts';
import { openCanvas } from '#scene/openCanvas.ts';
import type { SceneTheme } from '../surroundings/sceneTheme.ts';
import { readQuality } from './quality.ts';
import { createResolution } from './resolution.ts';

/** Maximum time that a room stays hidden while its textures load. */
const TEXTURES_MS = 1_500;
/** Maximum time to wait for shaders. After that, a frame that blocks the page is better than no frame. */
const COMPILE_MS = 5_000;

/** Creates the canvas of a room, with the quality that the user has chosen and the device can handle. */
export function openPicture(container: HTMLElement, theme: SceneTheme, onFirst?: () => void) {
  const { antialias, pixelRatio, hasShadows, framesPerSecond } = readQuality();
  const stage = openCanvas(container, { antialias, powerPreference: 'low-power' });
  const { renderer, canvas } = stage;
  canvas.tabIndex = 0;
  canvas.ariaLabel = '3D server lounge';
  // The canvas covers the pages on the television, and shows them through a hole in the screen.
  Object.assign(canvas.style, { position: 'relative', zIndex: '1' });
  const startRatio = Math.min(devicePixelRatio, pixelRatio);
  renderer.setPixelRatio(startRatio);
  renderer.toneMapping = createFilmGrade();
  renderer.shadowMap.enabled = hasShadows && theme !== 'Plain';
  renderer.shadowMap.type = PCFShadowMap;
  // Makes `renderer.info` count all draw calls of a frame, including those for shadows.
  renderer.info.autoReset = false;
  const resolution = createResolution(startRatio, performance.now());
  let drawnAt = performance.now();
  let isShown = false;
  const notifyFirstPicture = once(() => onFirst?.());

  /** Compiles an object's shaders for the scene's lighting, so that drawing it doesn't cause a stutter. */
  function compile(object: Object3D, camera: Camera, scene: Scene): Promise<void> {
    const compiling = withTimeout(COMPILE_MS, renderer.compileAsync(object, camera, scene));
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
    /** Starts drawing as soon as everything is ready. */
    async show(scene: Scene, camera: Camera, textures: Promise<void> | null): Promise<void> {
      if (textures)
        await Promise.all([
          ignoreFailure(withTimeout(TEXTURES_MS, textures), 'they can still come later'),
          // Compiles all shaders while the textures load.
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
      notifyFirstPicture();
    },
    /** Returns the scene as a JPEG. */
    snapshot(scene: Scene, camera: Camera): Promise<Blob | null> {
      renderer.render(scene, camera);
      return new Promise(resolve => canvas.toBlob(resolve, 'image/jpeg', 0.85));
    },
  };
}
