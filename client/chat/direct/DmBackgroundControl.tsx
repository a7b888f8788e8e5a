import { ImagePlus, ImageUp, Trash2 } from 'lucide-react';
import { type ChangeEvent, useRef, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { BACKGROUND_CROP, BACKGROUND_FILES, getBackgroundError } from '#parts/pictures/backgrounds.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import styles from './direct.module.css';

const ImageCropDialog = lazyComponent(() => import('#parts/pictures/ImageCropDialog.tsx'));

export type DmBackgroundControlProps = {
  readonly hasBackground: boolean;
  /** Sets the background, or removes it if `url` is null. Resolves to an error message, or null on success. */
  onBackground(url: string | null): Promise<string | null>;
};

/** Changes the picture behind a conversation, which both people see. */
export function DmBackgroundControl({ hasBackground, onBackground }: DmBackgroundControlProps) {
  const chooser = useRef<HTMLInputElement>(null);
  const [menuAt, setMenuAt] = useState<Element | null>(null);
  const [chosen, setChosen] = useState<File | null>(null);
  const { busy, error, setOutcome, run } = useAction();

  const change = (getUrl: () => Promise<string | null>) => {
    const save = async () => {
      const refusal = await onBackground(await getUrl());
      if (refusal !== null) throw new Error(refusal);
    };
    return run({ actionName: 'Changing a chat background' }, save);
  };
  const send = (picture: File) => {
    setChosen(null);
    return change(async () => {
      const uploaded = await uploadFile(picture).catch(() => null);
      if (!uploaded) throw new Error('Upload failed. Please try again.');
      return uploaded.url;
    });
  };
  const choose = ({ currentTarget }: ChangeEvent<HTMLInputElement>) => {
    const file = currentTarget.files?.[0];
    // Allows the user to choose the same file again.
    currentTarget.value = '';
    if (!file) return;
    const refused = getBackgroundError(file);
    setOutcome(refused ? { text: refused, isError: true } : null);
    if (!refused) setChosen(file);
  };
  return (
    <>
      <IconButton
        label="Chat background"
        aria-haspopup="menu"
        disabled={busy}
        onClick={({ currentTarget }) => setMenuAt(menuAt ? null : currentTarget)}
      >
        <ImageUp />
      </IconButton>
      <input ref={chooser} type="file" hidden accept={BACKGROUND_FILES} onChange={choose} />
      {menuAt && (
        <Menu at={menuAt} label="Chat background" onClose={() => setMenuAt(null)}>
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
