/*
 * Builds the inspector for one furniture piece, given the piece and its index among the den's
 * items. The colour, field and content controls report partial changes to one function, which
 * merges them into the latest item. Rotating, duplicating and nudging instead hand the editor a
 * function that turns the current den into a new one. The piece's catalogue entry decides which
 * buttons, labels and hints suit a wall piece or a standing one.
 */
import { ArrowDown, ArrowLeft, ArrowRight, ArrowUp, Copy, RotateCw } from 'lucide-react';
import type { DenItem } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import { itemColor } from '#rules/den/furniture/itemFields.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Swatches } from '#ui/controls/colors/Swatches.tsx';
import { getPieceSymbol } from '../catalogue/pieceSymbols.tsx';
import { type SelectedItem, useDenEditor } from '../editing/editorContext.ts';
import { duplicateItem, rotateItem } from '../editing/itemEdits.ts';
import { nudgeTowards } from '../editing/nudgeItem.ts';
import { EditError } from '../rows/EditError.tsx';
import { formatMetres } from '../rows/formatMetres.ts';
import { Group } from '../rows/rows.tsx';
import { ItemContent } from './ItemContent.tsx';
import { ItemFields } from './ItemFields.tsx';
import styles from './inspectors.module.css';
import { DeleteButton, Sheet, SWATCHES } from './parts.tsx';

export function ItemInspector({ item, index }: SelectedItem) {
  const { useDenEditorState, apply, applyToLatestItem } = useDenEditor();
  const notice = useDenEditorState(state => state.notice);
  // The wall flag switches Rotate off and swaps the drag hint, because a wall piece takes its
  // direction from the wall it hangs on.
  const { label, wall } = DEN_CATALOG[item.type];
  // Merges only the changed fields over the item that the callback receives, not over the item
  // prop of this render. Spreading the prop would bring back old values if the item had changed
  // since. Picking a colour, for example, passes just { color }, so position and the other fields
  // stay as they are.
  const change = (part: Partial<DenItem>) => applyToLatestItem(index, now => ({ ...now, ...part }));
  return (
    <Sheet label="Selected item" emoji={getPieceSymbol(item.type)} title={label}>
      {notice && <EditError text={notice} />}
      <PrecisePosition item={item} index={index} />
      <Group label="Item colour">
        <Swatches
          label="Colour"
          colors={SWATCHES.decor}
          value={itemColor(item)}
          onChange={color => change({ color })}
          custom="Custom item colour"
          customTip="Custom colour"
        />
      </Group>
      <ItemFields item={item} onChange={change} />
      <div className={styles.actions}>
        <Button disabled={wall} onClick={() => apply(den => rotateItem(den, index))}>
          <RotateCw className="icon-small" />
          Rotate
        </Button>
        <Button onClick={() => apply(den => duplicateItem(den, index))}>
          <Copy className="icon-small" />
          Duplicate
        </Button>
        <DeleteButton />
      </div>
      <p className="hint">
        {wall ? 'Drag to another wall; it turns to face the room' : 'Drag it on the plan to move · R rotates'}{' '}
        · Delete removes · Esc deselects
      </p>
      {/* Starts fresh for each piece, so that unfinished input doesn't move on to the next one. */}
      <ItemContent key={index} item={item} index={index} onChange={change} />
    </Sheet>
  );
}

/**
 * The array order is the order of the buttons. Each way is both the argument for nudgeTowards and
 * the key into DIRECTION_SIGNS, so a new direction needs an entry in both places.
 */
const DIRECTIONS = [
  { way: 'left', hung: 'Move along wall left', standing: 'Move left on plan' },
  { way: 'right', hung: 'Move along wall right', standing: 'Move right on plan' },
  { way: 'up', hung: 'Move wall item up', standing: 'Move up on plan' },
  { way: 'down', hung: 'Move wall item down', standing: 'Move down on plan' },
] as const;

/**
 * Right puts its arrow after the word, so that the arrows of Left and Right point outwards.
 */
const DIRECTION_SIGNS = {
  left: (
    <>
      <ArrowLeft className="icon-small" />
      Left
    </>
  ),
  right: (
    <>
      Right
      <ArrowRight className="icon-small" />
    </>
  ),
  up: (
    <>
      <ArrowUp className="icon-small" />
      Up
    </>
  ),
  down: (
    <>
      <ArrowDown className="icon-small" />
      Down
    </>
  ),
};

function PrecisePosition({ item, index }: SelectedItem) {
  const { apply } = useDenEditor();
  // Having a height range makes a piece count as hung here, which is a different catalogue field
  // from the wall flag that governs Rotate. It picks the spoken button names, the hint and whether
  // the height is shown; a piece without a heightOffset reads as 0.
  const isHung = DEN_CATALOG[item.type].heightRange !== undefined;
  return (
    <Group label="Precision position">
      <div className={styles.ways}>
        {DIRECTIONS.map(({ way, hung, standing }) => (
          <Button
            key={way}
            aria-label={isHung ? hung : standing}
            onClick={() => apply(den => nudgeTowards(den, index, way))}
          >
            {DIRECTION_SIGNS[way]}
          </Button>
        ))}
      </div>
      <p className="hint">
        Each tap moves 5 cm.{' '}
        {isHung
          ? 'Drag to change walls, then adjust along the wall or height.'
          : 'Furniture stays on the floor.'}
      </p>
      <p className={styles.readout}>
        Plan: {formatMetres(item.x, 2)}, {formatMetres(item.z, 2)} m
        {isHung && ` · Height adjustment: ${formatMetres(item.heightOffset ?? 0, 2)} m`}
      </p>
    </Group>
  );
}
