import { PhoneOff } from 'lucide-react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { useBusy } from './useBusy.ts';

type LeaveButtonProps = {
  label: string;
  tip?: string;
  kind?: 'end';
  className?: string;
  onLeave(): Promise<void>;
};

/** Hangs up. On a bad connection the server hears of it late, and the button shows that it was pressed. */
export function LeaveButton({ label, tip = label, kind, className, onLeave }: LeaveButtonProps) {
  const [isLeaving, leave] = useBusy(onLeave);
  return (
    <IconButton
      label={label}
      data-tip={tip}
      kind={kind}
      className={className}
      aria-busy={isLeaving}
      onClick={leave}
    >
      <PhoneOff />
    </IconButton>
  );
}
