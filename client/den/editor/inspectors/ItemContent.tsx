/*
 * Chooses the editor for what a piece holds, by its catalogue content, its type and its number of
 * slots. Text, pins and other direct changes go out through `onChange` as partial pieces. Uploads
 * of board photos and card pictures take another path: they get the whole editor and the piece's
 * index.
 */
import type { DenItem } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import {
  DEFAULT_LABEL_COLOR,
  DEFAULT_LABEL_TEXT,
  MAX_LABEL_LENGTH,
  slotCount,
} from '#rules/den/furniture/itemFields.ts';
import { Swatches } from '#ui/controls/colors/Swatches.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { type SelectedItem, useDenEditor } from '../editing/editorContext.ts';
import { FrameImage } from '../pictures/FrameImage.tsx';
import { PhotoPinEditor } from '../pictures/PhotoPinEditor.tsx';
import pictures from '../pictures/pictures.module.css';
import { uploadBoardPhotos, uploadCardPicture } from '../pictures/uploads.ts';
import { Group } from '../rows/rows.tsx';
import { Steps } from '../rows/Steps.tsx';
import { SWATCHES } from './parts.tsx';
import { SlotEditor } from './SlotEditor.tsx';

/**
 * `onChange` gets only the fields that changed, such as `{ pins }`, so the caller has to merge
 * them into the piece.
 */
type ItemContentProps = SelectedItem & {
  onChange(part: Partial<DenItem>): void;
};

/** Edits what the owner puts into a piece: pictures, photos, text or small objects. */
export function ItemContent({ item, index, onChange }: ItemContentProps) {
  const editor = useDenEditor();
  // Subscribes to this one flag, which goes to the picture, photo and slot editors alike.
  const isUploading = editor.useDenEditorState(state => state.isUploading);
  const { content } = DEN_CATALOG[item.type];
  if (content === 'picture')
    return <FrameImage item={item} index={index} isUploading={isUploading} onChange={onChange} />;
  if (content === 'text') return <LabelText item={item} onChange={onChange} />;
  // The index tells the upload which board the photos are for. `void` drops the promise, so
  // nothing here waits for the upload or handles its rejection.
  if (content === 'pins')
    return (
      <PhotoPinEditor
        item={item}
        isUploading={isUploading}
        onUpload={files => void uploadBoardPhotos(editor, files, index)}
        onChange={pins => onChange({ pins })}
      />
    );
  // Comes before the slot count, so a game table shows its help whatever that count is.
  if (item.type === 'gameTable') return <GameTableHelp />;
  if (slotCount(item.type) === 0) return null;
  // What remains has at least one slot. A card picture needs two indexes, the piece's and the
  // slot's, to find its place. A picture that fails to load is reported in the same way as a
  // failed upload.
  return (
    <SlotEditor
      item={item}
      isUploading={isUploading}
      onChange={onChange}
      onUploadCard={(file, slotIndex) => void uploadCardPicture(editor, file, { index, slotIndex })}
      onImageError={() => editor.failUpload('A card picture could not load. Upload it again.')}
    />
  );
}

/**
 * The defaults stand in only for a missing text or colour. A text that the owner has cleared is an
 * empty string, which `??` keeps, so the field stays empty while they type a new one.
 */
function LabelText({ item, onChange }: Omit<ItemContentProps, 'index'>) {
  return (
    <div className={pictures.block}>
      <Field
        size="small"
        label="Label text"
        maxLength={MAX_LABEL_LENGTH}
        value={item.text ?? DEFAULT_LABEL_TEXT}
        // The first letter replaces the text of a new label.
        onFocus={({ target }) => target.value === DEFAULT_LABEL_TEXT && target.select()}
        onChange={event => onChange({ text: event.target.value })}
      />
      <Group label="Font colour">
        <Swatches
          label="Font colour"
          colors={SWATCHES.lettering}
          value={item.textColor ?? DEFAULT_LABEL_COLOR}
          onChange={textColor => onChange({ textColor })}
          custom="Custom font colour"
        />
      </Group>
      <p className="hint">
        Up to {MAX_LABEL_LENGTH} characters. The item colour tints the plate, the font colour is the
        lettering. Drag it to any wall.
      </p>
    </div>
  );
}

const GameTableHelp = () => (
  <div className={pictures.block}>
    <h4>Play table games</h4>
    <Steps
      steps={[
        <>
          Save the room, then walk to any chair and press <kbd>E</kbd> or tap <b>Sit here</b>.
        </>,
        <>
          In the table panel, pick a game and press <b>Set up table</b>.
        </>,
        'Chess, Draughts, Turkish Draughts and Backgammon need two players in opposite chairs. Okey and 101 Okey need all four chairs.',
      ]}
    />
    <p className="hint">
      The game starts when every player chair is taken. Room changes can’t be saved while a game is being
      played.
    </p>
  </div>
);
