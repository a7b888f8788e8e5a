import { PictureInPicture2 } from 'lucide-react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { type CallSession, useCallFocus } from '../callFocus.ts';

/** Keeps a picture of the talk above all windows, where the platform can. */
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
