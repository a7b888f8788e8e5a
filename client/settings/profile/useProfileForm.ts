import { useState } from 'react';
import type { User } from '#contract/people/session.ts';
import { changedFields } from '#core/changedFields.ts';
import { errorText } from '#core/errorText.ts';
import { type EditedExtras, pickProfileExtras } from '#core/people/profileExtras.ts';
import { themeSongEmbedUrl } from '#core/people/themeSong.ts';
import { useProfileExtras } from '#core/people/useProfileExtras.ts';
import { keptEdits, useEdit } from '#parts/forms/useEdit.ts';
import { changeProfile } from '../changeProfile.ts';
import { profileBasics, saveExtras } from './profileEdit.ts';
import { useProfileImages } from './useProfileImages.ts';

const NO_EXTRAS = pickProfileExtras({
  bannerPreset: null,
  themeSongUrl: null,
  themeSongTitle: null,
  nowType: null,
  nowText: null,
  mood: null,
});

const keptBasics = keptEdits<ReturnType<typeof profileBasics>>();
const keptExtras = keptEdits<typeof NO_EXTRAS>();

export type ProfileForm = ReturnType<typeof useProfileForm>;

/** What the user changes about themselves, until it is saved. */
export function useProfileForm(user: User) {
  const loaded = useProfileExtras(user.id);
  const [isSaving, setIsSaving] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const basicsEdit = useEdit(profileBasics(user), keptBasics(user.id));
  const extrasEdit = useEdit(
    loaded.extras ? pickProfileExtras(loaded.extras) : NO_EXTRAS,
    keptExtras(user.id),
  );
  const images = useProfileImages(badgeIcon => basicsEdit.edit({ badgeIcon }));

  const basics = basicsEdit.fields;
  const extras = loaded.extras && extrasEdit.fields;
  const isDirty = basicsEdit.isDirty || extrasEdit.isDirty;
  const song = extras?.themeSongUrl.trim();
  const isSongValid = !song || themeSongEmbedUrl(song) !== null;

  async function save() {
    if (isSaving || !isDirty || !isSongValid) return;
    setIsSaving(true);
    setError(null);
    let hasSavedBasics = false;
    try {
      if (basicsEdit.isDirty) {
        await basicsEdit.save(changes => changeProfile(changes, 'Could not save profile details.'));
        hasSavedBasics = true;
      }
      if (extrasEdit.isDirty) {
        await extrasEdit.save(async changes => {
          await saveExtras(() => changes, user.id);
          if (!(await loaded.reload()))
            throw new Error('Customization was saved, but could not be refreshed. Try again.');
        });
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
    editBasics: basicsEdit.edit,
    /** Null until they are loaded. */
    extras,
    editExtras(edited: EditedExtras) {
      // Against what stands there, not against what is saved: that may change while this is typed.
      if (extras) extrasEdit.edit(changedFields(edited, extras));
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
      basicsEdit.reset();
      extrasEdit.reset();
      setError(null);
    },
  };
}
