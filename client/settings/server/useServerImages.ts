import { useAction } from '#core/actions/useAction.ts';
import { api } from '#core/requests/api.ts';
import { useServers } from '#core/servers/servers.ts';
import { useCropping } from '#parts/pictures/useCropping.ts';

export type ServerImage = 'icon' | 'banner';

const FIELDS = { icon: 'iconUrl', banner: 'bannerUrl' } as const;

/** Aspect ratio, and width of the saved picture in pixels. */
export const SERVER_IMAGE_CROPS = {
  icon: { aspect: 1, outWidth: 512, round: false, title: 'Adjust server icon' },
  banner: { aspect: 256 / 120, outWidth: 1024, round: false, title: 'Adjust banner' },
} as const;

/** Crops and uploads a server's icon and banner, and saves them immediately. */
export function useServerImages(serverId: string) {
  const saving = { icon: useAction(), banner: useAction() };

  /** Removes the picture if there is no file. */
  async function save(kind: ServerImage, file?: File): Promise<void> {
    const errorText = file ? 'Could not upload your image.' : 'Could not remove the image.';
    const changed = file ? 'upload' : 'removal';
    await saving[kind].run({ errorText, changed }, async () => {
      const url = file ? (await api.upload(file)).url : '';
      await useServers.getState().update(serverId, { [FIELDS[kind]]: url });
    });
  }
  return { saving, ...useCropping(save), remove: (kind: ServerImage) => save(kind) };
}
