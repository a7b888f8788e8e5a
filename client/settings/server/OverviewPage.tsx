/*
 * Edits a server's icon, banner, name and colour. Name and colour are a draft owned by the parent:
 * edits go up through `onChange` and return as `appearance`, and `onSave` stores them. Icon and
 * banner go through `images` instead and have their own progress and errors, so they are
 * independent of the save button.
 */
import type { Server } from '#contract/places/servers.ts';
import type { useAction } from '#core/actions/useAction.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { ServerIcon } from '#parts/ServerIcon.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Swatches } from '#ui/controls/colors/Swatches.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { FileButton } from '#ui/controls/files/FileButton.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { ACCENT_SWATCHES } from '../appearance/colors.ts';
import styles from './server.module.css';
import type { ServerImage, useServerImages } from './useServerImages.ts';

/** Maximum length of the name of a server, category, channel or role. */
export const NAME_MAX_LENGTH = 64;

/**
 * Offers one colour more than the swatches for profiles.
 */
const SERVER_COLOR_SWATCHES = [...ACCENT_SWATCHES, '#5865f2'];

/** The fields that "Save changes" saves. */
export type ServerAppearance = { readonly name: string; readonly iconColor: string };

type OverviewPageProps = {
  server: Server;
  appearance: ServerAppearance;
  /**
   * Gets only the field that changed, so the parent has to merge it into the draft.
   */
  onChange(change: Partial<ServerAppearance>): void;
  images: ReturnType<typeof useServerImages>;
  saving: ReturnType<typeof useAction>;
  onSave(): void;
};

/**
 * The icon is drawn with the draft colour laid over the stored server, and the banner box gets the
 * same colour, so a new colour is visible before it is saved.
 */
export function OverviewPage({ server, appearance, onChange, images, saving, onSave }: OverviewPageProps) {
  const { name, iconColor } = appearance;
  return (
    <>
      <section>
        <h3 className="heading">Server icon</h3>
        <div className={styles.image}>
          <ServerIcon server={{ ...server, iconColor }} size={88} />
          <div>
            <p className="hint">Upload and crop.</p>
            <ImageButtons kind="icon" hasImage={Boolean(server.iconUrl)} images={images} />
          </div>
        </div>
      </section>
      <section>
        <h3 className="heading">Banner</h3>
        <div className={styles.image}>
          <div className={styles.banner} style={{ '--c': iconColor }}>
            {server.bannerUrl && <img src={getMediaUrl(server.bannerUrl)} alt="" />}
          </div>
          <div>
            <p className="hint">Shown at the top of the channel list.</p>
            <ImageButtons kind="banner" hasImage={Boolean(server.bannerUrl)} images={images} />
          </div>
        </div>
      </section>
      <form
        onSubmit={event => {
          // Keeps the browser from loading a page on submit. The form has no submit button, so
          // Enter submits it only as long as it contains a single text field. The button at the
          // end of the page calls `onSave` directly.
          event.preventDefault();
          onSave();
        }}
      >
        <h3 className="heading">Server name</h3>
        <Field
          className={styles.name}
          aria-label="Server name"
          hint="What everyone sees in the rail and at the top of the channel list."
          maxLength={NAME_MAX_LENGTH}
          // Read-only while saving, because the dialog closes afterwards and would lose the text.
          readOnly={saving.busy}
          value={name}
          onChange={event => onChange({ name: event.target.value })}
        />
      </form>
      <section>
        <h3 className="heading">Server color</h3>
        <Swatches
          label="Server color"
          colors={SERVER_COLOR_SWATCHES}
          custom="Custom server color"
          value={iconColor}
          onChange={color => onChange({ iconColor: color })}
        />
        <p className="hint">Tints this server's backdrop and highlights.</p>
      </section>
      <div>
        <Button kind="primary" busy={saving.busy && 'Saving…'} onClick={onSave}>
          Save changes
        </Button>
        {saving.outcome && <OutcomeLine {...saving.outcome} />}
      </div>
    </>
  );
}

type ImageButtonsProps = {
  kind: ServerImage;
  hasImage: boolean;
  images: ReturnType<typeof useServerImages>;
};

/**
 * `hasImage` comes from the stored server, so "Remove" appears only when there is something to
 * remove.
 */
function ImageButtons({ kind, hasImage, images }: ImageButtonsProps) {
  // Each kind has its own state, so uploading an icon doesn't block the banner's buttons. `busy`
  // covers a removal as well and disables "Remove", while `isBusyWith('upload')` limits
  // "Uploading…" to uploads.
  const { busy, isBusyWith, error } = images.saving[kind];
  return (
    <>
      <div className="row">
        <FileButton
          size="small"
          accept="image/*"
          busy={isBusyWith('upload') && 'Uploading…'}
          onPick={file => images.pick(kind, file)}
        >
          Change {kind}
        </FileButton>
        {hasImage && (
          <Button
            size="small"
            kind="quiet"
            aria-label={`Remove ${kind}`}
            disabled={busy}
            onClick={() => images.remove(kind)}
          >
            Remove
          </Button>
        )}
      </div>
      {error && <OutcomeLine isError text={error} />}
    </>
  );
}
