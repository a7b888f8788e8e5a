import { Hash, Volume2 } from 'lucide-react';
import { useState } from 'react';
import type { Channel } from '#contract/places/servers.ts';
import { mediaUrl } from '#core/platform/origins.ts';
import { api } from '#core/requests/api.ts';
import { reloadLists, useHasFailed, useServerList } from '#core/servers/serverLists.ts';
import { BACKGROUND_CROP, BACKGROUND_FILES, refusedBackground } from '#parts/pictures/backgrounds.ts';
import ImageCropDialog from '#parts/pictures/ImageCropDialog.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { FileButton } from '#ui/controls/files/FileButton.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import styles from './channels.module.css';

/** The picture behind each channel. */
export function ChannelBackgrounds({ serverId }: { serverId: string }) {
  const channels = useServerList(serverId, 'channels');
  const hasFailed = useHasFailed(serverId, 'channels');
  const [working, setWorking] = useState<readonly string[]>([]);
  const [error, setError] = useState<string | null>(null);
  const [toCrop, setToCrop] = useState<{ readonly file: File; readonly channelId: string } | null>(null);

  async function setBackground(channelId: string, otherwise: string, getUrl: () => Promise<string | null>) {
    setWorking(ids => [...ids, channelId]);
    setError(null);
    try {
      await api.setChannelBackground(serverId, channelId, await getUrl());
      await reloadLists(serverId, 'channels');
    } catch {
      setError(otherwise);
    }
    setWorking(ids => ids.filter(id => id !== channelId));
  }
  const pick = (channelId: string, file: File) => {
    const refused = refusedBackground(file);
    setError(refused);
    if (!refused) setToCrop({ file, channelId });
  };
  const upload = (picture: File) => {
    if (toCrop)
      void setBackground(
        toCrop.channelId,
        'Upload failed. Please try again.',
        async () => (await api.upload(picture)).url,
      );
    setToCrop(null);
  };
  const reset = (channelId: string) =>
    setBackground(channelId, 'Could not reset the background.', async () => null);

  return (
    <section className={styles.organizer}>
      <h3 className="visually-hidden">Channel Backgrounds</h3>
      {channels ? (
        <p className="hint">
          Give each text or voice channel its own background image. You can crop it before it's applied, and a
          dark overlay keeps names and messages easy to read. Still images only — no GIFs.
        </p>
      ) : hasFailed ? (
        <OutcomeLine isError text="Could not load channels." />
      ) : (
        <p className="hint" role="status">
          Loading channels…
        </p>
      )}
      {error && <OutcomeLine isError text={error} />}
      {channels?.length === 0 && <p className="hint">This server has no channels.</p>}
      <ul>
        {channels?.map(channel => (
          <Background
            key={channel.id}
            channel={channel}
            isWorking={working.includes(channel.id)}
            onPick={file => pick(channel.id, file)}
            onReset={() => reset(channel.id)}
          />
        ))}
      </ul>
      {toCrop && (
        <ImageCropDialog
          file={toCrop.file}
          {...BACKGROUND_CROP}
          title="Adjust channel background"
          onCancel={() => setToCrop(null)}
          onConfirm={upload}
        />
      )}
    </section>
  );
}

type BackgroundProps = {
  channel: Channel;
  isWorking: boolean;
  onPick(file: File): void;
  onReset(): void;
};

function Background({ channel, isWorking, onPick, onReset }: BackgroundProps) {
  const { name, type, backgroundUrl } = channel;
  return (
    <li className={styles.background}>
      <div className={styles.preview}>
        {backgroundUrl ? <img src={mediaUrl(backgroundUrl)} alt="" /> : 'No image'}
      </div>
      <span className="grow">
        <b className="truncate">
          {type === 'Voice' ? <Volume2 className="icon-small" /> : <Hash className="icon-small" />}
          {name}
        </b>
        <small>{backgroundUrl ? 'Custom background' : 'Default background'}</small>
      </span>
      <div className={styles.controls}>
        <FileButton size="small" accept={BACKGROUND_FILES} busy={isWorking && 'Working…'} onPick={onPick}>
          {backgroundUrl ? 'Replace' : 'Upload image'}
        </FileButton>
        {backgroundUrl && (
          <Button size="small" kind="quiet" disabled={isWorking} onClick={onReset}>
            Reset
          </Button>
        )}
      </div>
    </li>
  );
}
