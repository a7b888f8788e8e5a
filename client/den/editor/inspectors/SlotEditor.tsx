/*
 * Edits the small objects that stand in the slots of a table, shelf or trophy case. The only state
 * kept here is which slot is chosen; the slots themselves are read from the item on each render.
 * An edit travels from the field or prop button as a new slot, is placed into a copy of the item's
 * data by withSlot, and reaches the parent as a whole item. Card pictures are the exception: the
 * chosen file goes to the parent together with its slot index.
 */
import { Check } from 'lucide-react';
import { useState } from 'react';
import type { DenItem, ItemSlot, ShelfPropId } from '#contract/places/denLayout.ts';
import { itemSlots } from '#rules/den/furniture/itemFields.ts';
import { SHELF_PROPS, TABLETOP_SLOTS, trophyFinishes, trophyProps } from '#rules/den/furniture/shelfProps.ts';
import { DEFAULT_PHOTO_CROP } from '#rules/den/pictures.ts';
import { MAX_SLOT_LABEL_LENGTH } from '#rules/den/validateItem.ts';
import { getKeys } from '#rules/keys.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { FileButton } from '#ui/controls/files/FileButton.tsx';
import { ImageCropControl } from '../pictures/ImageCropControl.tsx';
import pictures from '../pictures/pictures.module.css';
import { withSlot } from '../pictures/uploads.ts';
import { ColorRow } from '../rows/rows.tsx';
import styles from './slots.module.css';

/**
 * Computed once, since the catalogue of props and the trophy finishes don't depend on the item.
 */
const PROPS = getKeys(SHELF_PROPS);
/**
 * Pairs of name and colour; the name labels the finish button and the colour is what gets stored
 * in the slot.
 */
const FINISHES = Object.entries(trophyFinishes);

/** Returns the indexes of a shelf's slots, the top row first. Slots are numbered from the bottom left. */
const topRowFirst = (count: number): readonly number[] =>
  Array.from({ length: Math.ceil(count / 3) }, (_, row) => row * 3)
    .reverse()
    .flatMap(first => [first, first + 1, first + 2]);

type SlotEditorProps = {
  readonly item: DenItem;
  /**
   * Receives the whole item with one slot replaced, not just the slot.
   */
  onChange(item: DenItem): void;
  /**
   * The index is that of the slot chosen when the file is picked, so the picture keeps its
   * destination if another slot is chosen during the upload.
   */
  onUploadCard(file: File, slotIndex: number): void;
  readonly isUploading?: boolean;
  onImageError(): void;
};

/** Edits the small objects on a table, in a shelf or in a trophy case. */
export function SlotEditor({ item, onChange, onUploadCard, isUploading, onImageError }: SlotEditorProps) {
  // Counts from 0 in stored order, not in display order. The spoken name adds 1, so index 0 is
  // announced as Slot 1.
  const [slotIndex, setSlotIndex] = useState(0);
  const slots = itemSlots(item);
  // Null covers both an empty slot and an index beyond the end of the list, so the code below has
  // a single empty case to handle.
  const slot = slots[slotIndex] ?? null;
  const isTable = item.type in TABLETOP_SLOTS;
  // Tables show their spots in stored order. Shelves and cases are drawn in rows of three with the
  // highest row first: 6 slots give row starts 0 and 3, reversed to 3 and 0, and so the order 3,
  // 4, 5, 0, 1, 2. The count must be a multiple of 3, because a last row always yields three
  // indexes. Only the display is reordered; each button still selects its stored index.
  const order = isTable ? slots.map((_, index) => index) : topRowFirst(slots.length);
  // Passing null empties the chosen slot.
  const setSlot = (next: ItemSlot | null) => onChange(withSlot(item, slotIndex, next));
  // Swapping one object for another keeps its label and colour but drops the picture and crop,
  // because the new slot is built from those two fields alone. A trophy labelled "First win"
  // turned into a plant is still labelled "First win".
  const choose = (prop: ShelfPropId) => {
    // An empty slot has no label or colour, and the empty object lets both come out undefined
    // instead of failing on null.
    const { label, color } = slot ?? {};
    // Only cards have a picture. Choosing the card again keeps its picture.
    setSlot(prop === 'card' ? { ...slot, prop } : { prop, label, color });
  };
  return (
    <div className={pictures.block}>
      <Tip item={item} />
      <fieldset
        className={styles.places}
        data-table={isTable || undefined}
        aria-label={isTable ? 'Tabletop spots (left to right)' : 'Shelf slots (top row first)'}
      >
        {order.map(index => {
          // An empty slot gives no prop, and the button then shows a plus sign and is announced as
          // empty.
          const prop = slots[index] && SHELF_PROPS[slots[index].prop];
          return (
            <button
              key={index}
              type="button"
              aria-label={`Slot ${index + 1}: ${prop?.label ?? 'empty'}`}
              aria-pressed={index === slotIndex}
              onClick={() => setSlotIndex(index)}
            >
              {prop?.icon ?? '＋'}
            </button>
          );
        })}
      </fieldset>
      <fieldset className={styles.props} aria-label="Prop for this slot">
        <button type="button" aria-pressed={!slot} onClick={() => setSlot(null)}>
          Empty
        </button>
        {PROPS.map(prop => (
          <button
            key={prop}
            type="button"
            aria-pressed={slot?.prop === prop}
            data-tip={SHELF_PROPS[prop].label}
            onClick={() => choose(prop)}
          >
            <i aria-hidden="true">{SHELF_PROPS[prop].icon}</i>
            {SHELF_PROPS[prop].label}
          </button>
        ))}
      </fieldset>
      {slot && <SlotFields slot={slot} onChange={setSlot} />}
      {slot?.prop === 'card' && (
        <CardPicture
          slot={slot}
          onChange={setSlot}
          onUpload={file => onUploadCard(file, slotIndex)}
          isUploading={isUploading}
          onError={onImageError}
        />
      )}
    </div>
  );
}

