import { Check } from 'lucide-react';
import type { KeyboardEvent } from 'react';
import { moveRadioFocus } from '../moveRadioFocus.ts';
import { ColorPicker } from './ColorPicker.tsx';
import './colors.css';

type SwatchesProps = {
  /** Accessible name of the group, such as "Accent color". Each swatch is named with this label and its colour. */
  label: string;
  colors: readonly string[];
  value: string | undefined;
  onChange(color: string): void;
  /** Label of the colour picker, for all other colours. */
  custom: string;
  /** Tooltip of the picker. Defaults to its label. */
  customTip?: string;
  /** Colour of the picker button while nothing is chosen. */
  fallback?: string;
};

export function Swatches(props: SwatchesProps) {
  const { label, colors, value, onChange, custom, customTip, fallback = '#6d5cff' } = props;
  const chosen = colors.findIndex(color => color.toLowerCase() === value?.toLowerCase());
  const handleKey = (event: KeyboardEvent<HTMLElement>) => {
    const color = colors[moveRadioFocus(event) ?? -1];
    if (color) onChange(color);
  };
  return (
    <div className="swatches">
      <div role="radiogroup" aria-label={label} onKeyDown={handleKey}>
        {colors.map((color, index) => (
          // biome-ignore lint/a11y/useSemanticElements: a native radio button can't be styled as a colour with a tick
          <button
            key={color}
            type="button"
            role="radio"
            className="swatch"
            style={{ '--c': color }}
            aria-checked={index === chosen}
            aria-label={`${label} ${color}`}
            tabIndex={index === Math.max(chosen, 0) ? 0 : -1}
            onClick={() => onChange(color)}
          >
            {index === chosen && <Check className="icon-small" />}
          </button>
        ))}
      </div>
      <ColorPicker
        label={custom}
        tip={customTip}
        value={value ?? fallback}
        onChange={onChange}
        chosen={value !== undefined && chosen < 0}
      />
    </div>
  );
}
