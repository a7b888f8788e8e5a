import { type FormEvent, type ReactNode, useId, useRef } from 'react';
import { joinClasses } from '../joinClasses.ts';
import { Overlay } from './Overlay.tsx';
import { SheetGrip } from './SheetGrip.tsx';
import { useLayer } from './useLayer.ts';

type DialogProps = {
  title: ReactNode;
  /** Accessible name, if the title isn't clear on its own. */
  label?: string;
  /** For dialogs that interrupt the user, such as to confirm an action. */
  isAlert?: boolean;
  /** Id of the main text, which screen readers read out together with the name. */
  describedBy?: string;
  /** Called on Escape, on a press outside the dialog and, on phones, on a swipe down. */
  onClose(): void;
  /** Focuses the dialog itself instead of its first field. For dialogs whose main purpose isn't that field. */
  startsAtTop?: boolean;
  /** See `useLayer`. */
  leavesFocus?(): boolean;
  /** Keeps the dialog open while an action is running. */
  busy?: boolean;
  wide?: boolean;
  /** Shown above the title at full width, such as a picture. Doesn't scroll. */
  above?: ReactNode;
  /** A control beside the title, such as a close button. */
  end?: ReactNode;
  /** Buttons at the bottom, the main button last. They stay visible while the content scrolls. */
  actions?: ReactNode;
  /** Turns the dialog into a form. Called by the Enter key and by a `submit` button among the actions. */
  onSubmit?(): void;
  className?: string;
  children?: ReactNode;
};

/** A dialog that is open while it is rendered. */
export function Dialog(props: DialogProps) {
  const {
    title,
    label,
    isAlert,
    describedBy,
    onClose,
    startsAtTop,
    leavesFocus,
    busy,
    wide,
    above,
    end,
    actions,
    onSubmit,
    className,
    children,
  } = props;
  const titleId = useId();
  const panel = useRef<HTMLElement>(null);
  const close = () => {
    if (!busy) onClose();
  };
  const isNewest = useLayer(panel, { onClose: close, leavesFocus, ...(startsAtTop && { focusFirst: null }) });
  // If a press outside closes a menu of the dialog, the same press doesn't also close the dialog.
  const pressedAsNewest = useRef(false);
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!busy) onSubmit?.();
  };
  const parts = (
    <>
      {above && <div className="above">{above}</div>}
      <header>
        <h2 className="heading grow" id={titleId}>
          {title}
        </h2>
        {end}
      </header>
      <div className="in scroll">{children}</div>
      {actions && <footer className="actions">{actions}</footer>}
    </>
  );
  return (
    <Overlay>
      <div className="modal">
        <div
          className="scrim"
          onPointerDown={() => {
            pressedAsNewest.current = isNewest();
          }}
          onClick={() => pressedAsNewest.current && close()}
          aria-hidden="true"
        />
        {/* Not a `<div>`, whose header would count as the page's header. */}
        {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: both roles support it */}
        <section
          ref={panel}
          className={joinClasses('float dialog', wide && 'wide', className)}
          role={isAlert ? 'alertdialog' : 'dialog'}
          aria-describedby={describedBy}
          aria-modal="true"
          aria-label={label}
          aria-labelledby={label ? undefined : titleId}
          tabIndex={-1}
        >
          <SheetGrip sheet={panel} onClose={close} />
          {onSubmit ? <form onSubmit={submit}>{parts}</form> : parts}
        </section>
      </div>
    </Overlay>
  );
}
