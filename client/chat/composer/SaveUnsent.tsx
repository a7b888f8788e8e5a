/*
 * Renders up to two buttons for a message that stays unsent: one copies its text, the other
 * downloads its files. Each appears only if there is something for it to take, and the optional
 * callbacks report that the user has taken it.
 */
import { useCopied } from '#core/page/useCopied.ts';
import { Button } from '#ui/controls/Button.tsx';
import type { PendingAttachment } from '../drafts/tray.ts';
import { saveObject } from '../photo/downloadMedia.ts';

type SaveUnsentProps = {
  readonly text: string;
  readonly files: readonly PendingAttachment[];
  onCopied?(): void;
  onSaved?(): void;
};

/** Buttons that copy unsent text and save unsent files, for when they can't be sent any more. */
export function SaveUnsent({ text, files, onCopied, onSaved }: SaveUnsentProps) {
  const { isCopied, copy } = useCopied();
  const save = () => {
    // A name without a dot has no extension, so the file's own name is used: "Voice message" would
    // be saved as "voice.webm".
    for (const { url, name, file } of files) saveObject(url, name.includes('.') ? name : file.name);
    onSaved?.();
  };
  return (
    <>
      {text && (
        <Button size="small" kind="warm" onClick={async () => (await copy(text)) && onCopied?.()}>
          {isCopied ? 'Copied!' : 'Copy what you wrote'}
        </Button>
      )}
      {files.length > 0 && (
        <Button size="small" kind="warm" onClick={save}>
          {files.length === 1 ? 'Save your file' : `Save your ${files.length} files`}
        </Button>
      )}
    </>
  );
}
