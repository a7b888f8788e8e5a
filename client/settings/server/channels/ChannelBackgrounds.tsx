/*
 * Lists a server's channels with a preview of their background and lets the user upload, replace
 * or reset it. A picked file is checked first, then cropped in a dialog, then uploaded, and the
 * resulting address is set on the channel. A reset takes the same path with null in place of an
 * address. One shared action tracks which channel is being changed and holds the latest error, and
 * the list is loaded again after a change so that the rows show the server's state.
 */
import { Hash, Volume2 } from 'lucide-react';
import type { Channel } from '#contract/places/servers.ts';
import { useAction } from '#core/actions/useAction.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { api } from '#core/requests/api.ts';
import { getRefusalText } from '#core/requests/failure.ts';
import { reloadLists, useLoadedList } from '#core/servers/serverLists.ts';
import { BACKGROUND_CROP, BACKGROUND_FILES, getBackgroundError } from '#parts/pictures/backgrounds.ts';
import ImageCropDialog from '#parts/pictures/ImageCropDialog.tsx';
import { useCropping } from '#parts/pictures/useCropping.ts';
import { Button } from '#ui/controls/Button.tsx';
import { FileButton } from '#ui/controls/files/FileButton.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { Outcome } from '#ui/notices/Outcome.tsx';
import styles from './channels.module.css';

export function ChannelBackgrounds({ serverId }: { serverId: string }) {
  const channels = useLoadedList(serverId, 'channels');
  // The channel id passed to `run` as `changed` is what `isBusyWith` is asked about, so only the
  // row being changed shows as working.
  const { isBusyWith, error, setOutcome, run } = useAction(getRefusalText);

  // Takes a function rather than an address so that the upload runs inside the action: the row is
  // busy during the upload too, and a failed upload is reported with the same error text. A result
  // of null removes the background.
  async function setBackground(channelId: string, errorText: string, getUrl: () => Promise<string | null>) {
    const reload = () => reloadLists(serverId, 'channels');
    const change = async () => {
      // The list is reloaded whether the server accepts or refuses the change. If `getUrl` fails,
      // the request is never made and there is no reload, because nothing has changed on the
      // server.
      await api.setChannelBackground(serverId, channelId, await getUrl()).finally(reload);
    };
    await run({ errorText, changed: channelId }, change);
  }
  // Runs with the cropped picture once the user confirms. The channel id given to `pick` comes
  // back here, so the picture reaches the channel it was chosen for.
  const cropping = useCropping((channelId: string, picture) =>
    setBackground(channelId, 'Upload failed. Please try again.', async () => (await api.upload(picture)).url),
  );
  // A refused file only shows its reason and never opens the crop dialog. An accepted one clears
  // the message of an earlier attempt, so an old error does not stand beside the new picture.
  const pick = (channelId: string, file: File) => {
    const refused = getBackgroundError(file);
    setOutcome(refused ? { isError: true, text: refused } : null);
    if (!refused) cropping.pick(channelId, file);
  };
  return (
    <section className={styles.organizer}>
      <h3 className="visually-hidden">Channel Backgrounds</h3>
      <p className="hint">
        Give each text or voice channel its own background image. You can crop it before it's applied, and a
        dark overlay keeps names and messages easy to read. Still images only — no GIFs.
      </p>
      <Loaded
        from={channels}
        loading={
          <p className="hint" role="status">
            Loading channels…
          </p>
        }
        empty={<p className="hint">This server has no channels.</p>}
      >
        {all => (
          <ul>
            {all.map(channel => (
              <Background
                key={channel.id}
                channel={channel}
                isWorking={isBusyWith(channel.id)}
                onPick={file => pick(channel.id, file)}
                onReset={() => setBackground(channel.id, 'Could not reset the background.', async () => null)}
              />
            ))}
          </ul>
        )}
      </Loaded>
      {error && <Outcome isError text={error} />}
      {cropping.toCrop && (
        <ImageCropDialog
          file={cropping.toCrop.file}
          {...BACKGROUND_CROP}
          title="Adjust channel background"
          onCancel={cropping.cancelCrop}
          onConfirm={cropping.crop}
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
  // A missing address means the default background. The preview, the caption and the button text
  // all follow from it, and Reset is offered only when there is something to reset.
  const { name, type, backgroundUrl } = channel;
  return (
    <li className={styles.background}>
      <div className={styles.preview}>
        {backgroundUrl ? <img src={getMediaUrl(backgroundUrl)} alt="" /> : 'No image'}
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
