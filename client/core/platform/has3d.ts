import { once } from '../async.ts';

/** Whether this browser can draw 3D scenes at all. Asked once, and only by what is about to draw one. */
export const has3d = once(() => {
  const context = document.createElement('canvas').getContext('webgl2');
  // Browsers keep only a few of these alive for a page.
  context?.getExtension('WEBGL_lose_context')?.loseContext();
  return context !== null;
});
