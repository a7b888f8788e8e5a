import type { ComponentProps, MouseEvent } from 'react';
import { classes } from '../classes.ts';

type ButtonProps = ComponentProps<'button'> & {
  /** One `primary` a view; `warm` is a friendly second step, `quiet` a way out. */
  kind?: 'primary' | 'warm' | 'quiet' | 'danger';
  size?: 'small' | 'large';
  /** As wide as its column. */
  block?: boolean;
  /** What the button says while its work is under way. It keeps its place, width and focus, and cannot be pressed. */
  busy?: string | false;
};

export function Button({ kind, size, block, busy, className, children, onClick, ...rest }: ButtonProps) {
  const names = classes('button', kind, size, block && 'block', busy && 'busy', className);
  if (!busy) {
    return (
      <button type="button" {...rest} className={names} onClick={onClick}>
        {children}
      </button>
    );
  }
  // Not `disabled`: that would drop the focus to the page, and with it the keyboard's place in a dialog.
  return (
    <button
      type="button"
      {...rest}
      className={names}
      onClick={ignorePress}
      aria-disabled="true"
      aria-busy="true"
    >
      <span className="now">{busy}</span>
      <span className="was" aria-hidden="true">
        {children}
      </span>
    </button>
  );
}

// A refused click also stops the form from being sent by the Enter key.
const ignorePress = (event: MouseEvent) => event.preventDefault();
