import { filmGrade } from '#scene/filmGrade.ts';
import { openCanvas } from '#scene/openCanvas.ts';
import { createCharacterKit } from '../characterKit.ts';

/** The curve takes some of the light. */
const EXPOSURE = 1.1;

/** A canvas in an element, and the characters that can be shown there. Fails where there is no 3D, or no models. */
export async function openStage(container: HTMLElement) {
  const kit = await createCharacterKit();
  try {
    const view = openCanvas(container);
    // People look alike here and in rooms, and white cloth keeps its form.
    view.renderer.toneMapping = filmGrade();
    view.renderer.toneMappingExposure = EXPOSURE;
    return {
      ...view,
      kit,
      /** After all that stood there. */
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
