import type { ComponentProps } from 'react';
import { classes } from '../classes.ts';

type IconButtonProps = ComponentProps<'button'> & {
  /** Its name for those who cannot see the icon, and its tooltip. */
  label: string;
  /**
   * `off` is muted or deafened, `primary` sends, `end` leaves. Use `aria-pressed` for what is switched on, and
   * `data-toggle` where the label turns between two states instead: a second press at once then turns it back.
   * `data-toggle="talk"` is for a talk's own: a mouse leaves the focus where it is, as a key would open the microphone.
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
      className={classes('icon-button', kind, className)}
    />
  );
}

type IconLinkProps = Omit<ComponentProps<'a'>, 'target' | 'rel'> & {
  /** As of a button. */
  label: string;
  href: string;
};

/** Looks like an icon button, and opens an address in a tab of its own. */
export function IconLink({ label, href, className, ...rest }: IconLinkProps) {
  return (
    <a
      href={href}
      target="_blank"
      rel="noreferrer"
      aria-label={label}
      data-tip={label}
      {...rest}
      className={classes('icon-button', className)}
    />
  );
}
