/*
 * Edits the crop of one picture without storing it: the preview and the rows show the crop from
 * the props, and each change goes straight to `onChange`. The caller has to pass the new crop
 * back, or the controls stay where they were. Other components reuse it with their own size, label
 * and default crop.
 */
import type { ImageCrop } from '#contract/places/denLayout.ts';
import { DEFAULT_FRAME_CROP } from '#rules/den/pictures.ts';
import { Button } from '#ui/controls/Button.tsx';
import { CroppedPicture } from '../../CroppedPicture.tsx';
import { ChoiceRow, SliderRow } from '../rows/rows.tsx';
import styles from './pictures.module.css';

type ImageCropControlProps = {
  /** Accessible name of the picture. */
  readonly label?: string;
  readonly url: string;
  /**
   * Null and undefined both mean that the owner has not adjusted the picture, so the default crop
   * is shown.
   */
  readonly crop: ImageCrop | null | undefined;
  /** Null resets the crop to the default of this frame. */
  onChange(crop: ImageCrop | null): void;
  /**
   * Called by the preview when the picture fails to load. The message is up to the caller.
   */
  onError(): void;
  /**
   * Width and height give the shape of the preview, and their ratio decides whether it is laid out
   * as upright.
   */
  readonly width?: number;
  readonly height?: number;
  readonly defaultCrop?: ImageCrop;
};

/**
 * The keys are the values stored in `fit`, and the texts are what the owner reads.
 */
const FITS = { contain: 'Show whole image', cover: 'Fill frame (crop)' };

export function ImageCropControl({
  label = 'Selected frame image',
  url,
  crop,
  onChange,
  onError,
  width = 530,
  height = 380,
  defaultCrop = DEFAULT_FRAME_CROP,
}: ImageCropControlProps) {
  // The default is filled in for display only. Nothing is saved until the owner changes something.
  const current = crop ?? defaultCrop;
  // Sends a complete crop even if only one field changed. If `crop` is null and the zoom moves to
  // 2, the caller gets the default fit, x and y together with zoom 2.
  const change = (part: Partial<ImageCrop>) => onChange({ ...current, ...part });
  // A square preview counts as upright, as 228 >= 228. Otherwise the value is undefined, not
  // false, because React leaves out an undefined attribute but writes a false `data-` attribute as
  // text, which a selector for its presence would still match.
  return (
    <div className={styles.crop} data-upright={height >= width || undefined}>
      <CroppedPicture
        label={label}
        url={url}
        crop={current}
        width={width}
        height={height}
        onError={onError}
      />
      <ChoiceRow label="Image fit" value={current.fit} choices={FITS} onChange={fit => change({ fit })} />
      <SliderRow
        label="Zoom:"
        name="Image zoom"
        text={`${Math.round(current.zoom * 100)}%`}
        value={current.zoom}
        min={1}
        max={4}
        step={0.05}
        onChange={zoom => change({ zoom })}
      />
      <SliderRow
        label="Crop left / right"
        name="Crop left or right"
        value={current.x}
        min={-1}
        max={1}
        step={0.01}
        onChange={x => change({ x })}
      />
      <SliderRow
        label="Crop up / down"
        name="Crop up or down"
        value={current.y}
        min={-1}
        max={1}
        step={0.01}
        onChange={y => change({ y })}
      />
      <p className="hint">
        Choose Fill frame to crop the edges, then zoom and adjust the visible area. Save room to keep your
        changes.
      </p>
      <Button size="small" onClick={() => onChange(null)}>
        Reset image adjustment
      </Button>
    </div>
  );
}
