import { joinClasses } from '../joinClasses.ts';

type StatusDotProps = {
  status: 'online' | 'idle' | 'dnd' | 'offline';
  /** The status as text, for screen readers. */
  label: string;
  /** The person is only online on a phone. */
  phone?: boolean;
};

/** Shown on the corner of an avatar. Each status has its own shape, so that nobody has to rely on colour. */
export function StatusDot({ status, label, phone }: StatusDotProps) {
  return (
    <span
      className={joinClasses('dot', status, phone && 'phone')}
      role="img"
      title={label}
      aria-label={label}
    />
  );
}
