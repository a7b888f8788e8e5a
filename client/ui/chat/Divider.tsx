import type { ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';

type DividerProps = {
  /** True for the start of the unread messages, false for a new day. */
  unread?: boolean;
  id?: string;
  children: ReactNode;
};

export function Divider({ unread, id, children }: DividerProps) {
  return (
    <div id={id} className={joinClasses('divider', unread && 'new')}>
      {children}
    </div>
  );
}
