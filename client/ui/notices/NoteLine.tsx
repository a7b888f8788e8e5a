import { CircleAlert } from 'lucide-react';
import type { ComponentProps } from 'react';
import { classes } from '../classes.ts';
import { Glass } from '../glass/Glass.tsx';

type NoteLineProps = {
  readonly text: string;
  readonly isError?: boolean;
};

/** What came of something, beside what was pressed. */
export const NoteLine = ({ text, isError }: NoteLineProps) => (
  <p className={classes('note-line', isError && 'error')} role={isError ? 'alert' : 'status'}>
    {isError && <CircleAlert className="icon-small" />}
    {text}
  </p>
);

/** What went wrong, over a picture. A button to try again may follow the text. */
export const GlassError = ({ className, children, ...rest }: ComponentProps<'div'>) => (
  <Glass {...rest} className={classes('error', className)} role="alert">
    <CircleAlert className="icon-small" />
    {children}
  </Glass>
);
