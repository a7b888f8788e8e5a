import type { DenLayout } from '#contract/places/denLayout.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { isEqual } from '#core/records/equalRecords.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { validateDen } from '#rules/den/validateDen.ts';
import { isBlank } from '#rules/text/cleanName.ts';
import type { SaveDen } from './denSaves.ts';
import { mergeDen } from './mergeDen.ts';

export type DecoratingState = {
  /** The owner's working copy while decorating. */
  readonly draft: DenLayout | null;
  readonly isSaving: boolean;
  readonly saveError: string;
};

/** Returns what the owner should know before the draft is saved. Empty if there is nothing. */
function getWarning({ replaces, left }: ReturnType<typeof mergeDen>): string {
  const photosLeft =
    left.length === 1
      ? "1 new photo doesn't fit on your boards. Make space for it, or save again to leave it out."
      : `${left.length} new photos don't fit on your boards. Make space for them, or save again to leave them out.`;
  return [
    replaces &&
      'You also changed the furniture in another window or on another device. Save again to replace those changes.',
    left.length > 0 && photosLeft,
  ]
    .filter(Boolean)
    .join(' ');
}

/** Returns a den without its photos, for comparing. Photos can be pinned at any time, even when nobody is decorating. */
const withoutPhotos = ({ items, ...den }: DenLayout) => ({
  ...den,
  items: items.map(({ pins, ...item }) => item),
});

/** Keeps the owner's changes to their den until they are saved or discarded. */
export function createDecorating(
  get: () => DecoratingState,
  set: (part: Partial<DecoratingState>) => void,
  save: SaveDen,
) {
  /** The den from which the working copy was made. */
  let original: DenLayout | null = null;
  /** The saved den that the last warning was about. */
  let warnedAbout: DenLayout | null = null;
  /** The last save whose response got lost: the working copy, and the merged den that was sent. */
  let sent: { readonly draft: DenLayout; readonly den: DenLayout } | null = null;

  function stopDecorating() {
    set({ draft: null, saveError: '' });
    emitWindowEvent('den:resume-look');
  }

  return {
    decorate(den: DenLayout | null) {
      original = den;
      warnedAbout = null;
      sent = null;
      set({ draft: structuredClone(den), saveError: '' });
    },
    change: (draft: DenLayout) => set({ draft }),
    stopDecorating,
    /** If saving fails, `saveError` contains the reason, and the working copy stays. */
    async saveDraft() {
      const { draft, isSaving } = get();
      const from = original;
      if (!draft || !from || isSaving) return;
      // Only new problems stop the save. The others may be things that only newer versions know,
      // and the server checks them.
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
          // If the lost save did work, its changes are the owner's own, so the owner can undo them.
          if (sent && isEqual(withoutPhotos(stored), withoutPhotos(sent.den))) original = sent.draft;
          const merged = mergeDen(draft, original ?? from, stored);
          const warning = getWarning(merged);
          if (warning && !isEqual(warnedAbout, stored)) {
            warnedAbout = stored;
            throw new Error(warning);
          }
          sent = { draft, den: merged.den };
          return merged.den;
        });
        stopDecorating();
      } catch (failure) {
        set({ saveError: getFailureText(failure, 'Could not save your den.') });
      }
      set({ isSaving: false });
    },
  };
}
