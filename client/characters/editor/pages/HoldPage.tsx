/*
 * Offers the items a character can hold, stored as a position in `HELD_ITEMS`. The colour row
 * appears for positions above 0, as 0 means an empty hand. Its `above` is null rather than left
 * out, which makes `Row` give the swatches the full width below the name.
 */
import { HELD_ITEMS } from '#rules/appearance/extras.ts';
import { AppearanceCards } from '../choices/AppearanceChoices.tsx';
import { useEditedAppearance } from '../editing/editorContext.ts';
import { WEAR_COLORS } from './colors.ts';
import { Row, SwatchPicker } from './rows.tsx';

export function HoldPage() {
  const { heldItem } = useEditedAppearance();
  return (
    <>
      <AppearanceCards
        label="Held item"
        columns={4}
        choices={HELD_ITEMS.map(label => ({ label }))}
        chosen={heldItem}
        changeTo={index => ({ heldItem: index })}
      />
      {heldItem > 0 && (
        <Row name="Colour" above={null}>
          <SwatchPicker label="held colour" field="heldColor" colors={WEAR_COLORS} />
        </Row>
      )}
      <p className="hint">Books and phones are read, mugs sipped, plushies hugged while you stand or sit.</p>
    </>
  );
}
