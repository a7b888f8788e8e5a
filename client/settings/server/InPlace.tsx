import { Fragment, type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from 'react';

type InPlaceProps = {
  isAsking: boolean;
  /** Called on Escape while the question is shown. The question's own cancel button should do the same. */
  onCancel(): void;
  /**
   * The question's cancel button needs the attribute `data-cancel`. It gets the focus, so that a key
   * held too long can't confirm.
   */
  question: ReactNode;
  /** The button that opens the question, after any other controls. */
  children: ReactNode;
  className?: string;
};

/**
 * Replaces a control with a question before its action is done. The focus moves to the question and back, so that keyboard
 * users don't lose their position.
 */
export function InPlace({ isAsking, onCancel, question, children, className }: InPlaceProps) {
  const box = useRef<HTMLDivElement>(null);
  const wasAsking = useRef(isAsking);
  useLayoutEffect(() => {
    if (wasAsking.current === isAsking) return;
    wasAsking.current = isAsking;
    // If the question closed because another one opened, the new question keeps the focus.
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
      {/* Different React keys create new elements. If the first button's element were reused, a double click on it would also press the question's button in the same position. */}
      <Fragment key={isAsking ? 'question' : 'control'}>{isAsking ? question : children}</Fragment>
    </div>
  );
}
