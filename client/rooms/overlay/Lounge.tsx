import { useState } from 'react';
import type { LoungeProps } from './loungeProps.ts';
import { RoomFrame } from './RoomFrame.tsx';
import { createRoomView, RoomViewContext } from './roomView.ts';

/** A 3D room for a voice call. The room is open as long as this component is mounted. */
export default function Lounge(props: LoungeProps) {
  const [view] = useState(createRoomView);
  return (
    <RoomViewContext value={view}>
      <RoomFrame {...props} />
    </RoomViewContext>
  );
}
