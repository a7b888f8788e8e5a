/*
 * Builds the tab that changes the look of the whole room: its size, hanging lamp, theme, surfaces,
 * light and window view. The sections share no state of their own. Each reads the edited den from
 * the editor's store and sends its change back there, so an edit made in one section, or an undo,
 * shows up in the others at once.
 */
import type { DenPresetId } from '#contract/places/denLayout.ts';
import { DEN_PRESETS } from '#rules/den/presets.ts';
import { DEFAULT_PENDANT } from '#rules/den/room/pendant.ts';
import {
  ceilingStyles,
  DEFAULT_PLANT_POT_COLOR,
  DEN_MOODS,
  DEN_VIEWS,
  DEN_WEATHER,
  denCeilingColor,
  FLOOR_STYLES,
  WALL_STYLES,
} from '#rules/den/room/styles.ts';
import { getKeys } from '#rules/keys.ts';
import { Button } from '#ui/controls/Button.tsx';
import { useDenEditor, useEditedDen } from '../../editing/editorContext.ts';
import { applyPreset, changePendant } from '../../editing/roomEdits.ts';
import { ChoiceRow, ColorRow, Row, Rows, UsualChoiceRow } from '../../rows/rows.tsx';
import { Blueprint } from './Blueprint.tsx';
import styles from './style.module.css';

export const StyleTab = () => (
  <>
    <Blueprint />
    <LampSwitch />
    <Presets />
    <Surfaces />
  </>
);

/**
 * Hides or restores the lamp through its `hidden` flag. A den without pendant data counts as
 * having a visible lamp, so it gets the Remove button. On restoring, the stored fields are spread
 * over the defaults and therefore win, while the defaults fill in what was never stored. The null
 * comes last so that it overrides the stored flag.
 */
function LampSwitch() {
  const { apply } = useDenEditor();
  const { pendant } = useEditedDen();
  return (
    <section aria-label="Hanging lamp">
      <Row label="💡 Hanging lamp">
        {pendant?.hidden ? (
          <Button
            size="small"
            onClick={() =>
              apply(den => changePendant(den, { ...DEFAULT_PENDANT, ...den.pendant, hidden: null }))
            }
          >
            ＋ Add back
          </Button>
        ) : (
          <Button size="small" onClick={() => apply(den => changePendant(den, { hidden: true }))}>
            Remove
          </Button>
        )}
      </Row>
    </section>
  );
}

/**
 * The Record type demands an entry for every preset id, so a new id fails the type check until it
 * has an emoji here.
 */
const PRESET_EMOJI: Readonly<Record<DenPresetId, string>> = {
  readingNook: '📖',
  rainyCabin: '🌧️',
  rooftop: '🌃',
  cafe: '☕',
  greenhouse: '🌱',
};
const PRESETS = getKeys(DEN_PRESETS);

/**
 * Marks the button of the preset that the den names as its current one. If a preset can't be
 * applied, the reason goes into the editor's shared notice, not into this section.
 */
function Presets() {
  const { apply } = useDenEditor();
  const current = useEditedDen().preset;
  return (
    <fieldset className={styles.presets} aria-label="Theme presets">
      {PRESETS.map(preset => {
        // The theme's own wall and floor colours are passed to the style sheet as CSS variables,
        // so the button can preview them.
        const { label, data } = DEN_PRESETS[preset];
        return (
          <button
            key={preset}
            type="button"
            style={{ '--wall': data.wall, '--floor': data.floor }}
            aria-pressed={preset === current}
            onClick={() => apply(den => applyPreset(den, preset))}
          >
            <i aria-hidden="true">{PRESET_EMOJI[preset]}</i>
            <b>{label}</b>
          </button>
        );
      })}
    </fieldset>
  );
}

const MOODS = {
  warm: DEN_MOODS.warm.label,
  golden: DEN_MOODS.golden.label,
  dusk: DEN_MOODS.dusk.label,
  night: DEN_MOODS.night.label,
};
/**
 * 'view' exists only in this control. It is stored as null, and a missing weather is shown as
 * 'view' again, so the den never holds the word itself.
 */
const WEATHER = { view: 'Follow the view', ...DEN_WEATHER };

/**
 * Each row sends just its own field, which the editor spreads over the latest den, so quick
 * changes in different rows don't overwrite each other. Dragging through colours makes many
 * changes, which become one undo step as long as the pauses stay within 600 ms.
 */
function Surfaces() {
  const { changeFields } = useDenEditor();
  const den = useEditedDen();
  return (
    <Rows>
      <ColorRow label="Walls" value={den.wall} onChange={wall => changeFields({ wall })} />
      <ColorRow label="Floor" value={den.floor} onChange={floor => changeFields({ floor })} />
      <UsualChoiceRow
        label="Floor style"
        value={den.floorStyle}
        choices={FLOOR_STYLES}
        onChange={floorStyle => changeFields({ floorStyle })}
      />
      <UsualChoiceRow
        label="Wall style"
        value={den.wallStyle}
        choices={WALL_STYLES}
        onChange={wallStyle => changeFields({ wallStyle })}
      />
      <UsualChoiceRow
        label="Ceiling"
        name="Ceiling style"
        value={den.ceilingStyle}
        choices={ceilingStyles}
        onChange={ceilingStyle => changeFields({ ceilingStyle })}
      />
      <ColorRow
        label="Ceiling colour"
        value={denCeilingColor(den)}
        onChange={ceilingColor => changeFields({ ceilingColor })}
      />
      <ColorRow
        label="Window plant pots"
        name="Window plant pot colour"
        value={den.windowPlantPotColor ?? DEFAULT_PLANT_POT_COLOR}
        onChange={windowPlantPotColor => changeFields({ windowPlantPotColor })}
      />
      <ChoiceRow label="Light" value={den.mood} choices={MOODS} onChange={mood => changeFields({ mood })} />
      <ChoiceRow
        label="Window"
        value={den.view}
        choices={DEN_VIEWS}
        onChange={view => changeFields({ view })}
      />
      <ChoiceRow
        label="Weather"
        name="Weather outside"
        value={den.weather ?? 'view'}
        choices={WEATHER}
        onChange={weather => changeFields({ weather: weather === 'view' ? null : weather })}
      />
    </Rows>
  );
}
