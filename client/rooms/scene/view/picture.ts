import { type Camera, PCFShadowMap, type Scene } from 'three';
import { openCanvas } from '#scene/openCanvas.ts';
import { filmGrade } from '../../themes/kit/filmGrade.ts';
import type { SceneTheme } from '../surroundings/sceneTheme.ts';
import { readQuality } from './quality.ts';
import { createResolution } from './resolution.ts';

/** The picture of a room, as finely drawn as its owner wants and the machine can. */
export function openPicture(container: HTMLElement, theme: SceneTheme) {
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

  return {
    renderer,
    canvas,
    followSize: stage.followSize,
    onLost: stage.onLost,
    dispose: stage.close,
    intervalMs: 1000 / framesPerSecond,
    draw(scene: Scene, camera: Camera, now: number): void {
      const ratio = resolution(now - drawnAt, now);
      drawnAt = now;
      if (ratio !== null) renderer.setPixelRatio(ratio);
      renderer.info.reset();
      renderer.render(scene, camera);
    },
    /** The next picture, as a JPEG. */
    snapshot(scene: Scene, camera: Camera): Promise<Blob | null> {
      renderer.render(scene, camera);
      return new Promise(resolve => canvas.toBlob(resolve, 'image/jpeg', 0.85));
    },
  };
}
