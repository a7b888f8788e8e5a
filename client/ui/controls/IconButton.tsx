import type { ComponentProps, ReactNode } from 'react';
import { joinClasses } from '../joinClasses.ts';

type IconButtonProps = ComponentProps<'button'> & {
  /** Accessible name and tooltip. */
  label: string;
  /**
   * `off` means muted or deafened, `primary` sends, `end` leaves the talk. Use `aria-pressed` for buttons that switch
   * something on. `data-talk-button` is for the buttons of a talk: clicking them doesn't give them the focus, because the
   * next key could open the microphone.
   */
  kind?: 'off' | 'primary' | 'end';
};

export function IconButton({ label, kind, className, ...rest }: IconButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      data-tip={label}
      {...rest}
      className={joinClasses('icon-button', kind, className)}
    />
  );
}

type IconLinkProps = {
  /** Accessible name and tooltip. */
  label: string;
  href: string;
  children: ReactNode;
};

/** A link that looks like an icon button and opens in a new tab. */
export function IconLink({ label, href, children }: IconLinkProps) {
  return (
    <a
      href={href}
      target="_blank"
      rel="noreferrer"
      aria-label={label}
      data-tip={label}
      className="icon-button"
    >
      {children}
    </a>
  );
}
