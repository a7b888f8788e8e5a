import type { ReactNode } from 'react';
import { classes } from '../classes.ts';

type TagProps = {
  kind?: 'live' | 'ok';
  children: ReactNode;
};

/** A short word beside a name, such as BOT or LIVE. */
export function Tag({ kind, children }: TagProps) {
  return <span className={classes('tag', kind)}>{children}</span>;
}