/**
 * Tables and trophy cases each have a hint of their own; the table check comes first, and other
 * items get none.
 */
function Tip({ item }: { item: DenItem }) {
  if (item.type in TABLETOP_SLOTS)
    return (
      <p className="hint">
        Tabletop decorations: choose a spot, then a candle, plant, book or another object. Empty clears the
        spot.
      </p>
    );
  if (item.type !== 'trophyCase') return null;
  // Empty slots are falsy, so filtering by Boolean counts the used ones: 4 filled slots out of 9
  // read as "4 of 9 spots used".
  const slots = itemSlots(item);
  return (
    <p className="hint">
      Your trophy case: {slots.filter(Boolean).length} of {slots.length} spots used. Pick a spot, then a
      trophy, medal, plaque or a <b>Card</b> with your own picture. Need more room? Add another trophy case.
    </p>
  );
}

/**
 * Both sub-editors require a filled slot, which is why they are rendered only after a check for
 * one. They return a full replacement slot, with the untouched fields spread in.
 */
type SlotProps = { readonly slot: ItemSlot; onChange(slot: ItemSlot): void };

/**
 * The same label and colour are edited for all props; only the wording changes for cards and
 * trophies, and trophies get the finish buttons as well. Clearing the label stores null instead of
 * an empty string.
 */
function SlotFields({ slot, onChange }: SlotProps) {
  const isCard = slot.prop === 'card';
  const isTrophy = trophyProps.includes(slot.prop);
  // The slot's own colour wins, then the default of its prop, then grey. The result is compared
  // with each finish as an exact string, so a finish is ticked only if its text is identical, and
  // a custom metal colour ticks none.
  const color = slot.color ?? SHELF_PROPS[slot.prop]?.color ?? '#cccccc';
  return (
    <>
      {isTrophy && (
        <fieldset className={styles.finishes} aria-label="Trophy finish">
          {FINISHES.map(([name, finish]) => (
            <button
              key={name}
              type="button"
              className="swatch"
              style={{ '--c': finish }}
              aria-label={`${name} finish`}
              aria-pressed={finish === color}
              data-tip={name}
              onClick={() => onChange({ ...slot, color: finish })}
            >
              {finish === color && <Check className="icon-small" />}
            </button>
          ))}
        </fieldset>
      )}
      <Field
        size="small"
        label={isCard ? 'Case label' : 'Label'}
        aria-label="Slot label"
        placeholder={isCard ? 'e.g. Holo Dragon' : 'e.g. Elden Ring'}
        maxLength={MAX_SLOT_LABEL_LENGTH}
        value={slot.label ?? ''}
        onChange={event => onChange({ ...slot, label: event.target.value || null })}
      />
      <ColorRow
        label={isTrophy ? 'Metal' : isCard ? 'Case colour' : 'Colour'}
        name="Slot colour"
        value={color}
        onChange={next => onChange({ ...slot, color: next })}
      />
    </>
  );
}

type CardPictureProps = SlotProps & {
  onUpload(file: File): void;
  readonly isUploading: boolean | undefined;
  /**
   * Passed to the crop control as its error handler; the parent decides what to do about it.
   */
  onError(): void;
};

/**
 * The crop control and the Remove button exist only while there is a picture. Removing clears the
 * crop along with the URL, so that a later picture doesn't inherit the old framing. Both file
 * buttons are disabled during an upload.
 */
function CardPicture({ slot, onChange, onUpload, isUploading, onError }: CardPictureProps) {
  // The URL is also the key of the crop control, so a replaced picture mounts a new control
  // instead of reusing the state of the previous one.
  const { imageUrl } = slot;
  return (
    <>
      {imageUrl && (
        <ImageCropControl
          key={imageUrl}
          label="Card picture"
          url={imageUrl}
          crop={slot.imageCrop}
          onChange={imageCrop => onChange({ ...slot, imageCrop })}
          onError={onError}
          width={252}
          height={352}
          defaultCrop={DEFAULT_PHOTO_CROP}
        />
      )}
      <div className={pictures.pair}>
        <FileButton
          fieldLabel="Upload card picture"
          accept="image/jpeg,image/png,image/webp"
          disabled={isUploading}
          onPick={onUpload}
        >
          🎴 {imageUrl ? 'Replace picture' : 'Upload card picture'}
        </FileButton>
        {imageUrl && (
          <Button
            kind="danger"
            disabled={isUploading}
            onClick={() => onChange({ ...slot, imageUrl: null, imageCrop: null })}
          >
            Remove picture
          </Button>
        )}
      </div>
    </>
  );
}
