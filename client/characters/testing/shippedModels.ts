import { readFile } from 'node:fs/promises';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { vi } from 'vitest';

/** Lets the loader find the models that ship with the page; those whose address holds `missing` cannot be had. */
export function serveShippedModels(missing?: string): void {
  vi.spyOn(GLTFLoader.prototype, 'loadAsync').mockImplementation(async function (this: GLTFLoader, url) {
    if (missing && url.includes(missing)) throw new Error(`No ${missing}.`);
    const file = await readFile(`assets/${url}`);
    return this.parseAsync(new Uint8Array(file).buffer, '');
  });
}

/** A page with canvases that nothing can be painted on, for textures that nobody looks at. */
export function serveBlankCanvases(): void {
  const createElement = () => ({ getContext: () => null });
  vi.stubGlobal('document', { createElement, documentElement: { dataset: {} } });
}
