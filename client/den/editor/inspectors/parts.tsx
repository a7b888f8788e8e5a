/*
 * Holds the pieces that the inspectors share: the framed sheet with its heading, the colour
 * palettes, the brightness slider and the delete button. The sheet and slider work from their
 * props alone, while the delete button acts on the editor's current selection.
 */
import { Trash2 } from 'lucide-react';
import type { ReactNode } from 'react';
import { brightnessRange } from '#rules/den/room/pendant.ts';
import { Button } from '#ui/controls/Button.tsx';
import { useDenEditor } from '../editing/editorContext.ts';
import { deleteSelected } from '../editing/editorKeys.ts';
import { SliderRow } from '../rows/rows.tsx';
import styles from './inspectors.module.css';

type SheetProps = {
  /** Accessible name of the inspector. */
  readonly label: string;
  /**
   * Decoration only: it is hidden from screen readers, so label and title must make sense without
   * it.
   */
  readonly emoji: ReactNode;
  readonly title: string;
  /**
   * Sits in the header after the title, for a short extra such as a wall's length.
   */
  readonly aside?: ReactNode;
  readonly children: ReactNode;
};

/** An inspector: the name of the selected thing, with its controls below. */
export const Sheet = ({ label, emoji, title, aside, children }: SheetProps) => (
  <section className={styles.inspector} aria-label={label}>
    <header>
      {emoji && <i aria-hidden="true">{emoji}</i>}
      <h3 className="heading">{title}</h3>
      {aside}
    </header>
    {children}
  </section>
);

export const SWATCHES = {
  decor: ['#8a4b3c', '#7a4a5a', '#5f6e4a', '#3d4f6b', '#c58b4e', '#d9c7a3', '#2f4858', '#3a2a20'],
  door: ['#8a5f3c', '#5a3b26', '#2b2b2e', '#f1ece2', '#3d5a80', '#5f7a5a', '#9c3d34', '#c9a86a'],
  lettering: ['#2a2018', '#ffffff', '#fff0c2', '#d93a3a', '#2f6bd6', '#2f8f5b', '#8a4bd6'],
} as const;

type BrightnessProps = {
  readonly name: string;
  readonly value: number | null | undefined;
  /** Null means the default brightness. */
  onChange(brightness: number | null): void;
};

export function Brightness({ name, value, onChange }: BrightnessProps) {
  const [min, max] = brightnessRange;
  // A missing brightness means 1, shown as 100%; a stored 0.7 shows as 70%.
  const brightness = value ?? 1;
  return (
    <SliderRow
      label="Brightness"
      name={name}
      text={`${Math.round(brightness * 100)}%`}
      value={brightness}
      min={min}
      max={max}
      step={0.1}
      onChange={next => onChange(Math.abs(next - 1) < 0.001 ? null : next)}
    />
  );
}

/**
 * Takes no target, because deleteSelected gets the whole editor; it must be used where the thing
 * to delete is the selection.
 */
export function DeleteButton() {
  const editor = useDenEditor();
  return (
    <Button kind="danger" onClick={() => deleteSelected(editor)}>
      <Trash2 className="icon-small" />
      Delete
    </Button>
  );
}
