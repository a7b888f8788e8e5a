/*
 * Mirrors the edited den as a foldable list in which a click on a row selects that piece. The
 * pieces and the current selection are read from the editor, and a click sends a selection back
 * through `select`, so the list keeps no selection of its own. A piece is known only by its
 * position in `items`. Pieces that fail `isKnownItem` get no row but still use up a position, so
 * the index of a row always fits the den itself.
 */
import { Trash2 } from 'lucide-react';
import { memo } from 'react';
import type { DenItem } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { isKnownItem } from '#rules/den/furniture/itemFields.ts';
import { Button } from '#ui/controls/Button.tsx';
import { FoldingSection } from '#ui/rows/FoldingSection.tsx';
import { RowItem } from '#ui/rows/RowItem.tsx';
import { getPieceSymbol } from '../catalogue/pieceSymbols.tsx';
import type { Selection } from '../editing/edit.ts';
import { useDenEditor, useEditedDen, useSelectedItem } from '../editing/editorContext.ts';
import { formatMetres } from '../rows/formatMetres.ts';
import styles from './panel.module.css';

/** Lists every piece in the room, to find and select it. */
export function Outline({ isOpen, onDeleteAll }: { isOpen: boolean; onDeleteAll: () => void }) {
  const { select } = useDenEditor();
  const { items } = useEditedDen();
  // With no selected piece, `selected?.index` is undefined, which equals no position, so no row
  // appears pressed.
  const selected = useSelectedItem();
  return (
    <div className={styles.outline}>
      <FoldingSection label="In this room" count={items.length} startsClosed={!isOpen}>
        {items.length > 0 ? (
          <>
            <ul>
              {items.map(
                (item, index) =>
                  isKnownItem(item) && (
                    <OutlineRow
                      // biome-ignore lint/suspicious/noArrayIndexKey: pieces are identified by their position
                      key={index}
                      item={item}
                      index={index}
                      isSelected={index === selected?.index}
                      onSelect={select}
                    />
                  ),
              )}
            </ul>
            <Button kind="quiet" onClick={onDeleteAll}>
              <Trash2 className="icon-small" />
              Delete all pieces
            </Button>
          </>
        ) : (
          <p className="hint">Nothing here yet. Pick something from the catalogue and tap the plan.</p>
        )}
      </FoldingSection>
    </div>
  );
}

type OutlineRowProps = {
  readonly item: DenItem;
  /**
   * Position in the full list of the den, counted before unknown pieces are left out.
   */
  readonly index: number;
  readonly isSelected: boolean;
  onSelect(selection: Selection): void;
};

/**
 * The row builds its click handler itself from `index` and `onSelect`. If the list passed a new
 * arrow function to each row, the props would differ on every render and `memo` would save
 * nothing. The catalogue lookup relies on the `isKnownItem` check in the list.
 */
const OutlineRow = memo(function OutlineRow({ item, index, isSelected, onSelect }: OutlineRowProps) {
  return (
    <li>
      <RowItem
        icon={<i aria-hidden="true">{getPieceSymbol(item.type)}</i>}
        end={
          <small>
            {formatMetres(item.x, 1)}, {formatMetres(item.z, 1)}
          </small>
        }
        aria-pressed={isSelected}
        onClick={() => onSelect({ kind: 'item', index })}
      >
        {DEN_CATALOG[item.type].label}
      </RowItem>
    </li>
  );
});
