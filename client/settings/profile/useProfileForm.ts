import { useState } from 'react';
import type { User } from '#contract/people/session.ts';
import { errorText } from '#core/errorText.ts';
import { type EditedExtras, pickProfileExtras } from '#core/people/profileExtras.ts';
import { themeSongEmbedUrl } from '#core/people/themeSong.ts';
import { useProfileExtras } from '#core/people/useProfileExtras.ts';
import { api } from '#core/requests/api.ts';
import { changedFields, differs } from '../changedFields.ts';
import { changeProfile } from '../changeProfile.ts';
import { extrasToSave, type ProfileBasics, profileBasics } from './profileEdit.ts';
import { useProfileImages } from './useProfileImages.ts';

export type ProfileForm = ReturnType<typeof useProfileForm>;

/** What the user changes about themselves, until it is saved. */
export function useProfileForm(user: User) {
  const loaded = useProfileExtras(user.id);
  // Only what was touched: the rest follows what other windows save.
  const [basicsEdit, setBasicsEdit] = useState<Partial<ProfileBasics>>({});
  const [extrasEdit, setExtrasEdit] = useState<Partial<EditedExtras>>({});
  const [isSaving, setIsSaving] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const editBasics = (change: Partial<ProfileBasics>) => setBasicsEdit(edit => ({ ...edit, ...change }));
  const images = useProfileImages(badgeIcon => editBasics({ badgeIcon }));

  const savedBasics = profileBasics(user);
  const savedExtras = loaded.extras && pickProfileExtras(loaded.extras);
  const basics = { ...savedBasics, ...basicsEdit };
  const extras = savedExtras && { ...savedExtras, ...extrasEdit };
  const areBasicsDirty = differs(basicsEdit, savedBasics);
  const areExtrasDirty = savedExtras !== null && differs(extrasEdit, savedExtras);
  const isDirty = areBasicsDirty || areExtrasDirty;
  const song = extras?.themeSongUrl.trim();
  const isSongValid = !song || themeSongEmbedUrl(song) !== null;

  async function save() {
    if (isSaving || !isDirty || !isSongValid) return;
    setIsSaving(true);
    setError(null);
    let hasSavedBasics = false;
    try {
      if (areBasicsDirty) {
        await changeProfile(basics, 'Could not save profile details.');
        // What was typed meanwhile stays.
        setBasicsEdit(edit => (edit === basicsEdit ? {} : edit));
        hasSavedBasics = true;
      }
      if (extras && areExtrasDirty) {
        await api.saveProfileExtras(extrasToSave(extras));
        if (!(await loaded.reload()))
          throw new Error('Customization was saved, but could not be refreshed. Try again.');
        setExtrasEdit(edit => (edit === extrasEdit ? {} : edit));
      }
    } catch (failure) {
      const text = errorText(failure, 'Could not save your profile.');
      setError(
        hasSavedBasics ? `Profile details saved, but customization could not finish saving. ${text}` : text,
      );
    }
    setIsSaving(false);
  }

  return {
    user,
    /** The user as others will see them. */
    previewUser: { ...user, ...basics },
    basics,
    editBasics,
    /** Null until they are loaded. */
    extras,
    editExtras(edited: EditedExtras) {
      // Against what stands there, not against what is saved: that may change while this is typed.
      if (extras) setExtrasEdit(edit => ({ ...edit, ...changedFields(edited, extras) }));
      setError(null);
    },
    extrasError: loaded.error,
    reloadExtras: loaded.reload,
    images,
    isDirty,
    isSongValid,
    isSaving,
    /** A save whose answer got lost has worked when nothing is left to save. */
    error: isDirty ? error : null,
    save,
    revert() {
      setBasicsEdit({});
      setExtrasEdit({});
      setError(null);
    },
  };
}
