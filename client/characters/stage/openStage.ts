import { WebGLRenderer } from 'three';
import { createCharacterKit } from '../characterKit.ts';

const MAX_PIXEL_RATIO = 1.5;

/**
 * A canvas in an element, and the characters that can be shown there. Fails where there is no 3D, or no models can be
 * had.
 */
export async function openStage(container: HTMLElement) {
  const kit = await createCharacterKit();
  let renderer: WebGLRenderer;
  try {
    renderer = new WebGLRenderer({ antialias: true, alpha: true });
  } catch (error) {
    kit.dispose();
    throw error;
  }
  // Asking after every shader makes the page wait for the graphics card.
  renderer.debug.checkShaderErrors = false;
  renderer.setPixelRatio(Math.min(devicePixelRatio, MAX_PIXEL_RATIO));
  const canvas = renderer.domElement;
  container.append(canvas);
  return {
    kit,
    renderer,
    canvas,
    /** After all that stood there. */
    close(): void {
      kit.dispose();
      renderer.dispose();
      // Browsers keep only a few of these alive, and would take one from a stage that is still there.
      renderer.forceContextLoss();
      canvas.remove();
    },
  };
}
