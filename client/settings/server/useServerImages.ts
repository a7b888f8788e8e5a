import { useAction } from '#core/actions/useAction.ts';
import { api } from '#core/requests/api.ts';
import { useServers } from '#core/servers/servers.ts';
import { useCropping } from '#parts/pictures/useCropping.ts';

export type ServerImage = 'icon' | 'banner';

const FIELDS = { icon: 'iconUrl', banner: 'bannerUrl' } as const;

/** Shape and size of each kind of picture. */
export const SERVER_IMAGE_CROPS = {
  icon: { aspect: 1, outWidth: 512, round: false, title: 'Adjust server icon' },
  banner: { aspect: 256 / 120, outWidth: 1024, round: false, title: 'Adjust banner' },
} as const;

/** Crops and uploads a server's icon and banner, and saves them immediately. */
export function useServerImages(serverId: string) {
  const saving = { icon: useAction(), banner: useAction() };

  async function save(kind: ServerImage, otherwise: string, getUrl: () => Promise<string>): Promise<void> {
    await saving[kind].run({ actionName: `Changing the server’s ${kind}`, otherwise }, async () =>
      useServers.getState().update(serverId, { [FIELDS[kind]]: await getUrl() }),
    );
  }
  const cropping = useCropping((kind: ServerImage, file) =>
    save(kind, 'Could not upload your image.', async () => (await api.upload(file)).url),
  );
  return {
    saving,
    ...cropping,
    remove: (kind: ServerImage) => save(kind, 'Could not remove the image.', async () => ''),
  };
}
