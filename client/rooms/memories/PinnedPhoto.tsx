/*
 * Shows one pinned photo as a card whose caption can be edited in place. The card switches between
 * the caption with its tools and an editor that holds its own draft. A saved draft goes up through
 * onCaption, and the new text comes back with the photo prop. The editor closes itself only when
 * saving succeeded and nothing was typed in the meantime.
 */
import { Pencil, X } from 'lucide-react';
import { type FormEvent, type KeyboardEvent, useRef, useState } from 'react';
import type { RoomPhoto } from '#contract/places/rooms.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { hasTooManyPixels } from '#rules/den/pictures.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { isTypingOutside } from '#ui/layers/focus/isTypingOutside.ts';
import styles from './memories.module.css';

/**
 * Shared with the form for new photos, so that both fields accept the same length.
 */
export const MAX_CAPTION_LENGTH = 80;

type PinnedPhotoProps = {
  readonly photo: RoomPhoto;
  /**
   * Decides about the pencil and the invitation to add a caption. Removing depends on onRemove
   * alone, so a user may have either right without the other.
   */
  readonly mine: boolean;
  readonly busy: boolean;
  /** Resolves to true if the caption was saved. */
  onCaption(text: string): Promise<boolean>;
  /** Undefined if the user isn't allowed to remove the photo. */
  readonly onRemove?: () => void;
};

export function PinnedPhoto({ photo, mine, busy, onCaption, onRemove }: PinnedPhotoProps) {
  const { imageUrl, text, authorName } = photo;
  /** Null until the caption is edited for the first time. */
  const [isEditing, setEditing] = useState<boolean | null>(null);
  const box = useRef<HTMLElement>(null);
  const by = `Photo by ${authorName}`;
  // An empty caption falls back to the author, so the button, the image and the viewer have a name
  // in any case.
  const name = text || by;
  const url = getMediaUrl(imageUrl);
  return (
    <article ref={box} className={styles.polaroid}>
      <button
        type="button"
        aria-label={`View photo: ${name}`}
        onClick={() => openDialog('photoViewer', { url, name })}
      >
        <img
          src={url}
          alt={name}
          loading="lazy"
          onLoad={({ currentTarget: image }) => {
            // The natural size is known only once the image has loaded, so the check can't come
            // earlier. Without its source, the element no longer shows the picture.
            if (hasTooManyPixels({ width: image.naturalWidth, height: image.naturalHeight }))
              image.removeAttribute('src');
          }}
        />
      </button>
      {isEditing ? (
        <CaptionEditor text={text} busy={busy} onEnd={() => setEditing(false)} onSave={onCaption} />
      ) : (
        <>
          <b className="truncate">{text || (mine && <em>Add a caption</em>)}</b>
          <small>{authorName}</small>
          <span className={styles.tools}>
            {mine && (
              <IconButton
                label={`Edit caption of photo by ${authorName}`}
                disabled={busy}
                // Returns the focus to this button after editing.
                autoFocus={isEditing === false && !isTypingOutside(box.current)}
                onClick={() => setEditing(true)}
              >
                <Pencil className="icon-small" />
              </IconButton>
            )}
            {onRemove && (
              <IconButton label="Remove photo" disabled={busy} onClick={onRemove}>
                <X className="icon-small" />
              </IconButton>
            )}
          </span>
        </>
      )}
    </article>
  );
}

type CaptionEditorProps = {
  readonly text: string;
  readonly busy: boolean;
  onEnd(): void;
  onSave(text: string): Promise<boolean>;
};

function CaptionEditor({ text, busy, onEnd, onSave }: CaptionEditorProps) {
  // Takes the saved text only when the editor opens. A caption that changes elsewhere doesn't
  // overwrite the draft.
  const [caption, setCaption] = useState(text);
  const field = useRef<HTMLInputElement>(null);
  // After the wait, caption is still the draft as submitted, while the field holds what is there
  // now. If "Beach" was sent and the field says "Beach day", they differ and the editor stays. It
  // also stays if onSave gives false. If the editor is gone by then, field.current is null and
  // onEnd isn't called.
  const submit = async (event: FormEvent) => {
    event.preventDefault();
    // The user may have typed more before the response arrived. In that case, the field stays open.
    if (!busy && (await onSave(caption.trim())) && field.current?.value === caption) onEnd();
  };
  const handleKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    // Keeps Escape from closing the whole panel.
    event.preventDefault();
    // Drops the draft: it lives in this component, so the next edit starts from the saved text.
    onEnd();
  };
  return (
    <form className={styles.caption} onSubmit={submit}>
      <input
        ref={field}
        // biome-ignore lint/a11y/noAutofocus: the user has pressed Edit
        autoFocus
        aria-label="Edit caption"
        maxLength={MAX_CAPTION_LENGTH}
        value={caption}
        onChange={event => setCaption(event.target.value)}
        onKeyDown={handleKeyDown}
      />
      <Button size="small" onClick={onEnd}>
        Cancel
      </Button>
      <Button size="small" kind="primary" type="submit" busy={busy && 'Save'}>
        Save
      </Button>
    </form>
  );
}
