import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { getMessageId, type ScrollKeeper } from '../scroll/keepScroll.ts';
import { type Gap, getRowsAround, withoutView } from './gap.ts';

/** Rows are removed when they are further than this below the view, in list heights. */
const FAR = 3;
/** Rows are restored when they are this close to the view, in list heights. */
const NEAR = 1.5;
/** This many of the newest messages always keep their rows, so that the list can follow them and announce new ones. */
const NEWEST = 150;

/** Rows that the user is busy with are kept, however far they scroll. */
const IN_USE = ':focus, [aria-expanded="true"], textarea';

/**
 * True if something is playing in this part of the page. Linked videos always count, because the page can't know
 * whether they are playing.
 */
export const isPlayingIn = (part: Element): boolean =>
  [...part.querySelectorAll('audio, video, iframe')].some(
    media => !(media instanceof HTMLMediaElement) || !media.paused,
  );

function isInUse(row: Element): boolean {
  const selection = getSelection();
  return (
    row.querySelector(IN_USE) !== null ||
    row.matches(':focus') ||
    isPlayingIn(row) ||
    (selection !== null && !selection.isCollapsed && selection.containsNode(row, true))
  );
}

/** Finds the rows far below the view that can be removed, and measures their height. */
function findFarBelow(list: HTMLElement, content: HTMLElement): Gap | null {
  const rows = [...content.querySelectorAll(':scope > [data-mid]')];
  const last = rows.length - NEWEST;
  const end = rows[last];
  if (!end) return null;
  const limit = list.getBoundingClientRect().top + (1 + FAR) * list.clientHeight;
  let from = last;
  while (from > 0) {
    const row = rows[from - 1];
    if (!row || row.getBoundingClientRect().top < limit || isInUse(row)) break;
    from -= 1;
  }
  const first = rows[from];
  if (!first || from === last) return null;
  const height = end.getBoundingClientRect().top - first.getBoundingClientRect().top;
  return { from: getMessageId(first), before: getMessageId(end), height };
}

type Parts = {
  readonly keeper: RefObject<ScrollKeeper | null>;
  readonly list: RefObject<HTMLElement | null>;
  readonly content: RefObject<HTMLElement | null>;
  readonly messages: readonly { readonly id: number }[];
};

/**
 * Removes the rows of messages far below while the user reads further up, so that each older page loads as fast as the
 * first one. Returns the gap, if there is one, and a placeholder for it.
 */
export function useFarBelow({ keeper, list, content, messages }: Parts) {
  const [lastGap, setGap] = useState<Gap | null>(null);
  const around = lastGap && getRowsAround(messages, lastGap);
  // If no messages are left above the gap, all rows are shown again.
  const gap = around && around.above > 0 ? lastGap : null;
  const place = useRef<HTMLDivElement>(null);

  const removeFarRows = useEffectEvent(() => {
    if (!list.current || !content.current) return;
    // Older messages have just pushed the rows down. Put them back before measuring.
    keeper.current?.restore();
    const far = findFarBelow(list.current, content.current);
    setGap(far && (!gap || far.from < gap.from) ? far : gap);
  });
  const oldest = messages[0]?.id;
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after older messages were added above
  useEffect(removeFarRows, [oldest]);

  const restoreRowsInView = useEffectEvent(() => {
    const view = list.current?.getBoundingClientRect();
    const hole = place.current?.getBoundingClientRect();
    if (!gap || !view || !hole) return;
    const margin = NEAR * view.height;
    const inView = { top: view.top - margin - hole.top, bottom: view.bottom + margin - hole.top };
    setGap(withoutView(messages, gap, inView));
  });
  useEffect(() => {
    if (!gap || !place.current) return;
    const observer = new IntersectionObserver(
      changes => {
        if (changes.some(({ isIntersecting }) => isIntersecting)) restoreRowsInView();
      },
      { root: list.current, rootMargin: `${100 * NEAR}% 0px` },
    );
    observer.observe(place.current);
    return () => observer.disconnect();
  }, [gap, list]);

  return {
    gap: gap && around && { ...around, height: gap.height, place },
    /** Restores all missing rows if this message is one of them. */
    restoreRows: (messageId: number) =>
      setGap(now => (now && messageId >= now.from && messageId < now.before ? null : now)),
  };
}
