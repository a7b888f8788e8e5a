/*
 * Shows a dialog for changing an attachment that is still waiting to be sent. Text changes stay in
 * the form until Save hands them to `onSave`. A rotation is different: it is drawn at once into a
 * new file and given to `onReplace`, so Cancel doesn't undo it. Save waits for a running rotation
 * before it stores the texts and closes.
 */
import { RotateCcw, RotateCw, X } from 'lucide-react';
import { useState } from 'react';
import { useEdit } from '#parts/forms/useEdit.ts';
import { drawPicture } from '#parts/pictures/drawPicture.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field, TextArea } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { SwitchRow } from '#ui/rows/SettingRow.tsx';
import type { ComposerDialogProps } from '../composerProps.ts';
import type { PendingAttachment } from '../drafts/tray.ts';
import styles from './attachmentEditor.module.css';

type Direction = 'left' | 'right';

/** Returns the picture at this URL, rotated by 90°. */
async function rotatePicture(url: string, type: string, turn: Direction): Promise<Blob> {
  // The image element never enters the page; it only loads and decodes the picture for drawing.
  const picture = new Image();
  picture.src = url;
  // The natural sizes are 0 until the picture has loaded. A picture that can't be decoded rejects
  // here, and `turn` catches that.
  await picture.decode();
  const { naturalWidth: width, naturalHeight: height } = picture;
  // A quarter turn swaps the sides, so a picture of 400 × 300 needs a canvas of 300 × 400.
  return drawPicture({ width: height, height: width, type }, pen => {
    // Moves the origin to the canvas centre, since `rotate` turns around the origin. For 400 × 300
    // that is (150, 200), and drawing from (-200, -150) then puts the picture's centre exactly
    // there. The order matters: translating after the rotation would move along the turned axes.
    pen.translate(height / 2, width / 2);
    // Positive angles turn clockwise on a canvas, because its y axis points down.
    pen.rotate(turn === 'left' ? -Math.PI / 2 : Math.PI / 2);
    pen.drawImage(picture, -width / 2, -height / 2);
  });
}

type Texts = Pick<PendingAttachment, 'name' | 'description' | 'spoiler'>;

type AttachmentEditorProps = ComposerDialogProps & {
  /**
   * The attachment as it stands in the tray; its URL is both the preview and the source of a
   * rotation.
   */
  readonly item: PendingAttachment;
  onSave(change: Texts): void;
  onReplace(file: File): void;
};

/** Edits a file before it is sent: its name, its description, and whether it is a spoiler. */
export default function AttachmentEditor({ item, onSave, onReplace, onClose }: AttachmentEditorProps) {
  const stored: Texts = { name: item.name, description: item.description, spoiler: item.spoiler };
  const { fields, edit } = useEdit(stored);
  const { name, description, spoiler } = fields;
  // The running rotation, or null. It is a promise rather than a flag so that `save` can wait for
  // it, and while it is set both buttons are disabled, so two rotations can't start from the same
  // picture.
  const [rotation, setRotation] = useState<Promise<void> | null>(null);
  // A name of nothing but spaces falls back to the present one, so a file can't lose its name.
  const givenName = name.trim() || item.name;

  const turn = async (direction: Direction) => {
    // A failure becomes null: the old picture stays, the buttons come back, and a waiting `save`
    // still goes through.
    const picture = await rotatePicture(item.url, item.file.type, direction).catch(() => null);
    // Takes the type from the drawn picture, which may differ from the one asked for when a
    // browser can't encode that format.
    if (picture) onReplace(new File([picture], givenName, { type: picture.type }));
    setRotation(null);
  };
  const save = async () => {
    // Wait, or the picture could be sent before it is rotated.
    await rotation;
    onSave({ name: givenName, description, spoiler });
    onClose();
  };
  return (
    <Dialog
      title="Modify Attachment"
      onClose={onClose}
      onSubmit={save}
      end={
        <IconButton label="Close" onClick={onClose}>
          <X />
        </IconButton>
      }
      actions={
        <>
          <Button kind="quiet" onClick={onClose}>
            Cancel
          </Button>
          <Button kind="primary" type="submit">
            Save
          </Button>
        </>
      }
    >
      <Preview {...item} />
      {item.kind === 'image' && (
        <div className={styles.turns}>
          <Button
            size="small"
            disabled={rotation !== null}
            data-tip="Rotate left"
            onClick={() => setRotation(turn('left'))}
          >
            <RotateCcw className="icon-small" /> Rotate left
          </Button>
          <Button
            size="small"
            disabled={rotation !== null}
            data-tip="Rotate right"
            onClick={() => setRotation(turn('right'))}
          >
            <RotateCw className="icon-small" /> Rotate right
          </Button>
        </div>
      )}
      <Field label="Filename" value={name} onChange={event => edit({ name: event.currentTarget.value })} />
      <TextArea
        label="Description (Alt Text)"
        placeholder="Add a description"
        rows={3}
        value={description}
        onChange={event => edit({ description: event.currentTarget.value })}
      />
      <SwitchRow title="Mark as spoiler" on={spoiler} onChange={covered => edit({ spoiler: covered })} />
    </Dialog>
  );
}

/**
 * Any kind other than an image or a video gets the plain icon, hidden from screen readers because
 * it says nothing about the file.
 */
function Preview({ kind, url }: PendingAttachment) {
  if (kind === 'image') return <img className={styles.preview} src={url} alt="" />;
  // biome-ignore lint/a11y/useMediaCaption: clips sent to friends have no captions
  if (kind === 'video') return <video className={styles.preview} src={url} controls />;
  return (
    <div className={styles.preview} aria-hidden="true">
      📄
    </div>
  );
}
