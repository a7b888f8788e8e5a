import type { ComponentProps } from 'react';
import { joinClasses } from '../joinClasses.ts';

/** A frame around related content. Don't put a card inside a card. */
export function Card({ className, ...rest }: ComponentProps<'div'>) {
  return <div {...rest} className={joinClasses('card', className)} />;
}

/** A card that is one large button. Set `aria-pressed` if it is a choice. */
export function CardButton({ className, ...rest }: ComponentProps<'button'>) {
  return <button type="button" {...rest} className={joinClasses('card', className)} />;
}

/** The main button of a `Card` that has other buttons, too. Pressing the card anywhere else presses this one. */
export function CardMain({ className, ...rest }: ComponentProps<'button'>) {
  return <button type="button" {...rest} className={joinClasses('card-main', className)} />;
}
