import { type FormEvent, type ReactNode, useId, useRef } from 'react';
import { classes } from '../classes.ts';
import { Overlay } from './Overlay.tsx';
import { SheetGrip } from './SheetGrip.tsx';
import { useLayer } from './useLayer.ts';

type DialogProps = {
  title: ReactNode;
  /** A few words over the title: where one is, or what this belongs to. */
  over?: ReactNode;
  /** Its name for assistive technology, where the title alone says too little. */
  label?: string;
  /** It interrupts: something is asked before it is done. */
  isAlert?: boolean;
  /** The id of what it says, for assistive technology to read with its name. */
  describedBy?: string;
  /** Called by the Escape key, by a press beside the dialog, and by a flick on phones. */
  onClose(): void;
  /** What one came for is not its first field: the dialog itself has the focus at first. */
  startsAtTop?: boolean;
  /** See `useLayer`. */
  leavesFocus?(): boolean;
  /** While its work is under way, a dialog stays. */
  busy?: boolean;
  wide?: boolean;
  /** Stands over the title, from edge to edge, such as a picture. It does not scroll. */
  above?: ReactNode;
  /** A control beside the title, such as a cross. */
  end?: ReactNode;
  /** The buttons at its end, the main one last. They stay in view while what stands above them scrolls. */
  actions?: ReactNode;
  /** Makes the dialog a form: the Enter key and a `submit` button among the actions call this. */
  onSubmit?(): void;
  className?: string;
  children?: ReactNode;
};

/** Mounted means open. */
export function Dialog(props: DialogProps) {
  const {
    title,
    over,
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
  // A press beside the dialog that closes a menu in it does not close the dialog as well.
  const pressedAsNewest = useRef(false);
  const submit = (event: FormEvent) => {
    event.preventDefault();
    if (!busy) onSubmit?.();
  };
  const heading = (
    <h2 className="heading grow" id={titleId}>
      {title}
    </h2>
  );
  const parts = (
    <>
      {above && <div className="above">{above}</div>}
      <header>
        {over ? (
          <div className="grow">
            <span className="over">{over}</span>
            {heading}
          </div>
        ) : (
          heading
        )}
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
        {/* A section, or its header would count as the page's. */}
        {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: both roles support it */}
        <section
          ref={panel}
          className={classes('float dialog', wide && 'wide', className)}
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
