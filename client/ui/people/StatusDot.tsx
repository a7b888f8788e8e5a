import { classes } from '../classes.ts';

type StatusDotProps = {
  status: 'online' | 'idle' | 'dnd' | 'offline';
  /** The status in words; the shape alone says nothing to a screen reader. */
  label: string;
  /** Online on a phone only. */
  phone?: boolean;
};

/** Sits on the corner of an avatar. Each status has a shape of its own, so that colour is never the only sign. */
export function StatusDot({ status, label, phone }: StatusDotProps) {
  return (
    <span className={classes('dot', status, phone && 'phone')} role="img" title={label} aria-label={label} />
  );
}
