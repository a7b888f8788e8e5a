import type { KeyboardEvent, PointerEvent } from 'react';
import type { Selection } from '../editing/edit.ts';

export type OnHold = (what: Selection, event: PointerEvent) => void;

type Takeable = {
  readonly what: Selection;
  readonly label: string;
  readonly isSelected: boolean;
  onHold: OnHold;
  onSelect(what: Selection): void;
};

/** Props for something on the plan that can be dragged with a pointer and selected by keyboard. */
export const getDragProps = ({ what, label, isSelected, onHold, onSelect }: Takeable) => ({
  role: 'button',
  tabIndex: 0,
  'aria-label': label,
  'aria-pressed': isSelected,
  onPointerDown: (event: PointerEvent) => onHold(what, event),
  onKeyDown: (event: KeyboardEvent) => {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    onSelect(what);
  },
});
