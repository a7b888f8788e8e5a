import type { ComponentProps, ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';

type BannerProps = ComponentProps<'div'> & {
  level?: 'warn' | 'error';
  icon: ReactNode;
  /** A button, such as one that closes the banner or tries again. */
  end?: ReactNode;
};

/** A status message above or below the content, never covering it. */
export function Banner({ level, icon, end, className, children, ...rest }: BannerProps) {
  return (
    <div
      role={level === 'error' ? 'alert' : 'status'}
      {...rest}
      className={joinClasses('banner', level, className)}
    >
      {icon}
      <span className="grow">{children}</span>
      {end}
    </div>
  );
}
