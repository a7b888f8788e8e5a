import { PhoneOff } from 'lucide-react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { useBusy } from './useBusy.ts';

type LeaveButtonProps = {
  label: string;
  tip?: string;
  kind?: 'end';
  className?: string;
  onLeave(): Promise<void>;
};

/**
 * Hangs up. On a bad connection the server hears of it late, and the button shows that it was pressed. It goes with the talk:
 * whoever writes meanwhile writes on.
 */
export function LeaveButton({ label, tip = label, kind, className, onLeave }: LeaveButtonProps) {
  const [isLeaving, leave] = useBusy(onLeave);
  return (
    <IconButton
      label={label}
      data-tip={tip}
      kind={kind}
      className={className}
      aria-busy={isLeaving}
      onMouseDown={keepFocus}
      onClick={leave}
    >
      <PhoneOff />
    </IconButton>
  );
}
