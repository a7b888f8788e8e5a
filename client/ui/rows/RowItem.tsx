import type { ComponentProps, ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';

type RowItemProps = ComponentProps<'button'> & {
  icon?: ReactNode;
  /** Shown at the end, such as a count or a bell. */
  end?: ReactNode;
  unread?: boolean;
  muted?: boolean;
  danger?: boolean;
};

/** A row in a list, such as a channel or a settings page. Set `aria-current` on the one that is open. */
export function RowItem({ icon, end, unread, muted, danger, className, children, ...rest }: RowItemProps) {
  const state = joinClasses(unread && 'unread', muted && 'muted-row', danger && 'danger');
  return (
    <button type="button" {...rest} className={joinClasses('row-item', state, className)}>
      {icon}
      <span className="grow truncate">{children}</span>
      {end}
    </button>
  );
}
