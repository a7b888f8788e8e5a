import { type ReactNode, useState } from 'react';
import type { BoardPick, Marks } from '../board/play.ts';
import { moveFocusByArrow } from './moveFocusByArrow.ts';

export type PickButton = {
  readonly pick: BoardPick;
  readonly label: string;
  readonly className?: string;
  readonly children?: ReactNode;
};

type PickButtonsProps = {
  readonly label: string;
  readonly className?: string;
  readonly buttons: readonly PickButton[];
  readonly marks: Marks;
  onPick(pick: BoardPick): void;
  /** Called with the part whose button has the keyboard focus, and with null when that button loses the focus. */
  onPoint(pick: BoardPick | null): void;
};

const MARK_TEXTS = {
  last: 'last move',
  check: 'in check',
  selected: 'selected',
  goal: 'can move here',
  capture: 'can capture here',
  stop: 'on the way',
  choice: '',
} as const;

/** A group of buttons for the parts of a board. The Tab key reaches one of them, and the arrow keys move to the others. */
export function PickButtons({ label, className, buttons, marks, onPick, onPoint }: PickButtonsProps) {
  const [focusedPick, setFocusedPick] = useState<BoardPick | undefined>(buttons[0]?.pick);
  const tabStop = buttons.some(({ pick }) => pick === focusedPick) ? focusedPick : buttons[0]?.pick;

  return (
    // biome-ignore lint/a11y/useSemanticElements: a group of buttons, not a form
    <div role="group" aria-label={label} className={className} onKeyDown={moveFocusByArrow}>
      {buttons.map(({ pick, label: name, className: buttonClass, children }) => {
        const ownMarks = [...(marks.get(pick) ?? [])];
        const fullLabel = [name, ...ownMarks.map(mark => MARK_TEXTS[mark])].filter(Boolean).join(', ');
        return (
          <button
            key={pick}
            type="button"
            className={buttonClass}
            data-marks={ownMarks.join(' ') || undefined}
            aria-label={fullLabel}
            tabIndex={pick === tabStop ? 0 : -1}
            onClick={() => onPick(pick)}
            onFocus={event => {
              setFocusedPick(pick);
              if (event.currentTarget.matches(':focus-visible')) onPoint(pick);
            }}
            onBlur={() => onPoint(null)}
          >
            {children}
          </button>
        );
      })}
    </div>
  );
}
