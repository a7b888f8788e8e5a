/*
 * Shows a snapshot of the character in a dialog, from which it can be copied or downloaded. The
 * data URL serves directly as the image and the download link, and is decoded to a blob just for
 * copying.
 */
import { useEffect, useRef, useState } from 'react';
import { decodeBase64 } from '#core/records/base64.ts';
import { copyPicture } from '#parts/pictures/copyImage.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import styles from './stage.module.css';

/** Decodes the picture in a data URL. The page's security policy doesn't allow `fetch` to do this. */
function decodePng(url: string): Blob {
  // Everything up to the first comma is the header. In "data:image/png;base64,iVBO" the comma is
  // at position 21, so decoding starts at 22.
  return new Blob([decodeBase64(url.slice(url.indexOf(',') + 1))], { type: 'image/png' });
}

type PhotoDialogProps = {
  /** The picture, as a data URL. */
  url: string;
  onClose(): void;
  /** Called with the result of copying the picture. */
  onNotice(text: string): void;
};

export function PhotoDialog({ url, onClose, onNotice }: PhotoDialogProps) {
  const download = useRef<HTMLAnchorElement>(null);
  // Moves the focus to the download link once, when the dialog opens.
  useEffect(() => download.current?.focus(), []);
  const [outcome, setOutcome] = useState('');
  const copy = async () => {
    // The picture is passed as a function, so decoding is left to `copyPicture`. A result of false
    // leads to a message that points to the download instead.
    const isCopied = await copyPicture(() => decodePng(url));
    const text = isCopied
      ? 'Photo copied to the clipboard.'
      : 'Copying images is not supported here; use Download.';
    // The same text goes to the status line in the dialog and to the parent, which can show it
    // elsewhere.
    setOutcome(text);
    onNotice(text);
  };
  return (
    <Dialog
      title="Photo"
      onClose={onClose}
      actions={
        <>
          <Button kind="quiet" onClick={onClose}>
            Close
          </Button>
          <Button onClick={copy}>Copy</Button>
          <a ref={download} className="button primary" href={url} download="quorvel-character.png">
            Download PNG
          </a>
        </>
      }
    >
      <img className={styles.snapshot} src={url} alt="Snapshot of your character" />
      <p className="hint" role="status">
        {outcome}
      </p>
    </Dialog>
  );
}
