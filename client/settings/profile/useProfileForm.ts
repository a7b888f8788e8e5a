/*
 * Joins two separately stored records, the user's basic fields and the profile extras, into one
 * form with a single dirty state and a single save. Each record has its own edit, based on the
 * stored values. `saveAll` stores the basics first and the extras second, so a failure in the
 * second step leaves the first one saved. Pictures run beside this, except that a badge picture
 * lands in the basics as `badgeIcon`.
 */
import type { User } from '#contract/people/session.ts';
import { useAction } from '#core/actions/useAction.ts';
import { type EditedExtras, pickProfileExtras } from '#core/people/profileExtras.ts';
import { themeSongEmbedUrl } from '#core/people/themeSong.ts';
import { loadProfileExtras, useProfileExtras } from '#core/people/useProfileExtras.ts';
import { getChangedFields } from '#core/records/changedFields.ts';
import { api } from '#core/requests/api.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { changeProfile } from '../changeProfile.ts';
import { getProfileBasics, toSavedExtras } from './profileEdit.ts';
import { useProfileImages } from './useProfileImages.ts';

/**
 * Stands in while the extras are loading, because the hook for editing needs fields on every
 * render.
 */
const NO_EXTRAS = pickProfileExtras({
  bannerPreset: null,
  themeSongUrl: null,
  themeSongTitle: null,
  nowType: null,
  nowText: null,
  mood: null,
});

export type ProfileForm = ReturnType<typeof useProfileForm>;

export function useProfileForm(user: User) {
  const loaded = useProfileExtras(user.id);
  const saving = useAction();
  const basicsEdit = useEdit(getProfileBasics(user));
  const extrasEdit = useEdit(loaded.extras ? pickProfileExtras(loaded.extras) : NO_EXTRAS);
  const images = useProfileImages(badgeIcon => basicsEdit.edit({ badgeIcon }));

  const basics = basicsEdit.fields;
  const extras = loaded.extras && extrasEdit.fields;
  const isDirty = basicsEdit.isDirty || extrasEdit.isDirty;
  const song = extras?.themeSongUrl.trim();
  // No link at all is valid, and a link of only spaces counts as none.
  const isSongValid = !song || themeSongEmbedUrl(song) !== null;

  const saveAll = async () => {
    if (basicsEdit.isDirty)
      await basicsEdit.save(changes => changeProfile(changes, 'Could not save profile details.'));
    if (!extrasEdit.isDirty) return;
    const saved = extrasEdit.save(async () => {
      await api.saveProfileExtras(toSavedExtras(extrasEdit.fields));
      // A failed refresh is turned into null. If the form is still mounted, that becomes an error
      // and the edits stay marked as unsaved, although the server has them.
      const stored = await loadProfileExtras(user.id).catch(() => null);
      if (stored) loaded.replace(stored);
      else if (saving.isMounted())
        throw new Error('Customization was saved, but could not be refreshed. Try again.');
    });
    await saved.catch(failure => {
      // `isDirty` is the value from the render in which saving began, so it still tells whether
      // this run saved the basics first.
      if (!basicsEdit.isDirty) throw failure;
      throw new Error(
        `Profile details saved, but customization could not finish saving. ${getFailureText(failure)}`,
      );
    });
  };

  return {
    user,
    previewUser: { ...user, ...basics },
    basics,
    editBasics: basicsEdit.edit,
    /** Null until loaded. */
    extras,
    editExtras(edited: EditedExtras) {
      // Compares with the current fields, because the saved ones may change while the user types.
      if (extras) extrasEdit.edit(getChangedFields(edited, extras));
      saving.setOutcome(null);
    },
    extrasError: loaded.error,
    reloadExtras: loaded.reload,
    images,
    isDirty,
    isSongValid,
    isSaving: saving.busy,
    /** Empty if nothing is left to save. Saving has then worked, even if its response was lost. */
    error: isDirty ? saving.error : '',
    async save() {
      if (isDirty && isSongValid) await saving.run({ errorText: 'Could not save your profile.' }, saveAll);
    },
    revert() {
      basicsEdit.reset();
      extrasEdit.reset();
      saving.setOutcome(null);
    },
  };
}
