/*
 * Lets the user pick, crop and upload a picture for a conversation, or remove the current one. A
 * menu entry clicks a hidden file field, an accepted file opens the crop dialog, and the confirmed
 * picture is uploaded and saved. Saving and removing go through the same action, which supplies
 * the busy state and the error. That error also shows why a file was refused, and a click on it
 * dismisses it.
 */
import { ImagePlus, ImageUp, Trash2 } from 'lucide-react';
import { type ChangeEvent, useRef, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { setDmBackground } from '#core/messages/conversations.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { BACKGROUND_CROP, BACKGROUND_FILES, getBackgroundError } from '#parts/pictures/backgrounds.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import { OpenerButton } from '#ui/layers/OpenerButton.tsx';
import styles from './direct.module.css';

/**
 * The dialog's module is imported separately, since it is only needed once a picture has been
 * chosen.
 */
const ImageCropDialog = lazyComponent(() => import('#parts/pictures/ImageCropDialog.tsx'));

type DmBackgroundControlProps = {
  readonly conversationId: string;
  readonly hasBackground: boolean;
};

/** Changes the picture behind a conversation, which both people see. */
export function DmBackgroundControl({ conversationId, hasBackground }: DmBackgroundControlProps) {
  const chooser = useRef<HTMLInputElement>(null);
  const [chosen, setChosen] = useState<File | null>(null);
  const { busy, error, setOutcome, run } = useAction();

  // Takes a function instead of a URL, so that the upload runs inside the action and its failure
  // is handled there too. A URL of null removes the background.
  const change = (getUrl: () => Promise<string | null>) =>
    run({ errorText: 'Could not update the background.' }, async () =>
      setDmBackground(conversationId, await getUrl()),
    );
  const send = (picture: File) => {
    // Closes the crop dialog before the upload starts.
    setChosen(null);
    return change(async () => {
      // Whatever made the upload fail, the action gets the same error, with a text that asks the
      // user to try again.
      const uploaded = await uploadFile(picture).catch(() => null);
      if (!uploaded) throw new Error('Upload failed. Please try again.');
      return uploaded.url;
    });
  };
  const choose = ({ currentTarget }: ChangeEvent<HTMLInputElement>) => {
    // Has to be read before the reset below, which also empties the list of files.
    const file = currentTarget.files?.[0];
    // Reset the field, so that the user can choose the same file again.
    currentTarget.value = '';
    if (!file) return;
    const refused = getBackgroundError(file);
    // A file that passes also clears the message left by an earlier attempt.
    setOutcome(refused ? { text: refused, isError: true } : null);
    if (!refused) setChosen(file);
  };
  return (
    <>
      <OpenerButton
        label="Chat background"
        disabled={busy}
        opens="menu"
        panel={(at, close) => (
          <Menu at={at} label="Chat background" onClose={close}>
            <MenuItem icon={<ImagePlus />} onClick={() => chooser.current?.click()}>
              {hasBackground ? 'Change background' : 'Upload background'}
            </MenuItem>
            {hasBackground && (
              <MenuItem icon={<Trash2 />} danger onClick={() => change(async () => null)}>
                Remove background
              </MenuItem>
            )}
          </Menu>
        )}
      >
        <ImageUp />
      </OpenerButton>
      <input ref={chooser} type="file" hidden accept={BACKGROUND_FILES} onChange={choose} />
      {error && (
        <div className={`float ${styles.problem}`} role="alert">
          <button type="button" onClick={() => setOutcome(null)}>
            {error}
          </button>
        </div>
      )}
      {chosen && (
        <ImageCropDialog
          file={chosen}
          {...BACKGROUND_CROP}
          title="Adjust chat background"
          onCancel={() => setChosen(null)}
          onConfirm={send}
        />
      )}
    </>
  );
}
