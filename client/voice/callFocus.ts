import { useEffect } from 'react';
import { create } from 'zustand';

/** The two kinds of talk. */
export type CallSession = 'direct' | 'voice';

type CallFocusState = {
  /** The video that the user picked in each kind of talk. */
  readonly focus: Readonly<Record<CallSession, MediaStream | null>>;
  /** The kind of talk whose video picture-in-picture shows first. */
  readonly preferred: CallSession;
  /** Opens picture-in-picture. Null while it isn't available. */
  readonly open: ((session: CallSession) => void) | null;
};

/** The video that the user is looking at, for picture-in-picture. */
export const useCallFocus = create<CallFocusState>()(() => ({
  focus: { direct: null, voice: null },
  preferred: 'direct',
  open: null,
}));

const setFocus = (session: CallSession, stream: MediaStream | null) =>
  useCallFocus.setState(({ focus }) => ({ focus: { ...focus, [session]: stream } }));

type Props = { readonly session: CallSession; readonly stream: MediaStream | null };

/** Renders nothing. While it is mounted, this stream is the one that the user picked. */
export function CallFocus({ session, stream }: Props): null {
  useEffect(() => {
    setFocus(session, stream);
    useCallFocus.setState({ preferred: session });
    return () => setFocus(session, null);
  }, [session, stream]);
  return null;
}
