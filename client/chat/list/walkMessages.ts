import type { KeyboardEvent } from 'react';
import { getTabStops } from '#ui/layers/focus/keepTabInside.ts';

export const ROW = 'article[data-mid]';

export const findRow = (target: EventTarget) =>
  target instanceof Element ? target.closest<HTMLElement>(ROW) : null;

/**
 * Returns the last message that starts above `edge`, the bottom of the list. It gets the focus when the user enters the
 * list from below, so that someone reading far up doesn't lose their place.
 */
const findLastAbove = (edge: number, rows: readonly HTMLElement[]) =>
  rows.findLast(row => row.getBoundingClientRect().top <= edge);

/**
 * Moves the focus with the keyboard. Arrow keys go from message to message. Tab goes through the controls of the current
 * message and then leaves the list; otherwise the user would have to pass every button of every message to reach the text
 * field. `end` is an element after the last message.
 */
export function walkMessages(event: KeyboardEvent<HTMLElement>, end: HTMLElement | null): void {
  const { key, target, currentTarget: list } = event;
  const row = findRow(target);
  if (!row && target !== list) return;
  if (key === 'Tab') leaveMessages(event, row, end);
  if ((key !== 'ArrowUp' && key !== 'ArrowDown') || (row && target !== row)) return;

  event.preventDefault();
  const rows = [...list.querySelectorAll<HTMLElement>(ROW)];
  const step = key === 'ArrowUp' ? -1 : 1;
  const { top, bottom } = list.getBoundingClientRect();
  const place = row?.getBoundingClientRect();
  const isInView = place && place.bottom > top && place.top < bottom;
  const next = row && isInView ? rows[rows.indexOf(row) + step] : findLastAbove(bottom - 1, rows);
  next?.focus();
}

/** Moves the focus to the edge of the list. From there, the browser itself moves it to the next control. */
function leaveMessages(
  { shiftKey, target, currentTarget: list }: KeyboardEvent<HTMLElement>,
  row: Element | null,
  end: HTMLElement | null,
): void {
  const stops = row ? getTabStops(row) : [];
  if (!shiftKey) {
    if (stops.length === 0 || target === stops.at(-1)) end?.focus({ preventScroll: true });
    return;
  }
  // From the first message, Shift+Tab may go to a button above it.
  const isFirst = row === list.querySelector(ROW);
  if (row && !isFirst && (target === row || target === stops[0])) list.focus({ preventScroll: true });
}

/** Shift+Tab from below the list focuses the last message in view, not the last button in the list. */
export function enterMessages(event: KeyboardEvent<HTMLElement>): void {
  const { key, shiftKey, target, currentTarget: foot } = event;
  if (key !== 'Tab' || !shiftKey || event.defaultPrevented || target !== getTabStops(foot)[0]) return;
  const rows = [...(foot.parentElement?.querySelectorAll<HTMLElement>(ROW) ?? [])];
  // The list isn't next to the foot: the line that shows who is typing is in between.
  const list = rows[0]?.closest('[role=log]');
  const last = list && findLastAbove(list.getBoundingClientRect().bottom - 1, rows);
  if (!last) return;
  event.preventDefault();
  last.focus();
}
