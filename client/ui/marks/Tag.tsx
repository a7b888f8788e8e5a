import type { ComponentProps } from 'react';
import { joinClasses } from '../joinClasses.ts';

type TagProps = ComponentProps<'span'> & {
  /** `ok`, `warn` and `bad` show how good or bad something is. */
  kind?: 'live' | 'ok' | 'warn' | 'bad';
  /** For a few words in a table or a card. */
  size?: 'large';
};

/** A short word beside a name, such as BOT or LIVE. */
export function Tag({ kind, size, className, ...rest }: TagProps) {
  return <span {...rest} className={joinClasses('tag', kind, size, className)} />;
}
