import type { KeyboardEvent } from 'react';
import { tabStopsIn } from '#ui/layers/focus/keepTabInside.ts';

export const ROW = 'article[data-mid]';

export const rowAround = (target: EventTarget) =>
  target instanceof Element ? target.closest<HTMLElement>(ROW) : null;

/**
 * Where the keys come to the messages from below `edge`: the last one in view, or who reads far above would lose the place.
 */
const lastAbove = (edge: number, rows: readonly HTMLElement[]) =>
  rows.findLast(row => row.getBoundingClientRect().top <= edge);

/**
 * The arrow keys go from message to message. The Tab key then leads through what the message offers and out of the list:
 * otherwise one would have to pass every button of every message to get to the text field. `end` stands behind the last
 * message.
 */
export function walkMessages(event: KeyboardEvent<HTMLElement>, end: HTMLElement | null): void {
  const { key, target, currentTarget: list } = event;
  const row = rowAround(target);
  if (!row && target !== list) return;
  if (key === 'Tab') leaveMessages(event, row, end);
  if ((key !== 'ArrowUp' && key !== 'ArrowDown') || (row && target !== row)) return;

  event.preventDefault();
  const rows = [...list.querySelectorAll<HTMLElement>(ROW)];
  const step = key === 'ArrowUp' ? -1 : 1;
  const next = row ? rows[rows.indexOf(row) + step] : lastAbove(list.getBoundingClientRect().bottom, rows);
  next?.focus();
}

/** Only takes the focus to the list's edge, from where the browser goes on by itself. */
function leaveMessages(
  { shiftKey, target, currentTarget: list }: KeyboardEvent<HTMLElement>,
  row: Element | null,
  end: HTMLElement | null,
): void {
  const stops = row ? tabStopsIn(row) : [];
  if (!shiftKey) {
    if (stops.length === 0 || target === stops.at(-1)) end?.focus({ preventScroll: true });
    return;
  }
  // Above the first message there may be a button.
  const isFirst = row === list.querySelector(ROW);
  if (row && !isFirst && (target === row || target === stops[0])) list.focus({ preventScroll: true });
}

/** From what stands below the messages, the Tab key goes back to the last one in view, not to the last button in any of them. */
export function enterMessages(event: KeyboardEvent<HTMLElement>): void {
  const { key, shiftKey, target, currentTarget: foot } = event;
  if (key !== 'Tab' || !shiftKey || event.defaultPrevented || target !== tabStopsIn(foot)[0]) return;
  const rows = [...(foot.parentElement?.querySelectorAll<HTMLElement>(ROW) ?? [])];
  const last = lastAbove(foot.getBoundingClientRect().top, rows);
  if (!last) return;
  event.preventDefault();
  last.focus();
}
