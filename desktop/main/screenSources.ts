import type { ScreenSource } from '#contract/desktop.ts';

/** A screen or window as the system lists it, with its picture as a data address. */
export type SystemSource = { readonly id: string; readonly name: string; readonly thumbnail: string };

type Size = { readonly width: number; readonly height: number };
type Shell<Source> = { list(thumbnails: Size): Promise<readonly Source[]> };

type Question<Source> = { readonly number: number; answer?: (source: Source | null) => void };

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
  show: (sources: readonly ScreenSource[], question: number) => void,
) {
  let asked = 0;
  let pending: Question<Source> | null = null;
  let offered: readonly Source[] = [];
  let picked: Source | null = null;

  return {
    /** The one that was chosen last; its sound can be captured too. Null after a cancelled choice. */
    lastPicked: () => picked,

    /** The page asks for a screen. Null: it gets none. */
    async request(): Promise<Source | null> {
      if (pending) return null;
      asked += 1;
      const mine: Question<Source> = { number: asked };
      const chosen = new Promise<Source | null>(answer => {
        mine.answer = answer;
      });
      pending = mine;
      const showTo = (sources: readonly Source[], withPictures: boolean) => {
        // Nobody waits for it any more, or the page is another one.
        if (pending !== mine) return;
        offered = sources;
        show(sources.map(shownTo(withPictures)), mine.number);
      };
      try {
        showTo(await shell.list(NO_PICTURES), false);
      } catch (error) {
        console.error('Could not list the screens', error);
        if (pending === mine) pending = null;
        return null;
      }
      // Small pictures of every window take a second or two.
      shell.list(PICTURES).then(
        sources => showTo(sources, true),
        error => console.error('Could not draw the screens', error),
      );
      return chosen;
    },

    pick(sourceId: string | null, question: number): void {
      if (pending?.number !== question) return;
      picked = offered.find(({ id }) => id === sourceId) ?? null;
      const { answer } = pending;
      pending = null;
      offered = [];
      answer?.(picked);
    },

    /** The page that asked is gone, and nobody will choose. */
    cancel(): void {
      pending?.answer?.(null);
      pending = null;
      offered = [];
    },
  };
}
