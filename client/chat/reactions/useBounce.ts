import { useLayoutEffect, useRef } from 'react';
import type { Reaction } from '#contract/chat/messages.ts';

const BOUNCE = [{ scale: 0.6 }, { scale: 1.08, offset: 0.6 }, { scale: 1 }];
const TIMING = { duration: 300, easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)' };

/**
 * Makes a reaction bounce if it is added while the others are on screen. This also happens with reduced motion, because it
 * responds to someone's action. Returns the ref for the element around the reactions.
 */
export function useBounce(reactions: readonly Reaction[]) {
  const list = useRef<HTMLDivElement>(null);
  const last = useRef(reactions);
  useLayoutEffect(() => {
    const shownEmoji = new Set(last.current.map(({ emoji }) => emoji));
    last.current = reactions;
    if (reactions.every(({ emoji }) => shownEmoji.has(emoji))) return;
    const buttons = list.current?.querySelectorAll('.react');
    for (const [index, { emoji }] of reactions.entries()) {
      if (!shownEmoji.has(emoji)) buttons?.[index]?.animate(BOUNCE, TIMING);
    }
  }, [reactions]);
  return list;
}
