import { type ComponentProps, useRef } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { Overlay } from './Overlay.tsx';
import type { Placement } from './placement.ts';
import { type Anchor, usePlacement } from './usePlacement.ts';

type AnchoredProps = Omit<ComponentProps<'div'>, 'ref'> & {
  at: Anchor;
  placement: Placement;
};

/** Something shown beside its anchor, such as a tooltip or a hover card. Takes neither focus nor keys. */
export function Anchored({ at, placement, className, ...rest }: AnchoredProps) {
  const panel = useRef<HTMLDivElement>(null);
  usePlacement(panel, at, placement);
  return (
    <Overlay>
      <div {...rest} ref={panel} className={joinClasses('placed', className)} />
    </Overlay>
  );
}
