/*
 * Previews a photo before it is pinned and collects its caption. The caption is state of this
 * component, so the parent learns it only through onPin, while the image and the busy flag come
 * from the parent.
 */
import { useEffect, useState } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import styles from './memories.module.css';
import { MAX_CAPTION_LENGTH } from './PinnedPhoto.tsx';

type NewPhotoProps = {
  readonly image: Blob;
  /** True while this photo is being pinned or something else is being changed. */
  readonly busy: boolean;
  onRetake(): void;
  onPin(caption: string): void;
};

export function NewPhoto({ image, busy, onRetake, onPin }: NewPhotoProps) {
  const [caption, setCaption] = useState('');
  const address = useObjectUrl(image);
  return (
    <>
      <figure className={`${styles.polaroid} ${styles.new}`}>
        {/* biome-ignore lint/a11y/noRedundantAlt: distinguishes this photo from those on the wall */}
        {address && <img src={address} alt="Your new photo" />}
        <figcaption>{caption || 'Add a caption'}</figcaption>
      </figure>
      <form
        className={styles.newPhoto}
        onSubmit={event => {
          event.preventDefault();
          // A caption of nothing but spaces is passed on as an empty string.
          onPin(caption.trim());
        }}
      >
        <Field
          label="Caption"
          placeholder="What was happening?"
          maxLength={MAX_CAPTION_LENGTH}
          // Text entered while the photo is being pinned would be lost.
          readOnly={busy}
          value={caption}
          onChange={event => setCaption(event.target.value)}
        />
        <div className={styles.pair}>
          <Button disabled={busy} onClick={onRetake}>
            Retake
          </Button>
          <Button type="submit" kind="primary" busy={busy && 'Pinning...'}>
            Pin to wall
          </Button>
        </div>
      </form>
    </>
  );
}

/**
 * Makes a blob usable as an image source. The address is created in an effect, so the first render
 * returns undefined and the caller has to leave out the image until then.
 */
function useObjectUrl(file: Blob): string | undefined {
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    const made = URL.createObjectURL(file);
    setAddress(made);
    // Runs before the next blob gets its address and on unmount. Without it, the browser would
    // hold on to each blob for as long as the page lives.
    return () => URL.revokeObjectURL(made);
  }, [file]);
  return address;
}
