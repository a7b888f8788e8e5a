/*
 * Shows a slider for each entry in `BODY_SLIDERS` and a button that restores the defaults. Each
 * slider reads and changes its own field through the store, so a new entry in the list gets a
 * slider and a default here without further work.
 */
import { BODY_SLIDERS } from '#rules/appearance/bodies.ts';
import { Button } from '#ui/controls/Button.tsx';
import { useEditor } from '../editing/editorContext.ts';
import styles from './pages.module.css';
import { EditorSlider, Section } from './rows.tsx';

/**
 * Maps the field of each slider to its default. Passing the whole object to one `store.change`
 * call resets the proportions in a single change.
 */
const USUAL = Object.fromEntries(BODY_SLIDERS.map(slider => [slider.key, slider.default]));

export function ShapePage() {
  const { store } = useEditor();
  return (
    <Section title="Proportions">
      <p className="hint">
        Clothes follow your shape. Adjustments stay within fitted limits; all outfits remain clothed.
      </p>
      {BODY_SLIDERS.map(({ key, label, min, max, unit }) => (
        <EditorSlider key={key} field={key} {...{ label, min, max, unit }} />
      ))}
      <Button size="small" className={styles.reset} onClick={() => store.change(USUAL)}>
        Reset proportions
      </Button>
    </Section>
  );
}
