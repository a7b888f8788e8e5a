import { CircleAlert } from 'lucide-react';
import type { ComponentProps } from 'react';
import { Glass } from '../glass/Glass.tsx';
import { joinClasses } from '../joinClasses.ts';

type NoteLineProps = {
  readonly text: string;
  readonly isError?: boolean;
};

/** The result of an action, shown beside its button. */
export const NoteLine = ({ text, isError }: NoteLineProps) => (
  <p className={joinClasses('note-line', isError && 'error')} role={isError ? 'alert' : 'status'}>
    {isError && <CircleAlert className="icon-small" />}
    {text}
  </p>
);

/** An error shown over a picture. May contain a button to try again. */
export const GlassError = ({ className, children, ...rest }: ComponentProps<'div'>) => (
  <Glass {...rest} className={joinClasses('error', className)} role="alert">
    <CircleAlert className="icon-small" />
    {children}
  </Glass>
);
