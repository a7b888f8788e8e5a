import { type ComponentProps, useRef } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { Overlay } from './Overlay.tsx';
import type { Placement } from './placement.ts';
import { type Anchor, usePlacement } from './usePlacement.ts';

type AnchoredProps = Omit<ComponentProps<'div'>, 'ref'> & {
  at: Anchor;
  placement: Placement;
};

/** A layer beside its anchor, such as a tooltip or a hover card. Never gets the focus or keyboard input. */
export function Anchored({ at, placement, className, ...rest }: AnchoredProps) {
  const panel = useRef<HTMLDivElement>(null);
  usePlacement(panel, at, placement);
  return (
    <Overlay>
      <div {...rest} ref={panel} className={joinClasses('placed', className)} />
    </Overlay>
  );
}
