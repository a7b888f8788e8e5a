/*
 * Shows a search field above a grid of emojis and reports the picked one through `onPick`. The
 * typed text is the only state: each render searches with it again, and that one result feeds the
 * grid, the Enter key and the text for an empty result.
 */
import { useState } from 'react';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { type Emoji, searchEmojis } from '#core/text/emojis.ts';
import { SearchField } from '#ui/controls/SearchField.tsx';
import styles from './emojiSearch.module.css';

type EmojiGridProps = {
  emojis: readonly Emoji[];
  onPick(emoji: string): void;
};

export const EmojiGrid = ({ emojis, onPick }: EmojiGridProps) => (
  <div className={`${styles.grid} scroll`}>
    {emojis.map(({ e, k }) => (
      <button key={e} type="button" title={k} aria-label={k} onClick={() => onPick(e)}>
        {e}
      </button>
    ))}
  </div>
);

type EmojiSearchProps = {
  onPick(emoji: string): void;
  /** Called after Enter has picked the first emoji, so that the next Enter doesn't pick it again. */
  onEnter?(): void;
  /** Returns the text to show if nothing is found. */
  noneText(typed: string): string;
};

export function EmojiSearch({ onPick, onEnter, noneText }: EmojiSearchProps) {
  const [typed, setTyped] = useState('');
  const found = searchEmojis(typed);
  return (
    <div className={styles.search}>
      <SearchField
        label="Search emoji"
        value={typed}
        onChange={setTyped}
        autoFocus={hasOwnKeyboard()}
        onKeyDown={event => {
          // While an input method is composing, Enter accepts the composed text, so it must not
          // pick an emoji as well.
          if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
          event.preventDefault();
          // Enter in an empty field picks nothing, even if the grid shows emojis. The key's
          // default action is already prevented by then.
          if (!typed || !found[0]) return;
          onPick(found[0].e);
          onEnter?.();
        }}
      />
      {found.length === 0 && <p className={styles.none}>{noneText(typed)}</p>}
      <EmojiGrid emojis={found} onPick={onPick} />
    </div>
  );
}
