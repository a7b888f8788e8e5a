import { useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { createQueue } from '#core/async.ts';
import { api } from '#core/requests/api.ts';
import { useAuth } from '#core/session/auth.ts';
import { useCropping } from '#parts/pictures/useCropping.ts';
import { changeProfile } from '../changeProfile.ts';
import type { ProfileImageKind } from './profileEdit.ts';

const FIELDS = { avatar: 'avatarUrl', banner: 'bannerUrl', nameplate: 'nameplateUrl' } as const;

type SavedKind = keyof typeof FIELDS;

/**
 * Crops and uploads the pictures of a profile. Saves them immediately, except for the badge's picture, which is saved
 * with the rest of the form.
 */
export function useProfileImages(onBadge: (url: string) => void) {
  const { busy, isBusyWith, error, run } = useAction();
  // Saves in order, so that a slow removal of the old picture can't remove a newly uploaded one.
  const [enqueue] = useState(createQueue);

  async function save(kind: SavedKind, url: string, errorText: string): Promise<void> {
    await enqueue(() => changeProfile({ [FIELDS[kind]]: url }, errorText));
    await useAuth.getState().refreshUser();
  }
  async function upload(kind: ProfileImageKind, file: File): Promise<void> {
    await run({ errorText: 'Could not upload your image.', changed: kind }, async () => {
      const { url } = await api.upload(file);
      if (kind === 'badge') onBadge(url);
      else await save(kind, url, 'Could not save your image.');
    });
  }
  return {
    busy,
    isBusyWith,
    error,
    ...useCropping(upload),
    remove(kind: SavedKind) {
      const errorText = `Could not remove ${kind}.`;
      // Don't pass `kind`, or the upload button would look busy while the picture is being removed.
      void run({ errorText, changed: `no ${kind}` }, () => save(kind, '', errorText));
    },
  };
}
