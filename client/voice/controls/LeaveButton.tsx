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
 * Hangs up, and shows that it was pressed, because the server may be slow to answer on a bad connection. The button
 * disappears with the talk, so it doesn't take focus from someone who is writing.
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
