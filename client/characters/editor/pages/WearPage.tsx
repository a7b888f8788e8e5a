/*
 * Lets the user choose an item and a colour for the head, face or back. The open slot is held by
 * the parent, so it is remembered while other pages are open. `FIELDS` translates the slot to the
 * two fields that the cards and swatches work on.
 */
import { ACCESSORIES } from '#rules/appearance/extras.ts';
import { Tabs } from '#ui/controls/Tabs.tsx';
import { AppearanceCards } from '../choices/AppearanceChoices.tsx';
import { useEditedAppearance } from '../editing/editorContext.ts';
import { WEAR_COLORS } from './colors.ts';
import { Row, SwatchPicker } from './rows.tsx';

/**
 * Follows the keys of `ACCESSORIES`. A key added there must also get an entry in `FIELDS` to be
 * usable, and one in `WEAR_SLOTS` to be shown as a tab.
 */
export type WearSlot = keyof typeof ACCESSORIES;

const WEAR_SLOTS = [
  ['head', 'Head'],
  ['face', 'Face'],
  ['back', 'Back & neck'],
] as const;

const FIELDS = {
  head: { item: 'headItem', color: 'headColor' },
  face: { item: 'faceItem', color: 'faceColor' },
  back: { item: 'backItem', color: 'backColor' },
} as const;

/**
 * A tab gets a dot if its slot holds an item, so the user sees what is worn without opening each
 * one. The cards are keyed by slot and thus created anew for every slot, rather than reusing those
 * of the previous one.
 */
export function WearPage({ slot, onSlot }: { slot: WearSlot; onSlot(slot: WearSlot): void }) {
  const appearance = useEditedAppearance();
  const { item, color } = FIELDS[slot];
  return (
    <>
      <Tabs
        label="Wearable slot"
        value={slot}
        onChange={onSlot}
        tabs={WEAR_SLOTS.map(([id, name]) => [id, appearance[FIELDS[id].item] ? `${name} •` : name])}
      />
      <AppearanceCards
        key={slot}
        label={`${slot} wearable`}
        columns={4}
        portraits={slot !== 'back'}
        choices={ACCESSORIES[slot].map(label => ({ label }))}
        chosen={appearance[item]}
        changeTo={index => ({ [item]: index })}
      />
      {appearance[item] > 0 && (
        <Row name="Colour" above={null}>
          <SwatchPicker label={`${slot} colour`} field={color} colors={WEAR_COLORS} />
        </Row>
      )}
    </>
  );
}
