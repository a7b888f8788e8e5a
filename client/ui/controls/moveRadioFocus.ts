import type { KeyboardEvent } from 'react';

const STEPS: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

/** Moves the focus through a group of radio buttons with the arrow keys. Returns the index of the focused button. */
export function moveRadioFocus(event: KeyboardEvent<HTMLElement>): number | undefined {
  const step = STEPS[event.key];
  if (!step) return undefined;
  event.preventDefault();
  const radios = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="radio"]')];
  const from = radios.findIndex(radio => radio.matches(':focus'));
  const next = (from + step + radios.length) % radios.length;
  radios[next]?.focus();
  return next;
}
