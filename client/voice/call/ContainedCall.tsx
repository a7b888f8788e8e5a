/*
 * Puts a small notice in place of a call's screen when that screen fails to render. The notice
 * offers a retry and a button that ends the call. It needs nothing from the failed screen: the
 * name, the status and the way to hang up come from the call store.
 */
import { PhoneOff } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { Contained } from '#ui/notices/Contained.tsx';
import { Toast, ToastStack } from '#ui/notices/Toast.tsx';
import { useBusy } from '../controls/useBusy.ts';
import { useCall } from '../stores/call.ts';
import type { CallState } from '../stores/callState.ts';

/** Ends the call on this device, whatever its status. */
function hangUp(): Promise<void> {
  // Read at the press, not while rendering, so that a call whose status has just changed is still
  // ended by the function for its present status.
  const { status, declineIncoming, cancelOutgoing, endCall } = useCall.getState();
  if (status === 'incoming') return declineIncoming();
  // Statuses other than the two ringing ones end up at `endCall`.
  return status === 'outgoing' ? cancelOutgoing() : endCall();
}

/** An error boundary around a call's screen. If the screen fails to render, the call continues and can still be ended. */
export function ContainedCall({ children }: { children: ReactNode }) {
  const status = useCall(state => state.status);
  return (
    <Contained record={status} instead={tryAgain => status !== 'idle' && <BareCall onShow={tryAgain} />}>
      {children}
    </Contained>
  );
}

/**
 * `||` also replaces an empty name. An outgoing call without a name gives "Calling someone".
 */
function getTitle(status: CallState['status'], name?: string): string {
  if (status === 'incoming') return `${name || 'Someone'} is calling`;
  return `${status === 'outgoing' ? 'Calling' : "You're in a call with"} ${name || 'someone'}`;
}

/**
 * Must branch like `hangUp`, so that the label names what the button will do.
 */
function getHangUpLabel(status: CallState['status']): string {
  if (status === 'incoming') return 'Decline';
  return status === 'outgoing' ? 'Cancel' : 'Leave call';
}

function BareCall({ onShow }: { onShow(): void }) {
  const name = useCall(({ other }) => other?.displayName);
  const status = useCall(state => state.status);
  const [isEnding, end] = useBusy(hangUp);
  return (
    <Overlay>
      <ToastStack label="Call">
        <Toast
          picture="📞"
          title={getTitle(status, name)}
          text="The call screen could not be shown."
          actions={
            <>
              <Button size="small" onClick={onShow}>
                Try again
              </Button>
              <Button size="small" kind="danger" disabled={isEnding} onClick={end}>
                <PhoneOff /> {getHangUpLabel(status)}
              </Button>
            </>
          }
        />
      </ToastStack>
    </Overlay>
  );
}
