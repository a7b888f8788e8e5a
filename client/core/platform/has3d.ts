import { once } from '../async.ts';

/** True if this browser can draw 3D scenes. Only checked once, when first needed. */
export const has3d = once(() => {
  const context = document.createElement('canvas').getContext('webgl2');
  // Browsers keep only a few WebGL contexts alive for each page.
  context?.getExtension('WEBGL_lose_context')?.loseContext();
  return context !== null;
});
