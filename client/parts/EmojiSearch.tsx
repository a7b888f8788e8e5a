import { Search } from 'lucide-react';
import { useState } from 'react';
import { searchEmojis } from '#core/emojis.ts';
import { Field } from '#ui/controls/Field.tsx';
import styles from './emojiSearch.module.css';

interface EmojiSearchProps {
  onPick(emoji: string): void;
  /** What stands there when nothing was found. */
  noneText(typed: string): string;
}

/** Every emoji of the catalogue, and a field to find one. */
export function EmojiSearch({ onPick, noneText }: EmojiSearchProps) {
  const [typed, setTyped] = useState('');
  const found = searchEmojis(typed);
  return (
    <div className={styles.search}>
      <Field
        type="search"
        size="sm"
        icon={<Search className="s" />}
        placeholder="Search emoji"
        aria-label="Search emoji"
        autoFocus
        value={typed}
        onChange={event => setTyped(event.currentTarget.value)}
      />
      {found.length === 0 && <p className={styles.none}>{noneText(typed)}</p>}
      <div className={`${styles.grid} scroll`}>
        {found.map(({ e, k }) => (
          <button key={e} type="button" title={k} aria-label={k} onClick={() => onPick(e)}>
            {e}
          </button>
        ))}
      </div>
    </div>
  );
}
