import { ImagePlus, ImageUp, Trash2 } from 'lucide-react';
import { type ChangeEvent, useRef, useState } from 'react';
import { lazyComponent } from '#core/lazyComponent.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { BACKGROUND_CROP, BACKGROUND_FILES, refusedBackground } from '#parts/pictures/backgrounds.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import styles from './direct.module.css';

const ImageCropDialog = lazyComponent(() => import('#parts/pictures/ImageCropDialog.tsx'));

export type DmBackgroundControlProps = {
  readonly hasBackground: boolean;
  /** Null for no background. Gives null, or the text that says why not. */
  onBackground(url: string | null): Promise<string | null>;
};

/** The picture behind a conversation, which both people see. */
export function DmBackgroundControl({ hasBackground, onBackground }: DmBackgroundControlProps) {
  const chooser = useRef<HTMLInputElement>(null);
  const [menuAt, setMenuAt] = useState<Element | null>(null);
  const [chosen, setChosen] = useState<File | null>(null);
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState('');

  const change = async (url: string | null) => setError((await onBackground(url)) ?? '');
  const during = async (work: () => Promise<void>) => {
    setError('');
    setBusy(true);
    try {
      await work();
    } finally {
      setBusy(false);
    }
  };
  const send = (picture: File) =>
    during(async () => {
      setChosen(null);
      const uploaded = await uploadFile(picture).catch(() => null);
      if (uploaded) await change(uploaded.url);
      else setError('Upload failed. Please try again.');
    });
  const choose = ({ currentTarget }: ChangeEvent<HTMLInputElement>) => {
    const file = currentTarget.files?.[0];
    // So that the same file can be chosen again.
    currentTarget.value = '';
    if (!file) return;
    const refused = refusedBackground(file);
    setError(refused ?? '');
    if (!refused) setChosen(file);
  };
  return (
    <>
      <IconButton
        label="Chat background"
        aria-haspopup="menu"
        disabled={isBusy}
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
            <MenuItem icon={<Trash2 />} danger onClick={() => during(() => change(null))}>
              Remove background
            </MenuItem>
          )}
        </Menu>
      )}
      {error && (
        <div className={`float ${styles.problem}`} role="alert">
          <button type="button" onClick={() => setError('')}>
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
