import type { ComponentProps, MouseEvent } from 'react';
import { joinClasses } from '../joinClasses.ts';

type ButtonProps = ComponentProps<'button'> & {
  /**
   * `primary` is the main action, at most one per view. `warm` is a friendly alternative, `quiet` an
   * unobtrusive one, such as Cancel.
   */
  kind?: 'primary' | 'warm' | 'quiet' | 'danger';
  size?: 'small' | 'large';
  /** Fills the available width. */
  block?: boolean;
  /** Text while the action is running. The button keeps its position, width and focus, but can't be pressed. */
  busy?: string | false;
};

export function Button({ kind, size, block, busy, className, children, onClick, ...rest }: ButtonProps) {
  const names = joinClasses('button', kind, size, block && 'block', busy && 'busy', className);
  if (!busy) {
    return (
      <button type="button" {...rest} className={names} onClick={onClick}>
        {children}
      </button>
    );
  }
  // Not `disabled`: the button would lose focus, and keyboard users their position in a dialog.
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

// Preventing the click also stops the Enter key from submitting the form.
const ignorePress = (event: MouseEvent) => event.preventDefault();
