import { moveFocusByArrow } from '#rooms/boards/flat/moveFocusByArrow.ts';
import { type Gift, GUESTBOOK_GIFTS } from '#rules/den/guestbook.ts';
import styles from './guestbook.module.css';

type GiftsProps = {
  readonly chosen: Gift | null;
  onChoose(gift: Gift | null): void;
};

/** The gifts that a visitor can leave. Pressing the selected one again deselects it. */
export function Gifts({ chosen, onChoose }: GiftsProps) {
  return (
    <div className={styles.gifts} role="radiogroup" aria-label="Gift" onKeyDown={moveFocusByArrow}>
      {GUESTBOOK_GIFTS.map((gift, index) => (
        // biome-ignore lint/a11y/useSemanticElements: a native radio button cannot be deselected
        <button
          key={gift}
          type="button"
          role="radio"
          aria-checked={gift === chosen}
          tabIndex={gift === chosen || (!chosen && index === 0) ? 0 : -1}
          onClick={() => onChoose(gift === chosen ? null : gift)}
        >
          {gift}
        </button>
      ))}
    </div>
  );
}
