import { WebGLRenderer, type WebGLRendererParameters } from 'three';
import { together } from '#core/listeners.ts';

const MAX_PIXEL_RATIO = 1.5;
/** By then, a change of the page is painted. */
const PAINTED_MS = 100;

export type ViewSize = { readonly width: number; readonly height: number };

/** A canvas in an element, and what draws there. Fails where there is no 3D. */
export function openCanvas(container: HTMLElement, parameters?: WebGLRendererParameters) {
  const renderer = new WebGLRenderer({ antialias: true, alpha: true, ...parameters });
  // Asking after every shader makes the page wait for the graphics card.
  renderer.debug.checkShaderErrors = false;
  renderer.setPixelRatio(Math.min(devicePixelRatio, MAX_PIXEL_RATIO));
  const canvas = renderer.domElement;
  container.append(canvas);

  const ends: (() => void)[] = [];
  function listen(event: string, heard: () => void): void {
    canvas.addEventListener(event, heard);
    ends.push(() => canvas.removeEventListener(event, heard));
  }
  // Until the graphics card is back, browsers would show a white sheet.
  listen('webglcontextlost', () => {
    canvas.style.visibility = 'hidden';
  });
  listen('webglcontextrestored', () => {
    canvas.style.visibility = '';
  });

  return {
    renderer,
    canvas,
    /** Keeps the picture as large as the element. `draw` hears the size at once and after every change. */
    followSize(draw: (size: ViewSize) => void): void {
      const resize = () => {
        const size = {
          width: Math.max(1, container.clientWidth),
          height: Math.max(1, container.clientHeight),
        };
        renderer.setSize(size.width, size.height);
        draw(size);
      };
      const sizes = new ResizeObserver(resize);
      sizes.observe(container);
      ends.push(() => sizes.disconnect());
      resize();
    },
    /** Hears when the graphics card takes everything away, and when it is back. */
    onLost(heard: (isLost: boolean) => void): void {
      listen('webglcontextlost', () => heard(true));
      listen('webglcontextrestored', () => heard(false));
    },
    /** After all that is shown there. */
    close(): void {
      together(ends)();
      renderer.dispose();
      canvas.remove();
      // Browsers only keep a few contexts alive, and would take one from a canvas that is still in use. This waits for the
      // graphics card, so whatever replaces the canvas is painted first: someone who leaves a room sees it immediately.
      setTimeout(() => renderer.forceContextLoss(), PAINTED_MS);
    },
  };
}
