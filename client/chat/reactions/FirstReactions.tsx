import { type ReactNode, useState } from 'react';
import type { Reaction } from '#contract/chat/messages.ts';
import { moveFocusToMessage } from '../message/moveFocusToMessage.ts';

/** Maximum number of reactions shown at first. */
const MAX_SHOWN = 20;

type FirstReactionsProps = {
  readonly reactions: readonly Reaction[];
  children(reaction: Reaction): ReactNode;
};

/** Shows the first reactions, and the others after a press. A single person can add a thousand. */
export function FirstReactions({ reactions, children }: FirstReactionsProps) {
  const [showsAll, setShowsAll] = useState(false);
  const shown = showsAll ? reactions : reactions.slice(0, MAX_SHOWN);
  const others = reactions.length - shown.length;
  return (
    <>
      {shown.map(children)}
      {others > 0 && (
        <button
          type="button"
          className="react"
          onClick={({ currentTarget }) => {
            moveFocusToMessage(currentTarget);
            setShowsAll(true);
          }}
        >
          +{others} more
        </button>
      )}
    </>
  );
}
