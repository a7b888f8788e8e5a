/*
 * Provides the labelled rows that make up a settings form, from plain layout to colour, choice and
 * slider controls. The controls hold no state here: each gets its value from the caller and
 * reports changes through `onChange`. `UsualChoiceRow` wraps `ChoiceRow` and translates between a
 * saved null and the default choice.
 */
import { type ReactNode, useId } from 'react';
import { getEntries } from '#rules/keys.ts';
import { ColorPicker } from '#ui/controls/colors/ColorPicker.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Slider } from '#ui/controls/Slider.tsx';
import styles from './rows.module.css';

export function Group({ label, children }: { label: string; children: ReactNode }) {
  // Gives each group its own ID, so several groups on one page don't share a heading.
  const id = useId();
  return (
    <fieldset className={styles.group} aria-labelledby={id}>
      <h4 id={id}>{label}</h4>
      {children}
    </fieldset>
  );
}

export const Rows = ({ children }: { children: ReactNode }) => <div className={styles.rows}>{children}</div>;

export const Row = ({ label, children }: { label: ReactNode; children: ReactNode }) => (
  <div className={styles.row}>
    <span>{label}</span>
    {children}
  </div>
);

type FieldRowProps<Value> = {
  readonly label: string;
  /** Name of the control for screen readers, if the label says too little. */
  readonly name?: string;
  readonly value: Value;
  /**
   * `NoInfer` makes TypeScript take the type from the other props, such as `value`, and check the
   * handler against it.
   */
  onChange(value: NoInfer<Value>): void;
};

export const ColorRow = ({ label, name = label, value, onChange }: FieldRowProps<string>) => (
  <Row label={label}>
    <ColorPicker label={name} value={value} onChange={onChange} />
  </Row>
);

type ChoiceRowProps<Value extends string> = FieldRowProps<Value> & {
  /**
   * Maps each value to the text shown for it. The record type requires a text for every possible
   * value.
   */
  readonly choices: Readonly<Record<Value, string>>;
};

export function ChoiceRow<Value extends string>(props: ChoiceRowProps<Value>) {
  const { label, name = label, value, onChange, choices } = props;
  return (
    <Row label={label}>
      <Select
        aria-label={name}
        size="small"
        className={styles.choice}
        value={value}
        onChange={onChange}
        choices={getEntries(choices).map(([key, text]) => ({ value: key, text }))}
      />
    </Row>
  );
}

type UsualChoiceRowProps<Value extends string> = Omit<ChoiceRowProps<Value>, 'value' | 'onChange'> & {
  readonly value: Value | null | undefined;
  /**
   * Null means that the user picked the default again.
   */
  onChange(value: NoInfer<Value> | null): void;
};

/** Lets the user choose one of several values. The first one is the default and is saved as null. */
export function UsualChoiceRow<Value extends string>(props: UsualChoiceRowProps<Value>) {
  const { value, onChange, choices, ...row } = props;
  // The empty fallback leaves `usual` undefined if there are no choices, and then no row is shown.
  // With choices `a` and `b`, a null value shows `a`; picking `b` reports `b`, and picking `a`
  // reports null.
  const [[usual] = []] = getEntries(choices);
  if (usual === undefined) return null;
  return (
    <ChoiceRow
      {...row}
      choices={choices}
      value={value ?? usual}
      onChange={next => onChange(next === usual ? null : next)}
    />
  );
}

type SliderRowProps = FieldRowProps<number> & {
  readonly min: number;
  readonly max: number;
  readonly step: number;
  /** The value as shown after the label. */
  readonly text?: string;
};

/**
 * `text` appears in the label and also replaces the bare number for screen readers. The range,
 * step, value and handler go to the slider unchanged.
 */
export const SliderRow = ({ label, name = label, text, ...slider }: SliderRowProps) => (
  <div className={styles.measure}>
    <span>
      {label} <output>{text}</output>
    </span>
    <Slider {...slider} label={name} aria-valuetext={text} />
  </div>
);
