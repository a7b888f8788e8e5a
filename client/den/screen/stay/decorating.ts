import type { DenLayout } from '#contract/places/denLayout.ts';
import { isSame } from '#core/records/sameRecords.ts';
import { failureText } from '#core/requests/failure.ts';
import { raise } from '#core/windowEvents.ts';
import { validateDen } from '#rules/den/validateDen.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import type { SaveDen } from './denSaves.ts';
import { mergeDen } from './mergeDen.ts';

export type DecoratingState = {
  /** The owner's working copy while they decorate. */
  readonly draft: DenLayout | null;
  readonly isSaving: boolean;
  readonly saveError: string;
};

/** What the owner has to know before their draft is saved; empty when there is nothing. */
function warningOf({ replaces, left }: ReturnType<typeof mergeDen>): string {
  const photosLeft =
    left.length === 1
      ? "1 new photo doesn't fit on your boards. Make space for it, or save again to leave it out."
      : `${left.length} new photos don't fit on your boards. Make space for them, or save again to leave them out.`;
  return [
    replaces && 'You also changed the furniture in another window. Save again to replace those changes.',
    left.length > 0 && photosLeft,
  ]
    .filter(Boolean)
    .join(' ');
}

/** Photos are pinned at any time, also while nobody decorates. */
const withoutPhotos = ({ items, ...den }: DenLayout) => ({
  ...den,
  items: items.map(({ pins, ...item }) => item),
});

/** The owner's changes to their den, from the first look at the plan until they are saved or given up. */
export function createDecorating(
  get: () => DecoratingState,
  set: (part: Partial<DecoratingState>) => void,
  save: SaveDen,
) {
  /** The den from which the working copy was made. */
  let begun: DenLayout | null = null;
  /** The stored den about which the owner was warned. */
  let warnedOf: DenLayout | null = null;
  /** The last save whose answer was lost: the working copy, and what was sent with all that others had changed. */
  let sent: { readonly draft: DenLayout; readonly den: DenLayout } | null = null;

  function stopDecorating() {
    set({ draft: null, saveError: '' });
    raise('den:resume-look');
  }

  return {
    decorate(den: DenLayout | null) {
      begun = den;
      warnedOf = null;
      sent = null;
      set({ draft: structuredClone(den), saveError: '' });
    },
    change: (draft: DenLayout) => set({ draft }),
    stopDecorating,
    /** What went wrong is told by `saveError`, and the working copy stays. */
    async saveDraft() {
      const { draft, isSaving } = get();
      const from = begun;
      if (!draft || !from || isSaving) return;
      // What is odd in the stored den a newer version may have put there: about that the server decides.
      const known = validateDen(from);
      if (validateDen(draft).some(part => !known.includes(part))) {
        const isUnwritten = draft.items.some(({ text }) => typeof text === 'string' && isBlank(text));
        set({
          saveError: isUnwritten
            ? 'A wall label is empty. Add text or delete it.'
            : 'Some items are outside the room or not allowed.',
        });
        return;
      }
      set({ isSaving: true, saveError: '' });
      try {
        await save(stored => {
          // It was saved: its changes are the owner's own, and can be undone.
          if (sent && isSame(withoutPhotos(stored), withoutPhotos(sent.den))) begun = sent.draft;
          const merged = mergeDen(draft, begun ?? from, stored);
          const warning = warningOf(merged);
          if (warning && !isSame(warnedOf, stored)) {
            warnedOf = stored;
            throw new Error(warning);
          }
          sent = { draft, den: merged.den };
          return merged.den;
        });
        stopDecorating();
      } catch (failure) {
        set({ saveError: failureText(failure, 'Could not save your den.') });
      }
      set({ isSaving: false });
    },
  };
}
