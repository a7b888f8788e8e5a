/*
 * Shows the colour controls of the character editor: sliders that grade the whole character, a rim
 * glow, and swatches for single parts. The sliders and swatch pickers are given the name of the
 * appearance field they stand for, while the two plain buttons change the store directly. Which
 * swatches appear depends on the family of the edited appearance.
 */
import { Ban } from 'lucide-react';
import { Button } from '#ui/controls/Button.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { useEditedAppearance, useEditor } from '../editing/editorContext.ts';
import { BODY_SWATCHES, EYE_COLORS, RIM_COLORS, STUDIO_HAIR_EXTRAS } from './colors.ts';
import styles from './pages.module.css';
import { EditorSlider, Row, SwatchPicker } from './rows.tsx';

/**
 * Row name, appearance field and swatches of each part. `as const` keeps the field names as
 * literal types instead of plain strings.
 */
const PARTS = [
  ['Skin', 'skinColor', BODY_SWATCHES.skin],
  ['Hair', 'hairColor', BODY_SWATCHES.hair],
  ['Top', 'topColor', BODY_SWATCHES.top],
  ['Bottoms', 'bottomColor', BODY_SWATCHES.bottom],
  ['Shoes', 'shoeColor', BODY_SWATCHES.shoes],
] as const;

/**
 * The reset button appears once any of the three grades differs from 0, such as at hue 40. It
 * resets them in one change, so a single undo restores all three.
 */
export function ColoursPage() {
  const { store } = useEditor();
  // Until the saved appearance has loaded, these are the default values, and changes to the store
  // have no effect.
  const { family, hue, sat, bright, rim } = useEditedAppearance();
  // The studio family has the same five part rows as the classic one, plus extra hair colours and
  // a row for the eyes. Other families get no part rows.
  const isStudio = family === 'studio';
  return (
    <>
      <section>
        <EditorSlider label="Hue" field="hue" min={-180} max={180} unit="°" />
        <EditorSlider label="Saturation" field="sat" min={-100} max={100} unit="%" />
        <EditorSlider label="Brightness" field="bright" min={-100} max={100} unit="%" />
        {(hue !== 0 || sat !== 0 || bright !== 0) && (
          <Button
            size="small"
            className={styles.reset}
            onClick={() => store.change({ hue: 0, sat: 0, bright: 0 })}
          >
            Reset colour grade
          </Button>
        )}
      </section>
      <section>
        <Row name="Rim glow">
          <div className={styles.rim}>
            <button
              type="button"
              className={joinClasses('swatch', styles.none)}
              aria-label="No rim glow"
              data-tip="No rim glow"
              aria-pressed={!rim}
              onClick={() => store.change({ rim: '' })}
            >
              <Ban className="icon-small" />
            </button>
            <SwatchPicker label="Rim glow" field="rim" colors={RIM_COLORS} />
          </div>
        </Row>
      </section>
      {(isStudio || family === 'classic') && (
        <section>
          {PARTS.map(([name, field, colors]) => (
            <Row key={field} name={name}>
              <SwatchPicker
                label={name}
                field={field}
                colors={isStudio && field === 'hairColor' ? [...colors, ...STUDIO_HAIR_EXTRAS] : colors}
                custom={`${name} color`}
              />
            </Row>
          ))}
          {isStudio && (
            <Row name="Eyes">
              <SwatchPicker
                label="Eye colour"
                field="eyeColor"
                colors={EYE_COLORS}
                custom="Eye color"
                tip="Custom eye colour"
              />
            </Row>
          )}
        </section>
      )}
    </>
  );
}
