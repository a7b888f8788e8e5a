import type { DenLayout } from '#contract/places/denLayout.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { changePins, getPhotoPins, pinPhoto } from '#rules/den/photoBoards.ts';
import { validateDen } from '#rules/den/validateDen.ts';
import { isBlank } from '#rules/text/cleanName.ts';

export type DecoratingState = {
  /** The owner's working copy while decorating. */
  readonly draft: DenLayout | null;
  readonly isSaving: boolean;
  readonly saveError: string;
};

/** Pins and removes the photos in the draft that others have pinned or removed since it was made from `original`. */
function updatePhotos(draft: DenLayout, original: DenLayout, current: DenLayout): DenLayout {
  const getUrls = (den: DenLayout) => new Set(getPhotoPins(den).map(({ imageUrl }) => imageUrl));
  const [before, now, own] = [getUrls(original), getUrls(current), getUrls(draft)];
  const kept = changePins(draft, pin => (before.has(pin.imageUrl) && !now.has(pin.imageUrl) ? [] : [pin]));
  return getPhotoPins(current)
    .filter(({ imageUrl }) => !before.has(imageUrl) && !own.has(imageUrl))
    .reduce((den, pin) => pinPhoto(den, pin) ?? den, kept);
}

/** Keeps the owner's changes to their den until they are saved or discarded. */
export function createDecorating(
  get: () => DecoratingState & { readonly den: DenLayout | null },
  set: (part: Partial<DecoratingState>) => void,
  save: (den: DenLayout) => Promise<void>,
) {
  /** The den from which the working copy was made. */
  let original: DenLayout | null = null;

  function stopDecorating() {
    set({ draft: null, saveError: '' });
    emitWindowEvent('den:resume-look');
  }

  return {
    decorate(den: DenLayout | null) {
      original = den;
      set({ draft: structuredClone(den), saveError: '' });
    },
    change: (draft: DenLayout) => set({ draft }),
    stopDecorating,
    /** If saving fails, `saveError` contains the reason, and the working copy stays. */
    async saveDraft() {
      const { draft, den, isSaving } = get();
      if (!draft || !original || isSaving) return;
      // Only new problems stop the save. The others may be things that only newer versions know,
      // and the server checks them.
      const earlierProblems = validateDen(original);
      if (validateDen(draft).some(problem => !earlierProblems.includes(problem))) {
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
        await save(updatePhotos(draft, original, den ?? original));
        stopDecorating();
      } catch (failure) {
        set({ saveError: getFailureText(failure, 'Could not save your den.') });
      }
      set({ isSaving: false });
    },
  };
}
