import { PictureInPicture2 } from 'lucide-react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { type CallSession, useCallFocus } from '../callFocus.ts';

/** Opens picture-in-picture. Hidden if it isn't available. */
export function PipButton({ session }: { session: CallSession }) {
  const open = useCallFocus(state => state.open);
  return (
    open && (
      <IconButton label="Picture-in-picture" onClick={() => open(session)}>
        <PictureInPicture2 />
      </IconButton>
    )
  );
}
