import { create } from 'zustand';
import type { Message } from '#core/messages/conversation.ts';

/** A text that the server did not take, and why; or one that was not finished, without an error. */
export type Unsent = {
  readonly text: string;
  readonly replyTo: Message | null;
  readonly error: string;
};

type UnsentTexts = {
  readonly byChannel: Readonly<Record<string, readonly Unsent[]>>;
  keep(channelId: string, unsent: Unsent): void;
  /** Takes the first one out. */
  drop(channelId: string): void;
};

/**
 * What was not sent comes back into the text field as soon as that is empty, even when the user has been to
 * another channel meanwhile.
 */
export const useUnsent = create<UnsentTexts>()((set, get) => {
  const put = (channelId: string, texts: readonly Unsent[]) =>
    set({ byChannel: { ...get().byChannel, [channelId]: texts } });
  const textsOf = (channelId: string) => get().byChannel[channelId] ?? [];
  return {
    byChannel: {},
    keep: (channelId, unsent) => put(channelId, [...textsOf(channelId), unsent]),
    drop: channelId => put(channelId, textsOf(channelId).slice(1)),
  };
});
