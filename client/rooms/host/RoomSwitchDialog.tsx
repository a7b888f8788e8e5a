/*
 * Shows the switch request of the room store as an alert dialog and answers it through the
 * request's own `resolve`: true to leave, false to stay or when the dialog is closed. It keeps no
 * state and leaves the switch itself to whoever waits for the answer.
 */
import { useId } from 'react';
import { useRoom } from '#core/navigation/room.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';

/** Asks before the user leaves their 3D room for another one. */
export function RoomSwitchDialog() {
  const request = useRoom(state => state.switchRequest);
  const noteId = useId();
  // Must come after both hooks, because React needs the same hooks in every render, with or
  // without a request.
  if (!request) return null;
  const { name, resolve } = request;
  return (
    <Dialog
      title="Switch rooms?"
      isAlert
      describedBy={noteId}
      onClose={() => resolve(false)}
      actions={
        <>
          <Button kind="quiet" autoFocus onClick={() => resolve(false)}>
            Stay here
          </Button>
          <Button kind="primary" onClick={() => resolve(true)}>
            Leave and switch
          </Button>
        </>
      }
    >
      <p id={noteId}>
        Joining {name} will leave your current room and its voice channel. Browsing messages and servers does
        not require leaving.
      </p>
    </Dialog>
  );
}
