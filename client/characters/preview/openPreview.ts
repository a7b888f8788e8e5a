import { has3d } from '#core/platform/has3d.ts';
import type { CharacterPreview, PreviewOptions } from './characterPreview.ts';

type OpenPreviewOptions = PreviewOptions & {
  /** The first appearance to show. If this rejects, no preview opens. */
  appearance?: Promise<unknown>;
  onReady(preview: CharacterPreview): void;
  onFailure?(error: unknown): void;
};

/**
 * Loads the 3D code and opens a preview in an element. Returns a function that closes it, even while it is still loading.
 * This file is small enough to import at startup.
 */
export function openPreview(host: HTMLElement, request: OpenPreviewOptions): () => void {
  const { appearance, onReady, onFailure, ...options } = request;
  let isOpen = true;
  let preview: CharacterPreview | null = null;
  const open = async () => {
    // Check this before loading megabytes that could never be shown.
    if (!has3d()) throw new Error('This browser has no WebGL.');
    const [{ createCharacterPreview }, first] = await Promise.all([
      import('./characterPreview.ts'),
      appearance,
    ]);
    if (!isOpen) return;
    const created = await createCharacterPreview(host, options);
    if (!isOpen) return created.dispose();
    preview = created;
    if (appearance) created.setAppearance(first);
    onReady(created);
  };
  open().catch(error => isOpen && onFailure?.(error));
  return () => {
    isOpen = false;
    preview?.dispose();
  };
}
