import { readFile } from 'node:fs/promises';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { vi } from 'vitest';

/** Lets the loader find the models that ship with the page, except those whose address contains `missing`. */
export function serveShippedModels(missing?: string): void {
  vi.spyOn(GLTFLoader.prototype, 'loadAsync').mockImplementation(async function (this: GLTFLoader, url) {
    if (missing && url.includes(missing)) throw new Error(`No ${missing}.`);
    const file = await readFile(`assets/${url}`);
    return this.parseAsync(new Uint8Array(file).buffer, '');
  });
}

/** Provides a page whose canvases can't be painted on, for textures that the test doesn't look at. */
export function serveBlankCanvases(): void {
  const createElement = () => ({ getContext: () => null });
  vi.stubGlobal('document', { createElement, documentElement: { dataset: {} } });
}
