import { openCanvas } from '#scene/openCanvas.ts';
import { createCharacterKit } from '../characterKit.ts';

/** A canvas in an element, and the characters that can be shown there. Fails where there is no 3D, or no models. */
export async function openStage(container: HTMLElement) {
  const kit = await createCharacterKit();
  try {
    const view = openCanvas(container);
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
