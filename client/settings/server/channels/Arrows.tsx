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
 * Buttons that move an item up or down by one. At the end of the list, the pressed button keeps the focus, so that keyboard
 * users can continue with the other arrow.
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
