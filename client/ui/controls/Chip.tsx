import type { ComponentProps } from 'react';

/** A filter that is on or off. Set `aria-pressed`. */
export const Chip = (props: Omit<ComponentProps<'button'>, 'className'>) => (
  <button type="button" {...props} className="chip" />
);
