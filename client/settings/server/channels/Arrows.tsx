import { ArrowDown, ArrowUp } from 'lucide-react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import type { Step } from './channelOrder.ts';

type ArrowsProps = {
  up: string;
  down: string;
  isFirst: boolean;
  isLast: boolean;
  isBusy: boolean;
  onMove(step: Step): void;
};

/**
 * Moves an item up or down by one. At either end, the arrow keeps the focus, so that keyboard users can change direction.
 */
export const Arrows = ({ up, down, isFirst, isLast, isBusy, onMove }: ArrowsProps) => (
  <>
    <IconButton label={up} aria-disabled={isFirst || isBusy} onClick={() => onMove(-1)}>
      <ArrowUp />
    </IconButton>
    <IconButton label={down} aria-disabled={isLast || isBusy} onClick={() => onMove(1)}>
      <ArrowDown />
    </IconButton>
  </>
);
