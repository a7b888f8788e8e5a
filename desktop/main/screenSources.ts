import type { ScreenSource } from '#contract/desktop.ts';

/** A screen or window as the system lists it. The thumbnail is a data URL. */
export type SystemSource = { readonly id: string; readonly name: string; readonly thumbnail: string };

type Size = { readonly width: number; readonly height: number };
type Shell<Source> = { list(thumbnails: Size): Promise<readonly Source[]> };

type Request<Source> = { answer?: (source: Source | null) => void };

const NO_PICTURES: Size = { width: 0, height: 0 };
const PICTURES: Size = { width: 256, height: 144 };

const toScreenSource = ({ id, name, thumbnail }: SystemSource): ScreenSource => ({
  id,
  name,
  thumbnail,
  kind: id.startsWith('screen:') ? 'screen' : 'window',
});

/** Lets the user choose the screen or window to share, one request at a time. */
export function screenSources<Source extends SystemSource>(
  shell: Shell<Source>,
  show: (sources: readonly ScreenSource[]) => void,
) {
  let pending: Request<Source> | null = null;
  let offered: readonly Source[] = [];
  let picked: Source | null = null;

  return {
    /** The screen or window that was chosen last, so that its sound can be captured, too. Null if the user cancelled. */
    lastPicked: () => picked,

    /** Called when the page wants to capture a screen. Resolves to null if nothing was chosen. */
    async request(): Promise<Source | null> {
      if (pending) return null;
      const mine: Request<Source> = {};
      const chosen = new Promise<Source | null>(answer => {
        mine.answer = answer;
      });
      pending = mine;
      const showTo = (sources: readonly Source[]) => {
        // Nothing to do if the request was cancelled or the page was reloaded.
        if (pending !== mine) return;
        offered = sources;
        show(sources.map(toScreenSource));
      };
      try {
        showTo(await shell.list(NO_PICTURES));
      } catch (error) {
        console.error('Could not list the screens', error);
        if (pending === mine) pending = null;
        return null;
      }
      // Thumbnails of all windows take a second or two, so they are added later.
      shell.list(PICTURES).then(showTo, error => console.error('Could not draw the screens', error));
      return chosen;
    },

    pick(sourceId: string | null): void {
      picked = offered.find(({ id }) => id === sourceId) ?? null;
      const answer = pending?.answer;
      pending = null;
      offered = [];
      answer?.(picked);
    },

    /** Called when the page that requested the screen has reloaded or crashed. */
    cancel(): void {
      pending?.answer?.(null);
      pending = null;
      offered = [];
    },
  };
}
