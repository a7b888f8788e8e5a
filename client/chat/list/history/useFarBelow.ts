import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { ScrollKeeper } from '../scroll/keepScroll.ts';
import { idOf } from '../scroll/listRows.ts';
import { type Gap, rowsAround, withoutView } from './gap.ts';

/** In heights of the list: what lies further below the view has no rows … */
const FAR = 3;
/** … and gets them back when it is as near as this. */
const NEAR = 1.5;
/** The newest messages always have rows, so that the list can follow them and tell of new ones. */
const NEWEST = 150;

/** What somebody is busy with stays, however far one scrolls meanwhile. */
const IN_USE = ':focus, [aria-expanded="true"], textarea';

/** Whether something plays there. Of a linked video that has been started nobody can tell. */
export const playsIn = (part: Element): boolean =>
  [...part.querySelectorAll('audio, video, iframe')].some(
    media => !(media instanceof HTMLMediaElement) || !media.paused,
  );

function isInUse(row: Element): boolean {
  const selection = getSelection();
  return (
    row.querySelector(IN_USE) !== null ||
    row.matches(':focus') ||
    playsIn(row) ||
    (selection !== null && !selection.isCollapsed && selection.containsNode(row, true))
  );
}

/** The messages far below the one that is read, which have no rows and keep their height. */
function farBelow(list: HTMLElement, content: HTMLElement): Gap | null {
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
  return { from: idOf(first), before: idOf(end), height };
}

type Parts = {
  readonly keeper: RefObject<ScrollKeeper | null>;
  readonly list: RefObject<HTMLElement | null>;
  readonly content: RefObject<HTMLElement | null>;
  readonly messages: readonly { readonly id: number }[];
};

/**
 * While one reads above, messages far below have no rows: however far one goes back, the next page costs the same. Gives
 * where they are missing, if anywhere, and what goes into their place.
 */
export function useFarBelow({ keeper, list, content, messages }: Parts) {
  const [left, setGap] = useState<Gap | null>(null);
  const around = left && rowsAround(messages, left);
  // Once the rows above it have gone, nothing is missing in between.
  const gap = around && around.above > 0 ? left : null;
  const place = useRef<HTMLDivElement>(null);

  const cut = useEffectEvent(() => {
    if (!list.current || !content.current) return;
    // What is read has been pushed down until then.
    keeper.current?.restore();
    const far = farBelow(list.current, content.current);
    setGap(far && (!gap || far.from < gap.from) ? far : gap);
  });
  const oldest = messages[0]?.id;
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever older ones have come in above
  useEffect(cut, [oldest]);

  const drawSome = useEffectEvent(() => {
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
        if (changes.some(({ isIntersecting }) => isIntersecting)) drawSome();
      },
      { root: list.current, rootMargin: `${100 * NEAR}% 0px` },
    );
    observer.observe(place.current);
    return () => observer.disconnect();
  }, [gap, list]);

  return {
    gap: gap && around && { ...around, height: gap.height, place },
    /** Has the message's row drawn, with all others that were missing. */
    draw: (messageId: number) =>
      setGap(now => (now && messageId >= now.from && messageId < now.before ? null : now)),
  };
}
