/*
 * Edits the pinned photos of one board: their order, captions and crops. The pins belong to the
 * caller, and each edit builds a new list and hands it to `onChange`; only the choice of the open
 * crop control is kept here. Rows are derived from the pins on every render and carry both an
 * index, which edits use, and an ID, which the reorder list and the crop control use. New files go
 * to `onUpload` instead, as they become pins only after their upload.
 */
import { ArrowLeft, ArrowRight, X } from 'lucide-react';
import { useState } from 'react';
import type { DenItem, PhotoPin } from '#contract/places/denLayout.ts';
import { DEFAULT_PHOTO_CROP, MAX_CAPTION_LENGTH, MAX_PINS } from '#rules/den/pictures.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { FileButton } from '#ui/controls/files/FileButton.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { ReorderList } from '#ui/rows/reorder/ReorderList.tsx';
import { moveItem } from '#ui/rows/reorder/reorder.ts';
import { PinThumbnail } from '../../PinThumbnail.tsx';
import { useDenEditor } from '../editing/editorContext.ts';
import { PICTURE_TYPES } from './FrameImage.tsx';
import { ImageCropControl } from './ImageCropControl.tsx';
import styles from './pictures.module.css';

/**
 * The index addresses the pin in the current list and changes with each move. The ID stays with a
 * picture that is on the board once, wherever it moves.
 */
type Row = { readonly pin: PhotoPin; readonly index: number; readonly id: string };

/** Adds a unique ID to each photo, because a board can show the same picture twice. */
const getRows = (pins: readonly PhotoPin[]): readonly Row[] =>
  pins.map((pin, index) => {
    // Counts the earlier pins with the same picture. Pictures a, b, a get the IDs "a 0", "b 0" and
    // "a 1", so that the second copy does not clash with the first.
    const copy = pins.slice(0, index).filter(({ imageUrl }) => imageUrl === pin.imageUrl).length;
    return { pin, index, id: `${pin.imageUrl} ${copy}` };
  });

type PhotoPinEditorProps = {
  readonly item: DenItem;
  readonly isUploading: boolean;
  /**
   * Gets all the picked files at once, even if there are more than the board has room for.
   */
  onUpload(files: readonly File[]): void;
  /**
   * Gets the whole new list, not just the changed photo.
   */
  onChange(pins: readonly PhotoPin[]): void;
};

export function PhotoPinEditor({ item, isUploading, onUpload, onChange }: PhotoPinEditorProps) {
  const editor = useDenEditor();
  // A board that never had photos may have no `pins` at all, and is treated as empty.
  const pins = item.pins ?? [];
  const rows = getRows(pins);
  // The ID of the photo whose crop control is open, or null. As there is one value for the whole
  // board, opening one closes the other.
  const [cropped, setCropped] = useState<string | null>(null);
  // Uses >= so that a board with more pins than the limit also counts as full.
  const isFull = pins.length >= MAX_PINS;
  // Shared by dragging and the arrow buttons. The first and last photo have one arrow disabled, so
  // the arrows never ask for a position outside the list.
  const move = (from: number, to: number) => onChange(moveItem(pins, from, to));
  // Copies the list and the one changed pin, and keeps the other pin objects as they are. An
  // emptied caption arrives here as null, not as an empty string.
  const change = (index: number, part: Partial<PhotoPin>) =>
    onChange(pins.map((pin, position) => (position === index ? { ...pin, ...part } : pin)));

  return (
    <div className={styles.block}>
      <h4>Pinned photos</h4>
      <p className="hint">
        {pins.length} / {MAX_PINS} photos. Drag a photo to reorder, or use the arrows. Only this board shows
        them. Photos pinned from Memories go to the first board with room, then the next.
      </p>
      <FileButton
        fieldLabel="Add photos"
        accept={PICTURE_TYPES}
        multiple
        disabled={isUploading || isFull}
        onPick={(_, files) => onUpload(files)}
      >
        🖼️ {isUploading ? 'Uploading…' : isFull ? 'Board is full' : 'Add photos'}
      </FileButton>
      {pins.length === 0 && <p className="hint">No photos yet. Add photos to pin them to this board.</p>}
      <div>
        <ReorderList
          label="Pinned photos"
          items={rows}
          getId={({ id }) => id}
          getName={({ pin, index }) => pin.caption || `photo ${index + 1}`}
          grip={({ pin }) => <PinThumbnail pin={pin} size={64} />}
          onMove={(from, to) => {
            // Copies of the same picture are numbered by their order, so a drag can pass an ID on
            // to another copy. Closing the crop control keeps it from reappearing under the wrong
            // photo.
            move(from, to);
            setCropped(null);
          }}
        >
          {({ pin, index, id }, handle) => (
            <div className={styles.pin}>
              {handle}
              <Field
                size="small"
                aria-label={`Caption for photo ${index + 1}`}
                placeholder="Caption (optional)"
                maxLength={MAX_CAPTION_LENGTH}
                value={pin.caption ?? ''}
                onChange={event => change(index, { caption: event.target.value || null })}
              />
              <div className={styles.pinTools}>
                <IconButton
                  label={`Move photo ${index + 1} earlier`}
                  disabled={index === 0}
                  onClick={() => move(index, index - 1)}
                >
                  <ArrowLeft className="icon-small" />
                </IconButton>
                <IconButton
                  label={`Move photo ${index + 1} later`}
                  disabled={index === pins.length - 1}
                  onClick={() => move(index, index + 1)}
                >
                  <ArrowRight className="icon-small" />
                </IconButton>
                <Button
                  kind="quiet"
                  aria-expanded={id === cropped}
                  onClick={() => setCropped(id === cropped ? null : id)}
                >
                  Crop
                </Button>
                <IconButton
                  label={`Remove photo ${index + 1}`}
                  className={styles.remove}
                  onClick={() => {
                    // Makes a new list without changing the one in the props. Removing "a 0" from
                    // two copies turns "a 1" into "a 0", so without the reset below an open crop
                    // control would jump to the photo that remains.
                    onChange(pins.toSpliced(index, 1));
                    setCropped(null);
                  }}
                >
                  <X className="icon-small" />
                </IconButton>
              </div>
              {id === cropped && (
                <ImageCropControl
                  label={`Photo ${index + 1} crop preview`}
                  url={pin.imageUrl}
                  crop={pin.imageCrop}
                  onChange={imageCrop => change(index, { imageCrop })}
                  onError={() => editor.failUpload('A photo could not load. Remove it and upload it again.')}
                  width={228}
                  height={228}
                  defaultCrop={DEFAULT_PHOTO_CROP}
                />
              )}
            </div>
          )}
        </ReorderList>
      </div>
      <p className="hint">JPEG, PNG or WebP, up to 100 MB each. Save the room to keep changes.</p>
    </div>
  );
}
