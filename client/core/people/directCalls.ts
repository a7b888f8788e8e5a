import { create } from 'zustand';
import type { PublicUser } from '#contract/people/session.ts';

type DirectCalls = {
  /** A call rings or runs. */
  readonly busy: boolean;
  /** Its screen fills the window. */
  readonly covering: boolean;
  /** Rings in the conversation with that person. Null until the voice side has begun. */
  readonly start:
    | ((call: {
        readonly conversationId: string;
        readonly other: PublicUser;
        readonly video: boolean;
      }) => void)
    | null;
};

/** Calling somebody from wherever they are shown. The voice side fills it in when it loads: the core knows no screen. */
export const useDirectCalls = create<DirectCalls>()(() => ({ busy: false, covering: false, start: null }));
