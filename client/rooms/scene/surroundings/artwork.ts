import {
  type LoungeFurnitureKit,
  loadLoungeFurnitureKit,
} from '../../themes/furniture/loungeFurnitureKit.ts';
import type { Surroundings } from './surroundings.ts';

type ArtworkOptions = {
  /** The canvas gets data attributes with the loading state. */
  readonly canvas: HTMLCanvasElement;
  readonly surroundings: Surroundings;
  /** Called when the kit for creating bodies has loaded. */
  readonly onKit: (kit: LoungeFurnitureKit) => void;
  readonly onStatus: (text: string) => void;
};

const NO_SURROUNDINGS =
  'Lounge furniture or textures could not load. Close and reopen the room to retry; voice is still connected.';
const NO_BODIES =
  'Room artwork could not load. Close and reopen the lounge to retry; voice is still connected.';

/** Loads the room's textures and people's bodies. The room can be used before they have loaded. */
export function loadArtwork({ canvas, surroundings, onKit, onStatus }: ArtworkOptions) {
  let isDisposed = false;
  let kit: LoungeFurnitureKit | null = null;

  async function follow(name: 'environment' | 'artwork', loading: Promise<void>, failure: string) {
    canvas.dataset[name] = 'loading';
    try {
      await loading;
      if (!isDisposed) canvas.dataset[name] = 'ready';
    } catch (error) {
      if (isDisposed) return;
      console.error(error);
      canvas.dataset[name] = 'error';
      onStatus(failure);
    }
  }
  async function loadBodies(): Promise<void> {
    const loaded = await loadLoungeFurnitureKit();
    if (isDisposed) return loaded.dispose();
    kit = loaded;
    surroundings.furnish(kit);
    onKit(kit);
  }
  if (surroundings.ready) void follow('environment', surroundings.ready, NO_SURROUNDINGS);
  void follow('artwork', loadBodies(), NO_BODIES);

  return {
    /** Call this after disposing all bodies, because they share the kit's models. */
    dispose(): void {
      isDisposed = true;
      kit?.dispose();
    },
  };
}
