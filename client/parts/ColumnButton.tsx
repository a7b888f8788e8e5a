import type { ReactNode } from 'react';
import { addWaitingCount, useIncomingRequests } from '#core/messages/waitingCounts.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Count } from '#ui/marks/Count.tsx';

type ColumnButtonProps = {
  readonly label: string;
  readonly icon: ReactNode;
  onClick(): void;
};

/** Opens another column on phones, which show one column at a time. The badge shows the number of friend requests. */
export function ColumnButton({ label, icon, onClick }: ColumnButtonProps) {
  const requests = useIncomingRequests();
  return (
    <IconButton label={addWaitingCount(label, 0, requests)} onClick={onClick}>
      {icon}
      <Count n={requests} />
    </IconButton>
  );
}
