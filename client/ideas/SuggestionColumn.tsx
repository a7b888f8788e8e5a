/*
 * Draws one status column and acts as the drop target for cards. `getColumnCards` decides which
 * ideas are visible, and the parent draws each of them through `children`. The column tracks just
 * whether a drag is over it; folding, clearing and moving are left to the parent's callbacks.
 */
import { type DragEvent, type ReactNode, useState } from 'react';
import type { StatusRow } from '#core/suggestions/suggestionRules.ts';
import type { Idea } from '#core/suggestions/suggestions.ts';
import { getColumnCards } from './boardRules.ts';
import styles from './ideas.module.css';

type SuggestionColumnProps = {
  status: StatusRow;
  items: readonly Idea[];
  /**
   * Kept by the parent, so the choice survives when the column is unmounted by a change of view.
   */
  isUnfolded: boolean;
  onUnfold(isUnfolded: boolean): void;
  /** Deletes all ideas in the column. Undefined if the user isn't allowed to. */
  onClear?(): void;
  /** True while a card that can be dropped here is being dragged. */
  takesDrop: boolean;
  onDrop(): void;
  /**
   * Used as the callback of `map`, so the element it returns needs a key.
   */
  children(item: Idea): ReactNode;
};

export function SuggestionColumn(props: SuggestionColumnProps) {
  const { status, items, isUnfolded, onUnfold, onClear, takesDrop, onDrop, children } = props;
  const { id, label, hint } = status;
  const [isUnderPointer, setUnderPointer] = useState(false);
  // The heading counts `items`, not `shown`: five finished ideas give the count 5, three cards and
  // "Show 2 more".
  const { rest, shown } = getColumnCards(id, items, isUnfolded);

  const hover = (event: DragEvent) => {
    if (!takesDrop) return;
    // Browsers refuse a drop unless `dragover` is cancelled, so returning early above is what
    // makes a column refuse a card.
    event.preventDefault();
    event.dataTransfer.dropEffect = 'move';
    setUnderPointer(true);
  };
  // Browsers also send `dragleave` when the pointer moves to a card inside the column.
  const leave = ({ currentTarget, relatedTarget }: DragEvent) => {
    // `relatedTarget` is null when the pointer leaves the window. That isn't a `Node`, so the
    // highlight is cleared then too.
    if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))) setUnderPointer(false);
  };
  const drop = (event: DragEvent) => {
    // No `dragleave` follows a drop, so the highlight has to be cleared here.
    setUnderPointer(false);
    if (!takesDrop) return;
    event.preventDefault();
    onDrop();
  };
  return (
    <section
      className={styles.column}
      aria-label={label}
      data-over={(takesDrop && isUnderPointer) || undefined}
      onDragOver={hover}
      onDragLeave={leave}
      onDrop={drop}
    >
      <header>
        <h3 className="heading">
          {label}
          <span> · {items.length}</span>
          {onClear && (
            <>
              <span> · </span>
              <button type="button" aria-label={`Clear all ${label}`} onClick={onClear}>
                Clear all
              </button>
            </>
          )}
        </h3>
        <small>{hint}</small>
      </header>
      <div className="scroll">
        {shown.map(children)}
        {items.length === 0 && (
          <p className={styles.nothing}>{id === 0 ? 'No ideas yet. Be the first!' : 'Nothing here yet.'}</p>
        )}
        {rest > 0 && (
          <button
            type="button"
            className={styles.more}
            aria-expanded={isUnfolded}
            onClick={() => onUnfold(!isUnfolded)}
          >
            {isUnfolded ? 'Show less' : `Show ${rest} more`}
          </button>
        )}
      </div>
    </section>
  );
}
