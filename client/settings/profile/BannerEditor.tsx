/*
 * Shows the current banner, one toggle per gradient preset and the buttons for a picture of one's
 * own. Two paths lead out of it: a preset goes through `onChange` as part of the edited extras,
 * while a picture goes straight to `onUpload` or `onRemove`. It keeps no state, so a click shows
 * only once the parent passes new props.
 */
import type { PublicUser } from '#contract/people/session.ts';
import {
  BANNER_PRESETS,
  bannerBackground,
  bannerPresetCss,
  type EditedExtras,
} from '#core/people/profileExtras.ts';
import { Button } from '#ui/controls/Button.tsx';
import { FileButton } from '#ui/controls/files/FileButton.tsx';
import { Card } from '#ui/rows/Card.tsx';
import { EditorHead } from './EditorHead.tsx';
import styles from './profileEditor.module.css';

type BannerEditorProps = {
  user: PublicUser;
  value: EditedExtras;
  onChange(value: EditedExtras): void;
  onUpload(picture: File): void;
  onRemove(): void;
  /** True while a picture is being uploaded. */
  busy: boolean;
};

/**
 * A click on a preset sends a copy of `value` with only `bannerPreset` changed. Clicking the
 * pressed preset sends null, which switches the gradient off.
 */
export function BannerEditor({ user, value, onChange, onUpload, onRemove, busy }: BannerEditorProps) {
  const { bannerPreset } = value;
  // Read from the user, not from `value`, because pictures aren't part of the edited extras.
  const hasImage = Boolean(user.bannerUrl);
  return (
    <Card className={styles.editor}>
      <EditorHead title="Banner">Upload an image or pick a cosy gradient</EditorHead>
      <div className={styles.banner} style={{ background: bannerBackground(user, bannerPreset) }} />
      <fieldset className={styles.presets} aria-label="Banner presets">
        {BANNER_PRESETS.map(({ id, label }) => (
          <button
            key={id}
            type="button"
            aria-label={`${label} banner`}
            aria-pressed={id === bannerPreset}
            onClick={() => onChange({ ...value, bannerPreset: id === bannerPreset ? null : id })}
          >
            <i style={{ background: bannerPresetCss(id) ?? undefined }} />
            {label}
          </button>
        ))}
      </fieldset>
      <div className="row">
        <FileButton size="small" accept="image/*" busy={busy && 'Uploading…'} onPick={onUpload}>
          {hasImage ? 'Replace image' : 'Upload image'}
        </FileButton>
        {hasImage && (
          <Button size="small" kind="quiet" disabled={busy} onClick={onRemove}>
            Remove image
          </Button>
        )}
      </div>
      {hasImage && bannerPreset && <p className="hint">Your image shows instead of the gradient.</p>}
    </Card>
  );
}
