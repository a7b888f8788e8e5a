import { type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';

const StreamPreview = lazyComponent(() => import('#voice/channel/StreamPreview.tsx'));

const OPENS_AFTER_MS = 220;
/** Long enough to move the mouse across the gap to the preview. */
const CLOSES_AFTER_MS = 180;

type StreamHoverProps = {
  channelId: string;
  userId: string;
  name: string;
  children: ReactNode;
};

/** Shows someone's shared screen while the mouse rests on their row or on the preview. */
export function StreamHover({ children, ...stream }: StreamHoverProps) {
  const [at, setAt] = useState<Element | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const change = (next: Element | null) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(setAt, next ? OPENS_AFTER_MS : CLOSES_AFTER_MS, next);
  };
  const close = () => {
    clearTimeout(timer.current);
    setAt(null);
  };
  useEffect(() => () => clearTimeout(timer.current), []);
  return (
    <div
      onPointerEnter={({ pointerType, currentTarget }: PointerEvent) => {
        if (pointerType === 'mouse') change(currentTarget);
      }}
      onPointerLeave={() => change(null)}
      // Close the preview, because it would cover the menu that a press opens.
      onPointerDown={close}
    >
      {children}
      {at && <StreamPreview at={at} {...stream} onClose={close} />}
    </div>
  );
}
