import { WebGLRenderer, type WebGLRendererParameters } from 'three';
import { combineStops } from '#core/listeners.ts';

const MAX_PIXEL_RATIO = 1.5;
/** Enough time for the browser to paint a change of the page. */
const PAINTED_MS = 100;

export type ViewSize = { readonly width: number; readonly height: number };

/** Creates a renderer, and adds its canvas to an element. Throws if 3D isn't available. */
export function openCanvas(container: HTMLElement, parameters?: WebGLRendererParameters) {
  const renderer = new WebGLRenderer({ antialias: true, alpha: true, ...parameters });
  // Skips checking the shaders for errors, because the page would have to wait for the GPU.
  renderer.debug.checkShaderErrors = false;
  renderer.setPixelRatio(Math.min(devicePixelRatio, MAX_PIXEL_RATIO));
  const canvas = renderer.domElement;
  container.append(canvas);

  const stops: (() => void)[] = [];
  function listen(event: string, callback: () => void): void {
    canvas.addEventListener(event, callback);
    stops.push(() => canvas.removeEventListener(event, callback));
  }
  // Hides the canvas, because browsers would show it white until the context is restored.
  listen('webglcontextlost', () => {
    canvas.style.visibility = 'hidden';
  });
  listen('webglcontextrestored', () => {
    canvas.style.visibility = '';
  });

  return {
    renderer,
    canvas,
    /** Resizes the canvas with its element. Calls `draw` with the size immediately, and after every change. */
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
      stops.push(() => sizes.disconnect());
      resize();
    },
    /** Calls `callback` with true when the WebGL context is lost, and with false when it is restored. */
    onLost(callback: (isLost: boolean) => void): void {
      listen('webglcontextlost', () => callback(true));
      listen('webglcontextrestored', () => callback(false));
    },
    /** Call this after disposing everything on the canvas. */
    close(): void {
      combineStops(stops)();
      renderer.dispose();
      canvas.remove();
      // Browsers limit the number of contexts, and would take one from a canvas that is still in use. Releasing the context
      // blocks the page, so let whatever replaces the canvas appear first.
      setTimeout(() => renderer.forceContextLoss(), PAINTED_MS);
    },
  };
}
