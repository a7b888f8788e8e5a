/*
 * Shows the picture controls for one piece, with the crop control and the remove button present
 * only while there is a picture. Crop changes and removal go to the caller as partial items
 * through `onChange`. An upload takes another path: it goes to the editor with the position of the
 * piece, because it finishes later, when the item of this render may be out of date.
 */
import type { DenItem } from '#contract/places/denLayout.ts';
import { DEFAULT_PHOTO_CROP } from '#rules/den/pictures.ts';
import { Button } from '#ui/controls/Button.tsx';
import { FileButton } from '#ui/controls/files/FileButton.tsx';
import { useDenEditor } from '../editing/editorContext.ts';
import { ImageCropControl } from './ImageCropControl.tsx';
import styles from './pictures.module.css';
import { uploadFrameImage } from './uploads.ts';

/** File types for the file dialog. Some systems filter by extension, others by type. */
export const PICTURE_TYPES = '.jpg,.jpeg,.png,.webp,image/jpeg,image/png,image/webp';

/**
 * The `frame` part is spread into the crop control. It is empty for wall art, which therefore
 * keeps the default size of that control, 530 by 380. A poster overrides it with an upright
 * preview, its own default crop and its own label.
 */
const KINDS = {
  wallArt: { kind: 'frame', choose: 'Choose image', frame: {} },
  poster: {
    kind: 'poster',
    choose: 'Choose poster image',
    frame: { width: 300, height: 444, defaultCrop: DEFAULT_PHOTO_CROP, label: 'Selected poster image' },
  },
};

type FrameImageProps = {
  readonly item: DenItem;
  readonly index: number;
  /**
   * Disables both choosing and removing, so that neither can start from here while an upload runs.
   */
  readonly isUploading: boolean;
  /**
   * Receives only the fields that change. Removal sets the URL and the crop to null together, so
   * that no old crop is left for the next picture.
   */
  onChange(part: Partial<DenItem>): void;
};

/** Lets the owner upload, crop or remove the picture in wall art or a poster. */
export function FrameImage({ item, index, isUploading, onChange }: FrameImageProps) {
  const editor = useDenEditor();
  // Every type other than `poster` gets the texts and preview of wall art.
  const { kind, choose, frame } = KINDS[item.type === 'poster' ? 'poster' : 'wallArt'];
  // Also serves as the key of the crop control, so a replaced picture gets a newly mounted control
  // instead of one that carries over state from the old picture.
  const { imageUrl } = item;
  return (
    <div className={styles.block}>
      {imageUrl && (
        <ImageCropControl
          key={imageUrl}
          {...frame}
          url={imageUrl}
          crop={item.imageCrop}
          onChange={imageCrop => onChange({ imageCrop })}
          onError={() => editor.failUpload(`The ${kind} image could not load. Upload it again.`)}
        />
      )}
      <div className={styles.pair}>
        <FileButton
          fieldLabel="Frame image"
          accept={PICTURE_TYPES}
          disabled={isUploading}
          onPick={file => void uploadFrameImage(editor, file, index)}
        >
          🖼️ {imageUrl ? 'Replace image' : choose}
        </FileButton>
        {imageUrl && (
          <Button
            kind="danger"
            disabled={isUploading}
            onClick={() => onChange({ imageUrl: null, imageCrop: null })}
          >
            Remove image
          </Button>
        )}
      </div>
      <p className="hint">
        JPEG, PNG or WebP, up to 100 MB and 64 megapixels. Save the room to keep changes.
      </p>
    </div>
  );
}
