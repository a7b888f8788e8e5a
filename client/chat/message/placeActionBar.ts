import type { Box } from '#ui/layers/placement.ts';

/** Distance to the edges of the list. */
const EDGE = 4;

const CONTROLS = ':is(a, button, input, video, iframe):not(.action-bar *)';

type Surroundings = {
  /** The bar in its usual place, over the upper edge of its message. */
  readonly bar: Box;
  readonly row: Box;
  /** The visible part of the list. */
  readonly view: Box;
  /** The lines of the message's text. */
  readonly text: readonly Box[];
  /** Links, buttons and players of all messages. */
  readonly controls: readonly Box[];
  /** Those of the message itself. */
  readonly ownControls: readonly Box[];
};

/**
 * Returns the top of a message's action bar. The bar always touches its message, so that the mouse can reach it. There, it
 * covers as little as possible: if necessary, text rather than links, and other messages' links rather than its own.
 */
export function getBarTop({ bar, row, view, text, controls, ownControls }: Surroundings): number {
  const height = bar.bottom - bar.top;
  const highest = Math.max(view.top + EDGE, row.top - height);
  const lowest = Math.min(view.bottom - EDGE - height, row.bottom);
  const getCovered = (top: number, boxes: readonly Box[]) =>
    boxes
      .filter(({ right }) => right > bar.left)
      .map(box => Math.max(0, Math.min(box.bottom, top + height) - Math.max(box.top, top)))
      .reduce((sum, covered) => sum + covered, 0);
  const getCost = (top: number) =>
    Math.abs(top - bar.top) / 100 +
    getCovered(top, text) +
    10 * getCovered(top, controls) +
    100 * getCovered(top, ownControls);
  return [...text, ...controls]
    .flatMap(box => [box.top - height, box.bottom])
    .filter(top => top > highest && top < lowest)
    .concat(highest, lowest)
    .reduce(
      (best, top) => (getCost(top) < getCost(best) ? top : best),
      Math.max(highest, Math.min(bar.top, lowest)),
    );
}

/** Moves a bar that has just appeared away from what people want to read or press. */
export function placeActionBar(bar: HTMLElement | null): void {
  const row = bar?.closest('article');
  const list = bar?.closest('[role="log"]');
  if (!bar || !row || !list) return;
  const text = row.querySelector('.text');
  const lines = document.createRange();
  if (text) lines.selectNodeContents(text);
  const getControls = (place: Element) =>
    [...place.querySelectorAll(CONTROLS)].flatMap(control => [...control.getClientRects()]);
  const [usual, rowBox] = [bar.getBoundingClientRect(), row.getBoundingClientRect()];
  const top = getBarTop({
    bar: usual,
    row: rowBox,
    view: list.getBoundingClientRect(),
    text: [...lines.getClientRects()],
    controls: getControls(list),
    ownControls: getControls(row),
  });
  if (top !== usual.top) bar.style.setProperty('--top', `${top - rowBox.top}px`);
}
