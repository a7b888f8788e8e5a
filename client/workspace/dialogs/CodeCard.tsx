import { useEffect, useState } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import styles from './dialogs.module.css';

const COPIED_MS = 1_500;

interface CodeCardProps {
  title: string;
  note?: string;
  /** Null when there is none; the note then says why. */
  code: string | null;
  onClose(): void;
}

/** Shows a code that can be used once. */
export function CodeCard({ title, note, code, onClose }: CodeCardProps) {
  const [copies, setCopies] = useState(0);
  const [isCopied, setIsCopied] = useState(false);
  useEffect(() => {
    if (copies === 0) return;
    setIsCopied(true);
    const timer = setTimeout(() => setIsCopied(false), COPIED_MS);
    return () => clearTimeout(timer);
  }, [copies]);
  const copy = (text: string) =>
    navigator.clipboard?.writeText(text).then(
      () => setCopies(count => count + 1),
      () => undefined,
    );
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
      {note && <p>{note}</p>}
      {code !== null && <output className={styles.code}>{code}</output>}
    </Dialog>
  );
}
