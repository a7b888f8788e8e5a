import { has3d } from '#core/platform/has3d.ts';
import type { CharacterPreview, PreviewOptions } from './characterPreview.ts';

type PreviewWishes = PreviewOptions & {
  /** Whom it shows first. If this fails, no preview opens. */
  appearance?: Promise<unknown>;
  onReady(preview: CharacterPreview): void;
  onFailure?(error: unknown): void;
};

/**
 * Loads the 3D code and opens a preview in an element; gives the way to close it, at any moment. Importing this costs
 * next to nothing.
 */
export function openPreview(host: HTMLElement, wishes: PreviewWishes): () => void {
  const { appearance, onReady, onFailure, ...options } = wishes;
  let isWanted = true;
  let preview: CharacterPreview | null = null;
  const open = async () => {
    // Before megabytes are loaded that could never be shown.
    if (!has3d()) throw new Error('This browser has no WebGL.');
    const [{ createCharacterPreview }, first] = await Promise.all([
      import('./characterPreview.ts'),
      appearance,
    ]);
    if (!isWanted) return;
    const created = await createCharacterPreview(host, options);
    if (!isWanted) return created.dispose();
    preview = created;
    if (appearance) created.setAppearance(first);
    onReady(created);
  };
  open().catch(error => isWanted && onFailure?.(error));
  return () => {
    isWanted = false;
    preview?.dispose();
  };
}
