import { useState } from 'react';
import { ignoreFailure } from '#core/async.ts';
import { api } from '#core/requests/api.ts';
import { useServers } from '#core/servers/servers.ts';
import { useCropping } from '#parts/pictures/useCropping.ts';

export type ServerImage = 'icon' | 'banner';

const FIELDS = { icon: 'iconUrl', banner: 'bannerUrl' } as const;

/** Which part of a picked picture is used, and how large it becomes. */
export const SERVER_IMAGE_CROPS = {
  icon: { aspect: 1, outWidth: 512, round: false, title: 'Adjust server icon' },
  banner: { aspect: 256 / 120, outWidth: 1024, round: false, title: 'Adjust banner' },
} as const;

/** A server's icon and banner: cropped, uploaded and saved as soon as they are picked. */
export function useServerImages(serverId: string) {
  const [uploading, setUploading] = useState<ServerImage | null>(null);

  const save = (kind: ServerImage, url: string) =>
    useServers.getState().update(serverId, { [FIELDS[kind]]: url });

  async function uploadServerImage(kind: ServerImage, file: File): Promise<void> {
    setUploading(kind);
    const saved = api.upload(file).then(({ url }) => save(kind, url));
    await ignoreFailure(saved, 'the preview still shows the picture before');
    setUploading(current => (current === kind ? null : current));
  }
  const cropping = useCropping(uploadServerImage);

  return {
    uploading,
    ...cropping,
    remove: (kind: ServerImage) => ignoreFailure(save(kind, ''), 'the picture stays, and with it the button'),
  };
}
