/*
 * Edits the small badge beside a user's name: its text, its icon and its colour. All values live
 * in the profile form that the caller passes in, and each control writes only its own field back
 * through `editBasics`. The icon is a single field that holds either an emoji or an uploaded
 * picture. The only state kept here is whether, and where, the emoji grid is open.
 */
import { useState } from 'react';
import { EMOJIS } from '#core/text/emojis.ts';
import { isBadgePicture } from '#parts/profile/NameBadge.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Swatches } from '#ui/controls/colors/Swatches.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { FileButton } from '#ui/controls/files/FileButton.tsx';
import { Popover } from '#ui/layers/Popover.tsx';
import { Card } from '#ui/rows/Card.tsx';
import { ACCENT_SWATCHES } from '../appearance/colors.ts';
import { EditorHead } from './EditorHead.tsx';
import editor from './profileEditor.module.css';
import styles from './profilePage.module.css';
import type { ProfileForm } from './useProfileForm.ts';

/**
 * Limits the grid to the start of the list, so that opening it doesn't render a button for each
 * known emoji. Cut once when the module loads.
 */
const BADGE_EMOJIS = EMOJIS.slice(0, 96);

export function BadgeEditor({ form: { basics, editBasics, images } }: { form: ProfileForm }) {
  // An empty string means that the value isn't set. "Clear icon" and "Reset" write one, and both
  // buttons are hidden while their field is empty. The swatches get undefined instead, so none of
  // them is given as chosen.
  const { badgeText, badgeIcon, badgeColor } = basics;
  // Holds the button that opened the grid, which serves both as the open flag and as the place
  // where the popover is attached. Null means closed, so a second click on the button closes the
  // grid.
  const [gridAt, setGridAt] = useState<Element | null>(null);
  return (
    <Card className={editor.editor}>
      <EditorHead title="Name badge">A short tag shown next to your name</EditorHead>
      <div className={styles.badge}>
        <Button
          aria-label="Pick a badge emoji"
          data-tip="Pick an emoji"
          aria-haspopup="dialog"
          aria-expanded={gridAt !== null}
          onClick={({ currentTarget }) => setGridAt(gridAt ? null : currentTarget)}
        >
          {isBadgePicture(badgeIcon) ? '🖼️' : badgeIcon || '😀'}
        </Button>
        <Field
          className="grow"
          aria-label="Badge text"
          placeholder='e.g. "NERD"'
          maxLength={24}
          value={badgeText}
          onChange={event => editBasics({ badgeText: event.target.value })}
        />
      </div>
      {gridAt && (
        <Popover at={gridAt} label="Pick a badge emoji" onClose={() => setGridAt(null)}>
          <div className={styles.emojis}>
            {BADGE_EMOJIS.map(({ e, k }) => (
              <button
                key={e}
                type="button"
                aria-label={k.split(' ')[0]}
                onClick={() => {
                  // Also replaces an uploaded picture, since both share this field.
                  editBasics({ badgeIcon: e });
                  // The popover doesn't know that a choice was made, so it has to be closed here.
                  setGridAt(null);
                }}
              >
                {e}
              </button>
            ))}
          </div>
        </Popover>
      )}
      <div className="row">
        <FileButton
          size="small"
          accept="image/*"
          busy={images.isBusyWith('badge') && 'Uploading…'}
          onPick={file => images.pick('badge', file)}
        >
          Upload image
        </FileButton>
        {badgeIcon && (
          <Button size="small" kind="quiet" onClick={() => editBasics({ badgeIcon: '' })}>
            Clear icon
          </Button>
        )}
      </div>
      <div className={styles.colorHead}>
        <b>Badge color</b>
        {badgeColor && (
          <button type="button" onClick={() => editBasics({ badgeColor: '' })}>
            Reset
          </button>
        )}
      </div>
      <Swatches
        label="Badge colour"
        colors={ACCENT_SWATCHES}
        custom="Custom badge colour"
        value={badgeColor || undefined}
        onChange={color => editBasics({ badgeColor: color })}
      />
    </Card>
  );
}
