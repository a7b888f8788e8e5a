import { createFilmGrade } from '#scene/filmGrade.ts';
import { openCanvas } from '#scene/openCanvas.ts';
import { createCharacterKit } from '../characterKit.ts';

/** Compensates for the tone mapping, which makes the picture darker. */
const EXPOSURE = 1.1;

/**
 * Opens a canvas in an element, with the characters that can be shown there. Rejects if 3D isn't available
 * or models can't be loaded.
 */
export async function openStage(container: HTMLElement) {
  const kit = await createCharacterKit();
  try {
    const view = openCanvas(container);
    // Characters look the same here as in rooms, and folds stay visible in white cloth.
    view.renderer.toneMapping = createFilmGrade();
    view.renderer.toneMappingExposure = EXPOSURE;
    return {
      ...view,
      kit,
      /** Call this after disposing everything on the stage. */
      close(): void {
        kit.dispose();
        view.close();
      },
    };
  } catch (error) {
    kit.dispose();
    throw error;
  }
}
