import { type ReactNode, useState } from 'react';
import type { Reaction } from '#contract/chat/messages.ts';
import { leaveButton } from '../message/leaveButton.ts';

/** Maximum number shown at first. */
const MOST = 20;

type FirstReactionsProps = {
  readonly reactions: readonly Reaction[];
  children(reaction: Reaction): ReactNode;
};

/** Shows the first reactions, and the others after a press. A single person can add a thousand. */
export function FirstReactions({ reactions, children }: FirstReactionsProps) {
  const [showsAll, setShowsAll] = useState(false);
  const shown = showsAll ? reactions : reactions.slice(0, MOST);
  const others = reactions.length - shown.length;
  return (
    <>
      {shown.map(children)}
      {others > 0 && (
        <button
          type="button"
          className="react"
          onClick={({ currentTarget }) => {
            leaveButton(currentTarget);
            setShowsAll(true);
          }}
        >
          +{others} more
        </button>
      )}
    </>
  );
}
