import { useState } from 'react';
import { ignoreFailure } from '#core/async.ts';
import { errorText } from '#core/errorText.ts';
import { api } from '#core/requests/api.ts';
import { useAuth } from '#core/session/auth.ts';
import { useCropping } from '#parts/pictures/useCropping.ts';
import { changeProfile } from '../changeProfile.ts';
import type { ProfileImageKind } from './profileEdit.ts';

const FIELDS = { avatar: 'avatarUrl', banner: 'bannerUrl', nameplate: 'nameplateUrl' } as const;

type SavedKind = keyof typeof FIELDS;

/** The pictures of a profile: cropped, uploaded and saved as soon as they are picked. Only a badge's waits for the rest of the form. */
export function useProfileImages(onBadge: (url: string) => void) {
  const [busy, setBusy] = useState<ReadonlySet<ProfileImageKind>>(new Set());
  const [error, setError] = useState<string | null>(null);

  async function during(kind: ProfileImageKind, otherwise: string, work: () => Promise<void>) {
    const mark = (isBusy: boolean) =>
      setBusy(known => new Set([...known].filter(other => other !== kind).concat(isBusy ? kind : [])));
    mark(true);
    setError(null);
    await work().catch(failure => setError(errorText(failure, otherwise)));
    mark(false);
  }

  async function save(kind: SavedKind, url: string, otherwise: string) {
    await changeProfile({ [FIELDS[kind]]: url }, otherwise);
    await useAuth.getState().refreshUser();
  }

  const upload = (kind: ProfileImageKind, file: File) =>
    during(kind, 'Could not upload your image.', async () => {
      const { url } = await api.upload(file);
      if (kind === 'badge') onBadge(url);
      else await save(kind, url, 'Could not save your image.');
    });
  const cropping = useCropping(upload);

  return {
    busy,
    error,
    ...cropping,
    remove: (kind: 'avatar' | 'banner') =>
      ignoreFailure(save(kind, '', ''), 'the picture stays, and with it the button'),
    removeNameplate: () =>
      during('nameplate', 'Could not remove nameplate.', () =>
        save('nameplate', '', 'Could not remove nameplate.'),
      ),
  };
}
