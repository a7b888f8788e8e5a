import { useEffect } from 'react';
import { create } from 'zustand';

/** The two kinds of media session. */
export type CallSession = 'direct' | 'voice';

type CallFocusState = {
  /** The video that the user picked in each session. */
  readonly focus: Readonly<Record<CallSession, MediaStream | null>>;
  /** The session whose video picture-in-picture shows first. */
  readonly preferred: CallSession;
  /** Opens picture-in-picture; null while it cannot be offered. */
  readonly open: ((session: CallSession) => void) | null;
};

/** Which video the user is looking at, for picture-in-picture. */
export const useCallFocus = create<CallFocusState>()(() => ({
  focus: { direct: null, voice: null },
  preferred: 'direct',
  open: null,
}));

const setFocus = (session: CallSession, stream: MediaStream | null) =>
  useCallFocus.setState(({ focus }) => ({ focus: { ...focus, [session]: stream } }));

type Props = { readonly session: CallSession; readonly stream: MediaStream | null };

/** Draws nothing: while it is mounted, this stream is the one the user picked. */
export function CallFocus({ session, stream }: Props): null {
  useEffect(() => {
    setFocus(session, stream);
    useCallFocus.setState({ preferred: session });
    return () => setFocus(session, null);
  }, [session, stream]);
  return null;
}
