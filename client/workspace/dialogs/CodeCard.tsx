/*
 * Shows a code with a button that copies it, or a failure with a way to retry if `code` is null.
 * The `note` serves both cases, as the explanation above the code or as the text of the failure.
 * Nothing is requested here: whoever opens the dialog supplies the code and `onRetry`.
 */
import type { ScreenProps } from '#core/navigation/screens.ts';
import { useCopied } from '#core/page/useCopied.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import styles from './dialogs.module.css';

type CodeCardProps = ScreenProps['codeCard'];

export default function CodeCard({ title, note, code, onRetry, onClose }: CodeCardProps) {
  const { isCopied, copy } = useCopied();
  return (
    <Dialog
      title={title}
      onClose={onClose}
      actions={
        <>
          <Button kind="quiet" onClick={onClose}>
            Done
          </Button>
          {code !== null && (
            <Button kind="primary" onClick={() => copy(code)}>
              {isCopied ? 'Copied!' : 'Copy'}
            </Button>
          )}
        </>
      }
    >
      {code === null ? <Failure text={note} onRetry={onRetry} /> : <p>{note}</p>}
      {code !== null && <output className={styles.code}>{code}</output>}
    </Dialog>
  );
}
