import type { ComponentProps, ReactNode } from 'react';
import { classes } from '../classes.ts';

type RowItemProps = ComponentProps<'button'> & {
  icon?: ReactNode;
  /** What stands at the end: a count, a bell. */
  end?: ReactNode;
  unread?: boolean;
  muted?: boolean;
  danger?: boolean;
};

/** One line of a list, such as a channel or a settings page. Mark where the person is with `aria-current`. */
export function RowItem({ icon, end, unread, muted, danger, className, children, ...rest }: RowItemProps) {
  const state = classes(unread && 'unread', muted && 'muted-row', danger && 'danger');
  return (
    <button type="button" {...rest} className={classes('row-item', state, className)}>
      {icon}
      <span className="grow truncate">{children}</span>
      {end}
    </button>
  );
}
