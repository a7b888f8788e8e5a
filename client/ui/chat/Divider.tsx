import type { ReactNode } from 'react';
import { classes } from '../classes.ts';

type DividerProps = {
  /** Marks the start of the unread messages instead of a day. */
  unread?: boolean;
  children: ReactNode;
};

/** A line across the conversation. */
export function Divider({ unread, children }: DividerProps) {
  return <div className={classes('divider', unread && 'new')}>{children}</div>;
}
