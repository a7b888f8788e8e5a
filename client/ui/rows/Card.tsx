import type { ComponentProps } from 'react';
import { classes } from '../classes.ts';

/** Sets one thing apart. A card never holds another card. */
export function Card({ className, ...rest }: ComponentProps<'div'>) {
  return <div {...rest} className={classes('card', className)} />;
}
