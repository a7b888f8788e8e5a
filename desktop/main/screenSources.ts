import type { ScreenSource } from '#contract/desktop.ts';

/** A screen or window as the system lists it, with its picture as a data address. */
export type SystemSource = { readonly id: string; readonly name: string; readonly thumbnail: string };

type Size = { readonly width: number; readonly height: number };
type Shell<Source> = { list(thumbnails: Size): Promise<readonly Source[]> };

type Question<Source> = { answer?: (source: Source | null) => void };

const NO_PICTURES: Size = { width: 0, height: 0 };
const PICTURES: Size = { width: 256, height: 144 };

const shownTo = (withPictures: boolean) => (source: SystemSource) => ({
  id: source.id,
  name: source.name,
  thumbnail: withPictures ? source.thumbnail : '',
  kind: source.id.startsWith('screen:') ? ('screen' as const) : ('window' as const),
});

/** Has the page choose the screen or window that it asked to capture. One question at a time. */
export function screenSources<Source extends SystemSource>(
  shell: Shell<Source>,
  show: (sources: readonly ScreenSource[]) => void,
) {
  let pending: Question<Source> | null = null;
  let offered: readonly Source[] = [];
  let picked: Source | null = null;

  return {
    /** The one that was chosen last; its sound can be captured too. Null after a cancelled choice. */
    lastPicked: () => picked,

    /** The page asks for a screen. Null: it gets none. */
    async request(): Promise<Source | null> {
      if (pending) return null;
      const mine: Question<Source> = {};
      const chosen = new Promise<Source | null>(answer => {
        mine.answer = answer;
      });
      pending = mine;
      try {
        offered = await shell.list(NO_PICTURES);
      } catch (error) {
        console.error('Could not list the screens', error);
        pending = null;
        return null;
      }
      show(offered.map(shownTo(false)));
      // Small pictures of every window take a second or two.
      shell.list(PICTURES).then(
        sources => {
          if (pending !== mine) return;
          offered = sources;
          show(sources.map(shownTo(true)));
        },
        error => console.error('Could not draw the screens', error),
      );
      return chosen;
    },

    pick(sourceId: string | null): void {
      picked = offered.find(({ id }) => id === sourceId) ?? null;
      const asked = pending;
      pending = null;
      offered = [];
      asked?.answer?.(picked);
    },

    /** The page that asked is gone, and nobody will choose. */
    cancel(): void {
      pending?.answer?.(null);
      pending = null;
      offered = [];
    },
  };
}
