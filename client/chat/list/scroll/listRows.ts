import type { HeldRow } from './scrollState.ts';

export const getMessageId = (row: Element | null | undefined) => Number(row?.getAttribute('data-mid') ?? 0);

/** Finds the first child that passes the test, by binary search. All children after it must pass, too. */
function firstChild(parent: Element, test: (child: Element) => boolean): Element | null {
  const { children } = parent;
  let from = 0;
  let to = children.length;
  while (from < to) {
    const middle = (from + to) >> 1;
    const child = children[middle];
    if (child && test(child)) to = middle;
    else from = middle + 1;
  }
  return children[from] ?? null;
}

/**
 * The child itself if it is a row, or the next row after it. The other children are dates, the list's head, and the gap
 * for messages without rows.
 */
function findNextRow(child: Element | null): Element | null {
  let row = child;
  while (row && !getMessageId(row)) row = row.nextElementSibling;
  return row;
}

/**
 * Finds the rows of a conversation and measures their position. Each has its message's id in `data-mid`,
 * and they are sorted by it.
 */
export function createRowFinder(list: Element, content: Element) {
  const getTop = (row: Element) => row.getBoundingClientRect().top - list.getBoundingClientRect().top;
  const held = (row: Element | null): HeldRow | null => row && { id: getMessageId(row), top: getTop(row) };
  /** The row of a message. If the message was deleted, the next row. */
  const findFrom = (messageId: number) =>
    findNextRow(firstChild(content, child => getMessageId(findNextRow(child)) >= messageId));

  return {
    getTop,
    findFrom,
    find: (messageId: number) => content.querySelector(`:scope > [data-mid="${messageId}"]`),
    newestId: () => getMessageId(content.lastElementChild),

    /** The current position of a message's row. */
    at: (messageId: number) => held(findFrom(messageId)),

    /** The current position of the row around an element. A message with the NEW line above it is inside a larger row. */
    around(part: Element | null): HeldRow | null {
      const message = part?.closest('[data-mid]');
      return message ? held(findFrom(getMessageId(message))) : null;
    },

    firstInView(): HeldRow | null {
      const top = list.getBoundingClientRect().top;
      const first = firstChild(content, child => child.getBoundingClientRect().bottom > top);
      return held(findNextRow(first ?? content.lastElementChild));
    },
  };
}
