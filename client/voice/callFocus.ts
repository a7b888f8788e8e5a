import { useEffect } from 'react';
import { create } from 'zustand';
import { useTalk } from './stores/talkOf.ts';
import type { TalkKind } from './talk/talkState.ts';

type CallFocusState = {
  /** The kind of talk that the user last looked at. Picture-in-picture shows its video first. */
  readonly preferred: TalkKind;
  /** Opens picture-in-picture. Null while it isn't available. */
  readonly open: ((talkKind: TalkKind) => void) | null;
};

/** Connects the screens of talks with picture-in-picture. */
export const useCallFocus = create<CallFocusState>()(() => ({ preferred: 'direct', open: null }));

/**
 * Call this in a talk's screen. Picture-in-picture then prefers this talk whenever the screen opens
 * or the user picks a video.
 */
export function usePreferredTalk(talkKind: TalkKind): void {
  const picked = useTalk(talkKind, talk => talk.picked);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs again when the user picks a video
  useEffect(() => useCallFocus.setState({ preferred: talkKind }), [talkKind, picked]);
}
