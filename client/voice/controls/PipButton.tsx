/*
 * Shows a picture-in-picture button only while the call focus store holds an `open` function,
 * which is called with this talk's kind when pressed.
 */
import { PictureInPicture2 } from 'lucide-react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { useCallFocus } from '../callFocus.ts';
import type { TalkKind } from '../talk/talkState.ts';

export function PipButton({ talkKind }: { talkKind: TalkKind }) {
  const open = useCallFocus(state => state.open);
  return (
    open && (
      <IconButton label="Picture-in-picture" onClick={() => open(talkKind)}>
        <PictureInPicture2 />
      </IconButton>
    )
  );
}
