import { useState } from 'react';
import type { LoungeProps } from './loungeProps.ts';
import { RoomFrame } from './RoomFrame.tsx';
import { createRoomView, RoomViewContext } from './roomView.ts';

/** A 3D room over the voice call. It is open as long as it is mounted. */
export default function Lounge(props: LoungeProps) {
  const [view] = useState(createRoomView);
  return (
    <RoomViewContext value={view}>
      <RoomFrame {...props} />
    </RoomViewContext>
  );
}
