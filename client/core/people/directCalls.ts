import { create } from 'zustand';
import type { PublicUser } from '#contract/people/session.ts';

type DirectCalls = {
  /** A call is ringing or running. */
  readonly busy: boolean;
  /** A call has been answered and runs. */
  readonly running: boolean;
  /** The call fills the window. */
  readonly covering: boolean;
  /** Calls the other person of a conversation. Null until the voice code has started. */
  readonly start:
    | ((call: {
        readonly conversationId: string;
        readonly other: PublicUser;
        readonly video: boolean;
      }) => void)
    | null;
};

/** Lets any view call a person. The voice code fills this in when it loads, because `core` must not import it. */
export const useDirectCalls = create<DirectCalls>()(() => ({
  busy: false,
  running: false,
  covering: false,
  start: null,
}));
