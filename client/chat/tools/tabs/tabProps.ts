import type { Conversation } from '#core/messages/conversation.ts';
import type { People } from '../../people.ts';
import type { MessageInChannel } from '../jumpToChannelMessage.ts';

type TabProps = {
  readonly people: People;
  /** Shows the message where it was said. */
  onJump(message: MessageInChannel): void;
};

/** Of a tab about the open channel. */
export type ChannelTabProps = TabProps & {
  readonly conversation: Conversation;
  readonly name: string;
};

/** Of a tab about all channels. */
export type AllChannelsTabProps = TabProps & {
  readonly channelNames: ReadonlyMap<string, string>;
};
