import type { ChannelMessage } from '#contract/talk/messages.ts';

/** What messages ask of the conversation around them. The object never changes, so that no row renders for its sake. */
export interface MessageActions {
  reply(message: ChannelMessage): void;
  /** Null ends the edit. */
  edit(messageId: number | null): void;
  jumpTo(messageId: number): void;
}
