import { Fragment, type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from 'react';

type InPlaceProps = {
  /** Whether the question stands there now. */
  isAsking: boolean;
  /** Takes the question back. The Escape key does so, too. */
  onCancel(): void;
  /** Its way out has the attribute `data-cancel`, and gets the focus: a key held too long must not answer. */
  question: ReactNode;
  /** The button that leads to the question, after other controls if there are any. */
  children: ReactNode;
  className?: string;
};

/** Asks in a control's own place before something is done. The focus moves along, so that the keyboard never loses its place. */
export function InPlace({ isAsking, onCancel, question, children, className }: InPlaceProps) {
  const box = useRef<HTMLDivElement>(null);
  const wasAsking = useRef(isAsking);
  useLayoutEffect(() => {
    if (wasAsking.current === isAsking) return;
    wasAsking.current = isAsking;
    // A question that closed because another one opened leaves the focus to that.
    if (!isAsking && document.activeElement !== document.body) return;
    const control = box.current?.querySelector(isAsking ? '[data-cancel]' : ':scope > button');
    if (control instanceof HTMLElement) control.focus();
  }, [isAsking]);

  const cancelByKey = (event: KeyboardEvent) => {
    if (!isAsking || event.key !== 'Escape') return;
    event.preventDefault();
    onCancel();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the key belongs to the buttons inside
    <div ref={box} className={className} onKeyDown={cancelByKey}>
      {/* Without the key, the button that asks would turn into the one that answers, under the same double click. */}
      <Fragment key={isAsking ? 'question' : 'control'}>{isAsking ? question : children}</Fragment>
    </div>
  );
}
