import type { ComponentProps } from 'react';
import { classes } from '../classes.ts';

/** A filter that is on or off. Set `aria-pressed`. */
export function Chip({ className, ...rest }: ComponentProps<'button'>) {
  return <button type="button" {...rest} className={classes('chip', className)} />;
}
