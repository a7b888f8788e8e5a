/*
 * Shows the settings that a piece's type allows: its variant, extra colours and brightness, and
 * the growth of a planted piece. The catalogue says which variants exist and whether there is a
 * brightness, while the table of labels decides which variant and colour rows appear. Each control
 * reports one changed field through `onChange`.
 */
import type { DenItem, DenItemType } from '#contract/places/denLayout.ts';
import { DEN_CATALOG } from '#rules/den/furniture/catalog.ts';
import type { TintField } from '#rules/den/furniture/catalogEntry.ts';
import { figStage, LAST_FIG_STAGE } from '#rules/den/furniture/figTree.ts';
import { itemTint } from '#rules/den/furniture/itemFields.ts';
import { ColorRow, Rows, UsualChoiceRow } from '../rows/rows.tsx';
import { Brightness } from './parts.tsx';

type FieldLabel = { readonly label: string; readonly name: string };

/**
 * These labels are shared by types that have the same part. A rug uses two of them: `WEAVE` for
 * its variant and `PATTERN` for its accent colour.
 */
const TRIM: FieldLabel = { label: 'Top & trim', name: 'Top and trim colour' };
const WEAVE: FieldLabel = { label: 'Weave', name: 'Rug pattern' };
const PILLOWS: FieldLabel = { label: 'Pillows', name: 'Pillow colour' };
const POT: FieldLabel = { label: 'Plant pot', name: 'Plant pot colour' };
const PATTERN: FieldLabel = { label: 'Pattern', name: 'Rug pattern colour' };

/** Labels of the fields that each piece has, in the order in which they are shown. */
const LABELS: Partial<Record<DenItemType, { readonly [Field in 'variant' | TintField]?: FieldLabel }>> = {
  arcade: { variant: { label: 'Game', name: 'Arcade game' } },
  fishTank: { variant: { label: 'Fish', name: 'Fish' } },
  bed: {
    frameColor: { label: 'Frame', name: 'Frame colour' },
    accentColor: { label: 'Blanket', name: 'Blanket colour' },
    cushionColor: PILLOWS,
  },
  nightstand: { frameColor: TRIM },
  sideTable: { frameColor: TRIM },
  rugRect: { variant: WEAVE, accentColor: PATTERN },
  rugRound: { variant: WEAVE, accentColor: PATTERN },
  sofa: { cushionColor: PILLOWS },
  windowSeat: { cushionColor: PILLOWS },
  plant: { potColor: POT },
  tallPlant: { potColor: POT },
};

type ItemFieldsProps = { readonly item: DenItem; onChange(part: Partial<DenItem>): void };

/** Edits a piece's extra colours, its variant and its brightness. */
export function ItemFields({ item, onChange }: ItemFieldsProps) {
  const { variants, brightness, content } = DEN_CATALOG[item.type];
  // Splits the variant from the colours, as they need different rows. A bed gives no variant and
  // three colours, a fish tank a variant and no colours. Types without an entry give neither.
  const { variant, ...tints } = LABELS[item.type] ?? {};
  // `Object.entries` types its keys as plain strings, hence the cast. It keeps the order of the
  // table, so a bed shows frame, blanket, then pillows.
  const rows = Object.entries(tints) as [TintField, FieldLabel][];
  // The variant row needs both a label and the catalogue's choices. Each colour row writes back to
  // the field it was made from, and shows an empty value if the piece has no tint there.
  return (
    <>
      {content === 'planted' && (
        <p className="hint">
          Planted {item.planted ?? 'today'}. It grows a stage every week: now stage {figStage(item.planted)}{' '}
          of {LAST_FIG_STAGE}.
        </p>
      )}
      {(variant || rows.length > 0) && (
        <Rows>
          {variant && variants && (
            <UsualChoiceRow
              {...variant}
              value={item.variant}
              choices={variants}
              onChange={next => onChange({ variant: next })}
            />
          )}
          {rows.map(([field, labels]) => (
            <ColorRow
              key={field}
              {...labels}
              value={itemTint(item, field) ?? ''}
              onChange={color => onChange({ [field]: color })}
            />
          ))}
        </Rows>
      )}
      {brightness && (
        <Brightness
          name="Light brightness"
          value={item.brightness}
          onChange={next => onChange({ brightness: next })}
        />
      )}
    </>
  );
}
