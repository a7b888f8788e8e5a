import { useEffect } from 'react';
import { create } from 'zustand';
import type { TalkKind } from './talk/talkState.ts';

type CallFocusState = {
  /** The video that the user picked in each kind of talk. */
  readonly focus: Readonly<Record<TalkKind, MediaStream | null>>;
  /** The kind of talk whose video picture-in-picture shows first. */
  readonly preferred: TalkKind;
  /** Opens picture-in-picture. Null while it isn't available. */
  readonly open: ((talkKind: TalkKind) => void) | null;
};

/** The video that the user is looking at, for picture-in-picture. */
export const useCallFocus = create<CallFocusState>()(() => ({
  focus: { direct: null, voice: null },
  preferred: 'direct',
  open: null,
}));

const setFocus = (talkKind: TalkKind, stream: MediaStream | null) =>
  useCallFocus.setState(({ focus }) => ({ focus: { ...focus, [talkKind]: stream } }));

type Props = { readonly talkKind: TalkKind; readonly stream: MediaStream | null };

/** Renders nothing. While it is mounted, this stream is the one that the user picked. */
export function CallFocus({ talkKind, stream }: Props): null {
  useEffect(() => {
    setFocus(talkKind, stream);
    useCallFocus.setState({ preferred: talkKind });
    return () => setFocus(talkKind, null);
  }, [talkKind, stream]);
  return null;
}
