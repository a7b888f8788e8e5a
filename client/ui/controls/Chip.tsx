import type { ComponentProps } from 'react';
import { joinClasses } from '../joinClasses.ts';

/** A filter that is on or off. Set `aria-pressed`. */
export function Chip({ className, ...rest }: ComponentProps<'button'>) {
  return <button type="button" {...rest} className={joinClasses('chip', className)} />;
}
