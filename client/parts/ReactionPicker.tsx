import { Floating } from '#ui/layers/Floating.tsx';
import type { Anchor } from '#ui/layers/usePlacement.ts';
import { EmojiSearch } from './EmojiSearch.tsx';
import styles from './reactionPicker.module.css';

type ReactionPickerProps = {
  /** The control that opened the picker, or a point. */
  readonly anchor: Anchor;
  /** Accessible name, which says what the emoji is for. */
  readonly label?: string;
  onPick(emoji: string): void;
  onClose(): void;
};

export default function ReactionPicker({
  anchor,
  label = 'Add reaction',
  onPick,
  onClose,
}: ReactionPickerProps) {
  return (
    <Floating
      at={anchor}
      placement={{ gap: 8, align: 'end', side: 'below' }}
      onClose={onClose}
      focusFirst="button"
      className={styles.picker}
      role="dialog"
      aria-label={label}
    >
      <EmojiSearch onPick={onPick} noneText={() => 'No match.'} />
    </Floating>
  );
}
