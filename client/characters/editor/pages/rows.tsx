import type { ReactNode } from 'react';
import type { CharacterAppearance } from '#contract/people/character.ts';
import type { BODY_SLIDERS } from '#rules/appearance/bodies.ts';
import { Swatches } from '#ui/controls/colors/Swatches.tsx';
import { Slider } from '#ui/controls/Slider.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import type { AppearanceChange } from '../editing/appearanceHistory.ts';
import { useEditedAppearance, useEditor } from '../editing/editorContext.ts';
import styles from './pages.module.css';

export const Section = ({ title, children }: { title: ReactNode; children: ReactNode }) => (
  <section>
    <h3 className="heading">{title}</h3>
    {children}
  </section>
);

type RowProps = {
  name: string;
  /** Shown beside the name. If set, even to null, the control takes the whole width below. */
  above?: ReactNode;
  children: ReactNode;
};

export const Row = ({ name, above, children }: RowProps) => (
  <div className={joinClasses(styles.row, above !== undefined && styles.tall)}>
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

export function EditorSlider({ label, field, min, max, unit }: EditorSliderProps) {
  const { store } = useEditor();
  const value = useEditedAppearance()[field];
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
  label: string;
  field: ColorField;
  colors: readonly string[];
  /** Value of the field while no colour is chosen. */
  unset?: string;
  /** Name and tooltip of the button for any other colour. */
  custom?: string;
  tip?: string;
};

export function SwatchPicker(props: SwatchPickerProps) {
  const { label, field, colors, unset = '', custom = `${label} custom`, tip = 'Custom colour' } = props;
  const { store } = useEditor();
  const color = useEditedAppearance()[field];
  return (
    <Swatches
      label={label}
      colors={colors}
      value={color === unset ? undefined : color}
      fallback={color || '#ffffff'}
      custom={custom}
      customTip={tip}
      // A colour outside `colors` comes from the picker. Dragging there makes many changes, which are undone together.
      onChange={next => store.change({ [field]: next } satisfies AppearanceChange, !colors.includes(next))}
    />
  );
}
