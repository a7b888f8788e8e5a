/*
 * Lists a server's stickers and lets the user pick, add or delete them. A chosen file goes through
 * the crop dialog, or straight to the upload if it is a GIF, and both paths end in the same
 * `create` step. Adding and deleting don't edit the list in place: they reload it from the server
 * afterwards. The file that waits for cropping is the state that decides whether the dialog is
 * shown.
 */
import { type ChangeEvent, useRef, useState } from 'react';
import type { Sticker, UploadResult } from '#contract/chat/media.ts';
import { useAction } from '#core/actions/useAction.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { api } from '#core/requests/api.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { useAuth } from '#core/session/auth.ts';
import { formatCount } from '#core/text/format.ts';
import { DeleteSharedButton } from '#parts/DeleteSharedButton.tsx';
import { cutText } from '#rules/text/cutText.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import styles from './picker.module.css';

const ImageCropDialog = lazyComponent(() => import('#parts/pictures/ImageCropDialog.tsx'));

/**
 * Passed to the crop dialog together with an aspect of 1, so stickers that are cropped come out
 * square. GIFs skip the dialog and keep their size.
 */
const STICKER_WIDTH = 512;
const MAX_NAME_LENGTH = 64;

/**
 * Removes only the last extension, so `cat.final.png` becomes `cat.final`. A file called `.png`
 * has nothing left and is named `sticker`.
 */
const getStickerName = (file: File) =>
  cutText(file.name.replace(/\.[^.]*$/, ''), MAX_NAME_LENGTH) || 'sticker';

/**
 * The upload must come first, because the sticker is created from the address it returns. If the
 * upload fails, no sticker is created. An empty type is sent as PNG.
 */
async function addSticker(serverId: string, name: string, file: File): Promise<void> {
  const { url, type } = await uploadFile<UploadResult>(file);
  await api.createSticker(serverId, name, url, type || 'image/png');
}

type StickerPaneProps = {
  readonly serverId: string;
  onPick(sticker: Sticker): void;
};

/** The stickers of a server. Members can add their own pictures. */
export function StickerPane({ serverId, onPick }: StickerPaneProps) {
  // Compared with each sticker's creator, so that the delete button only appears on the user's own
  // stickers.
  const userId = useAuth(state => state.user?.id);
  const chooser = useRef<HTMLInputElement>(null);
  const stickers = useLoaded(serverId, {
    load: () => api.listStickers(serverId),
    getErrorText: () => 'Could not load the stickers.',
  });
  // Undefined until the list has loaded. The header then shows no count, which differs from a
  // loaded list with zero stickers.
  const count = stickers.data?.length;
  const [toCrop, setToCrop] = useState<File | null>(null);
  const { isBusyWith, outcome, run } = useAction();

  // Clears the file first, which removes the crop dialog before the upload starts. The name comes
  // from the file passed in, which is the dialog's result unless the picture is a GIF.
  const create = (file: File) => {
    setToCrop(null);
    const name = getStickerName(file);
    // `finally` reloads after a failure too, and still passes the failure on to `run`.
    const add = () => addSticker(serverId, name, file).finally(stickers.reload);
    return run({ errorText: 'Could not create the sticker.' }, add);
  };
  const choose = ({ currentTarget }: ChangeEvent<HTMLInputElement>) => {
    // The file must be read before the reset below, which empties the field's list. It is
    // undefined if nothing was chosen, and then neither branch runs.
    const file = currentTarget.files?.[0];
    // Reset the field, so that the user can choose the same file again.
    currentTarget.value = '';
    // Don't crop GIFs, because a canvas would only keep the first frame.
    if (file?.type === 'image/gif') void create(file);
    else if (file) setToCrop(file);
  };
  // Returns the promise, so the delete button receives a failure as well. The list is reloaded
  // either way.
  const remove = (id: string) => api.deleteSticker(id).finally(stickers.reload);
  return (
    <>
      <header className={styles.head}>
        <b>{count !== undefined && formatCount(count, 'sticker')}</b>
        <input ref={chooser} type="file" accept="image/*" hidden onChange={choose} />
        <Button
          size="small"
          kind="warm"
          busy={isBusyWith('') && 'Uploading…'}
          onClick={() => chooser.current?.click()}
        >
          + Create
        </Button>
      </header>
      {outcome && <OutcomeLine {...outcome} />}
      <div className={`scroll ${styles.pane}`}>
        <Loaded
          from={stickers}
          loading={<p className={styles.none}>Loading…</p>}
          empty={<p className={styles.none}>No stickers yet. Create one from any image.</p>}
        >
          {all => (
            <ul className={styles.stickers} aria-label="Stickers">
              {all.map(sticker => (
                <li key={sticker.id}>
                  <button type="button" title={sticker.name} onClick={() => onPick(sticker)}>
                    <img src={getMediaUrl(sticker.url)} alt={sticker.name} loading="lazy" />
                  </button>
                  {sticker.createdById === userId && (
                    <DeleteSharedButton
                      name={sticker.name}
                      className={styles.delete}
                      onDelete={() => remove(sticker.id)}
                    />
                  )}
                </li>
              ))}
            </ul>
          )}
        </Loaded>
      </div>
      {toCrop && (
        <ImageCropDialog
          file={toCrop}
          aspect={1}
          outWidth={STICKER_WIDTH}
          round={false}
          title="Adjust sticker"
          onCancel={() => setToCrop(null)}
          onConfirm={picture => void create(picture)}
        />
      )}
    </>
  );
}
