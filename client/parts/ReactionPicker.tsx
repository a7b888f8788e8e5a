import { Search } from 'lucide-react';
import { useState } from 'react';
import { searchEmojis } from '#core/emojis.ts';
import { Field } from '#ui/controls/Field.tsx';
import { Floating } from '#ui/layers/Floating.tsx';
import type { Anchor } from '#ui/layers/usePlacement.ts';
import styles from './reactionPicker.module.css';

interface ReactionPickerProps {
  /** The control that it opens from, or a point. */
  readonly anchor: Anchor;
  /** What the emoji is for. */
  readonly label?: string;
  onPick(emoji: string): void;
  onClose(): void;
}

/** Every emoji of the catalogue, to pick one. */
export default function ReactionPicker({
  anchor,
  label = 'Add reaction',
  onPick,
  onClose,
}: ReactionPickerProps) {
  const [typed, setTyped] = useState('');
  const found = searchEmojis(typed);
  return (
    <Floating
      at={anchor}
      placement={{ gap: 8, align: 'end', side: 'below' }}
      onClose={onClose}
      className={styles.picker}
      role="dialog"
      aria-label={label}
    >
      <Field
        type="search"
        size="sm"
        icon={<Search className="s" />}
        placeholder="Search emoji"
        aria-label="Search emoji"
        value={typed}
        onChange={event => setTyped(event.currentTarget.value)}
      />
      {found.length === 0 && <p className={styles.none}>No match.</p>}
      <div className={`${styles.grid} scroll`}>
        {found.map(({ e, k }) => (
          <button key={e} type="button" title={k} aria-label={k} onClick={() => onPick(e)}>
            {e}
          </button>
        ))}
      </div>
    </Floating>
  );
}
