import type { ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';

type DividerProps = {
  /** Marks the start of the unread messages instead of a day. */
  unread?: boolean;
  id?: string;
  children: ReactNode;
};

/** A line across the conversation. */
export function Divider({ unread, id, children }: DividerProps) {
  return (
    <div id={id} className={joinClasses('divider', unread && 'new')}>
      {children}
    </div>
  );
}
