import { useEffect, useState } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';

import styles from './memories.module.css';
import { LONGEST_CAPTION } from './PinnedPhoto.tsx';

type NewPhotoProps = {
  readonly image: Blob;
  readonly caption: string;
  /** This photo is being pinned, or something else changed. */
  readonly busy: boolean;
  readonly isPinning: boolean;
  onCaption(caption: string): void;
  onRetake(): void;
  onPin(image: Blob): void;
};

/** A photo that waits to be pinned. */
export function NewPhoto({ image, caption, busy, isPinning, onCaption, onRetake, onPin }: NewPhotoProps) {
  const address = useObjectUrl(image);
  return (
    <>
      <figure className={`${styles.polaroid} ${styles.new}`}>
        {/* biome-ignore lint/a11y/noRedundantAlt: it tells this picture from those on the wall */}
        {address && <img src={address} alt="Your new photo" />}
        <figcaption>{caption || 'Add a caption'}</figcaption>
      </figure>
      <Field
        label="Caption"
        placeholder="What was happening?"
        maxLength={LONGEST_CAPTION}
        // What is written while it is being pinned would not go with it.
        readOnly={isPinning}
        value={caption}
        onChange={event => onCaption(event.target.value)}
      />
      <div className={styles.pair}>
        <Button disabled={busy} onClick={onRetake}>
          Retake
        </Button>
        <Button kind="primary" busy={busy && 'Pinning...'} onClick={() => onPin(image)}>
          Pin to wall
        </Button>
      </div>
    </>
  );
}

function useObjectUrl(file: Blob): string | undefined {
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    const made = URL.createObjectURL(file);
    setAddress(made);
    return () => URL.revokeObjectURL(made);
  }, [file]);
  return address;
}
