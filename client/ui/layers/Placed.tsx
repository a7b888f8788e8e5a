import { type ComponentProps, useRef } from 'react';
import { classes } from '../classes.ts';
import { Overlay } from './Overlay.tsx';
import type { Placement } from './placement.ts';
import { type Anchor, usePlacement } from './usePlacement.ts';

type PlacedProps = Omit<ComponentProps<'div'>, 'ref'> & {
  at: Anchor;
  placement: Placement;
};

/** Something to look at beside its anchor, such as a tip or a card shown on hover. It takes neither focus nor keys. */
export function Placed({ at, placement, className, ...rest }: PlacedProps) {
  const panel = useRef<HTMLDivElement>(null);
  usePlacement(panel, at, placement);
  return (
    <Overlay>
      <div {...rest} ref={panel} className={classes('placed', className)} />
    </Overlay>
  );
}
