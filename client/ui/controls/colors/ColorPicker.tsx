import { Pipette } from 'lucide-react';
import { type KeyboardEvent, type PointerEvent, useRef, useState } from 'react';
import { joinClasses } from '../../joinClasses.ts';
import { Popover } from '../../layers/Popover.tsx';
import { Field } from '../Field.tsx';
import { IconButton } from '../IconButton.tsx';
import { useScrollPast } from '../useScrollPast.ts';
import { type Hsv, readHex, toHex, toHsv } from './color.ts';
import './colors.css';

type ColorProps = {
  /** Accessible name of the button and its panel, such as "Custom accent color". */
  label: string;
  /** As `#rrggbb`. */
  value: string;
  /** Called repeatedly while a colour is dragged. */
  onChange(color: string): void;
};

type ColorPickerProps = ColorProps & {
  /** True if the current colour was chosen here, not from the swatches beside this button. */
  chosen?: boolean;
  /** Tooltip. Defaults to the label. */
  tip?: string;
};

/** A round button that opens a panel with every colour. */
export function ColorPicker({ label, value, onChange, chosen, tip = label }: ColorPickerProps) {
  const button = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <button
        ref={button}
        type="button"
        className={joinClasses('swatch', chosen && 'on')}
        style={{ '--c': value }}
        aria-label={label}
        data-tip={tip}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        <Pipette className="icon-small" />
      </button>
      {isOpen && button.current && (
        <Popover at={button.current} label={label} onClose={() => setIsOpen(false)}>
          <ColorPanel label={label} value={value} onChange={onChange} />
        </Popover>
      )}
    </>
  );
}

const STEPS: Partial<Record<string, readonly [saturation: number, brightness: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, 1],
  ArrowDown: [0, -1],
};

const clampShare = (value: number) => Math.min(1, Math.max(0, value));

/**
 * An area for saturation and brightness, a hue slider, a field for the hex code and, if the browser
 * supports it, an eyedropper.
 */
export function ColorPanel({ label, value, onChange }: ColorProps) {
  const [chosenColor, setChosenColor] = useState(() => toHsv(value));
  const [typed, setTyped] = useState<string>();
  // Black and grey have no hue, so the last chosen hue is kept.
  const color = toHex(chosenColor) === value.toLowerCase() ? chosenColor : toHsv(value);
  const change = (part: Partial<Hsv>) => {
    const next = { ...color, ...part };
    setChosenColor(next);
    setTyped(undefined);
    onChange(toHex(next));
  };
  const handleDrag = (event: PointerEvent<HTMLElement>) => {
    if (!event.currentTarget.hasPointerCapture(event.pointerId)) return;
    const box = event.currentTarget.getBoundingClientRect();
    change({
      saturation: clampShare((event.clientX - box.left) / box.width),
      brightness: 1 - clampShare((event.clientY - box.top) / box.height),
    });
  };
  const handleKey = (event: KeyboardEvent) => {
    const direction = STEPS[event.key];
    if (!direction) return;
    event.preventDefault();
    const size = event.shiftKey ? 0.1 : 0.01;
    change({
      saturation: clampShare(color.saturation + direction[0] * size),
      brightness: clampShare(color.brightness + direction[1] * size),
    });
  };
  const type = (text: string) => {
    setTyped(text);
    const hex = readHex(text);
    if (hex) onChange(hex);
  };
  const hue = Math.round(color.hue);
  const scrollPast = useScrollPast(hue, next => change({ hue: next }));
  const percent = (part: number) => `${Math.round(part * 100)}%`;
  return (
    <div
      className="colors"
      style={{
        '--c': value,
        '--hue': color.hue,
        '--x': percent(color.saturation),
        '--y': percent(1 - color.brightness),
      }}
    >
      <div
        className="shades"
        role="slider"
        tabIndex={0}
        aria-label={`${label}: saturation and brightness`}
        aria-valuenow={Math.round(color.saturation * 100)}
        aria-valuetext={`Saturation ${percent(color.saturation)}, brightness ${percent(color.brightness)}`}
        onPointerDown={event => {
          event.currentTarget.setPointerCapture(event.pointerId);
          handleDrag(event);
        }}
        onPointerMove={handleDrag}
        onKeyDown={handleKey}
      />
      <input
        type="range"
        className="hues"
        aria-label={`${label}: hue`}
        min={0}
        max={359}
        value={hue}
        {...scrollPast}
      />
      <div className="row">
        <i className="swatch" />
        <Field
          size="small"
          className="grow"
          aria-label={`${label}: hex code`}
          value={typed ?? value}
          spellCheck={false}
          maxLength={7}
          onChange={event => type(event.target.value)}
          onBlur={() => setTyped(undefined)}
        />
        <ScreenColorPicker onChange={onChange} />
      </div>
    </div>
  );
}

type EyeDropper = {
  open(): Promise<{ sRGBHex: string }>;
};

/** An eyedropper for any colour on the screen. Only some browsers support it. */
function ScreenColorPicker({ onChange }: Pick<ColorProps, 'onChange'>) {
  const { EyeDropper } = window as { EyeDropper?: new () => EyeDropper };
  if (!EyeDropper) return null;
  const pick = async () => {
    const picked = await new EyeDropper().open().catch(() => undefined); // Rejects if the user presses Escape.
    const color = readHex(picked?.sRGBHex ?? '');
    if (color) onChange(color);
  };
  return (
    <IconButton label="Pick a colour from the screen" onClick={pick}>
      <Pipette />
    </IconButton>
  );
}
