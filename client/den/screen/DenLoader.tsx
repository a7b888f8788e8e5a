/*
 * Shows a loading panel over the den, with a button to give up waiting.
 */
import { useRef } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import styles from './loader.module.css';

type DenLoaderProps = { readonly name: string; onCancel(): void };

/** Covers a den until it is drawn. */
export function DenLoader({ name, onCancel }: DenLoaderProps) {
  const panel = useRef<HTMLDivElement>(null);
  // Closing the layer counts as cancelling, just like the button, which is the one that
  // `focusFirst` selects.
  useLayer(panel, { onClose: onCancel, focusFirst: 'button' });
  return (
    <div ref={panel} className={`stage den-loader ${styles.loader}`} role="status" tabIndex={-1}>
      <span className={styles.ring} aria-hidden="true">
        🏠
      </span>
      <b className="heading">Opening {name}…</b>
      <small>Setting up the room, your friends and your voice</small>
      <Button onClick={onCancel}>Cancel</Button>
    </div>
  );
}
