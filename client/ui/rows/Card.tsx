import type { ComponentProps } from 'react';
import { classes } from '../classes.ts';

/** Sets one thing apart. A card never holds another card. */
export function Card({ className, ...rest }: ComponentProps<'div'>) {
  return <div {...rest} className={classes('card', className)} />;
}

/** A card that is one large button. Give it `aria-pressed` where it is a choice. */
export function CardButton({ className, ...rest }: ComponentProps<'button'>) {
  return <button type="button" {...rest} className={classes('card', className)} />;
}

/** Directly inside a `Card` that has further buttons: the whole card presses this one, except where the others are. */
export function CardMain({ className, ...rest }: ComponentProps<'button'>) {
  return <button type="button" {...rest} className={classes('card-main', className)} />;
}
