import type { ReactNode } from 'react';
import type { CharacterAppearance } from '#contract/people/character.ts';
import type { BODY_SLIDERS } from '#rules/appearance/bodies.ts';
import { classes } from '#ui/classes.ts';
import { Swatches } from '#ui/controls/colors/Swatches.tsx';
import { Slider } from '#ui/controls/Slider.tsx';
import { useEditedLook, useEditor } from '../editing/editorContext.ts';
import type { LookChange } from '../editing/lookHistory.ts';
import styles from './pages.module.css';

export const Section = ({ title, children }: { title: ReactNode; children: ReactNode }) => (
  <section>
    <h3 className="heading">{title}</h3>
    {children}
  </section>
);

type RowProps = {
  name: string;
  /** The control takes the whole width below its name, beside which this stands. */
  above?: ReactNode;
  children: ReactNode;
};

/** A control with its name. */
export const Row = ({ name, above, children }: RowProps) => (
  <div className={classes(styles.row, above !== undefined && styles.tall)}>
    <span className={styles.name}>{name}</span>
    {above}
    {children}
  </div>
);

type ColorField = Extract<keyof CharacterAppearance, `${string}Color` | 'rim'>;
type MeasureField = 'hue' | 'sat' | 'bright' | (typeof BODY_SLIDERS)[number]['key'];

type EditorSliderProps = {
  label: string;
  field: MeasureField;
  min: number;
  max: number;
  unit: string;
};

/** A measure of the look, in whole steps. */
export function EditorSlider({ label, field, min, max, unit }: EditorSliderProps) {
  const { store } = useEditor();
  const value = useEditedLook()[field];
  const sign = min < 0 && value > 0 ? '+' : '';
  return (
    <Row name={label}>
      <Slider
        label={label}
        value={value}
        min={min}
        max={max}
        text={`${sign}${value}${unit}`}
        onChange={next => store.change({ [field]: next }, true)}
      />
    </Row>
  );
}

type SwatchPickerProps = {
  /** What is coloured. */
  label: string;
  field: ColorField;
  colors: readonly string[];
  /** What stands in the field while no colour is chosen. */
  unset?: string;
  /** The name and the tip of the button that opens every other colour. */
  custom?: string;
  tip?: string;
};

/** A colour of the look. */
export function SwatchPicker(props: SwatchPickerProps) {
  const { label, field, colors, unset = '', custom = `${label} custom`, tip = 'Custom colour' } = props;
  const { store } = useEditor();
  const color = useEditedLook()[field];
  return (
    <Swatches
      label={label}
      colors={colors}
      value={color === unset ? undefined : color}
      fallback={color || '#ffffff'}
      custom={custom}
      customTip={tip}
      // A colour of one's own is drawn through many others.
      onChange={next => store.change({ [field]: next } satisfies LookChange, !colors.includes(next))}
    />
  );
}
