import { useEffect, useState } from 'react';
import { Anchored } from './Anchored.tsx';
import type { Placement } from './placement.ts';

type Tip = {
  owner: Element;
  text: string;
};

const DELAY_MS = 400;
const ABOVE: Placement = { gap: 8, align: 'center', side: 'above' };

/**
 * Shows the `data-tip` text of the element under the mouse or with keyboard focus. Rendered once for the
 * whole page, so that small buttons need no state of their own. A tooltip is never the only label: each
 * element also has an accessible name.
 */
export function Tooltips() {
  const [tip, setTip] = useState<Tip>();

  useEffect(() => {
    let owner: Element | null = null;
    let timer: ReturnType<typeof setTimeout> | undefined;

    const hide = () => {
      clearTimeout(timer);
      setTip(undefined);
    };
    const handleTarget = (target: EventTarget | null, hasMoved = true) => {
      const next = target instanceof Element ? target.closest('[data-tip]') : null;
      // After a press, the tooltip stays hidden until the pointer has left the element.
      if (next === owner) return;
      hide();
      owner = next;
      const text = next?.getAttribute('data-tip');
      // A button whose menu is open gets no tooltip, because it would cover the menu.
      const isOpen = next?.matches('[aria-haspopup][aria-expanded="true"]');
      if (next && text && !isOpen && hasMoved)
        timer = setTimeout(() => setTip({ owner: next, text }), DELAY_MS);
    };

    const unmount = new AbortController();
    const options = { signal: unmount.signal, passive: true };
    const listen = document.addEventListener.bind(document);
    // Phones get no tooltips: they send mouse events to whatever appears at the last touch, and closing a dialog returns
    // the focus to a button. The tooltip would then stay forever.
    const canHover = () => !window.matchMedia('(any-hover: none)').matches;
    // Position of the last press. Something may have appeared there under the resting mouse.
    let pressed = '';
    const getPosition = ({ clientX, clientY }: PointerEvent) => `${clientX} ${clientY}`;
    listen(
      'pointerover',
      event =>
        event.pointerType === 'mouse' &&
        canHover() &&
        handleTarget(event.target, getPosition(event) !== pressed),
      options,
    );
    listen(
      'pointerdown',
      event => {
        pressed = getPosition(event);
      },
      options,
    );
    listen(
      'focusin',
      ({ target }) =>
        canHover() &&
        target instanceof Element &&
        target.matches('[data-tip]:focus-visible') &&
        handleTarget(target),
      options,
    );
    // A press that opens something moves the focus into it. If the mouse is still over the pressed button, the button's
    // tooltip must not open again.
    listen('focusout', () => (owner?.matches(':hover') ? hide() : handleTarget(null)), options);
    document.documentElement.addEventListener('pointerleave', () => handleTarget(null), options);
    for (const eventName of ['pointerdown', 'keydown', 'wheel']) listen(eventName, hide, options);
    return () => {
      unmount.abort();
      clearTimeout(timer);
    };
  }, []);

  return tip && <TipBubble key={tip.text} {...tip} />;
}

const TipBubble = ({ owner, text }: Tip) => (
  <Anchored at={owner} placement={ABOVE} className="tip" aria-hidden="true">
    {text}
  </Anchored>
);
