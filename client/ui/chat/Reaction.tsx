/*
 * Shows an emoji with its count as a toggle button, whose class and pressed state override passed
 * attributes.
 */
import type { ComponentProps } from 'react';

type ReactionProps = ComponentProps<'button'> & {
  emoji: string;
  count: number;
  mine: boolean;
};

export function Reaction({ emoji, count, mine, ...rest }: ReactionProps) {
  return (
    <button type="button" {...rest} className="react" aria-pressed={mine}>
      <span>{emoji}</span>
      {count}
    </button>
  );
}
