import type { Conversation } from '#core/messages/conversation.ts';
import type { People } from '../../people.ts';
import type { MessageInChannel } from '../jumpToChannelMessage.ts';

interface TabProps {
  readonly people: People;
  /** Shows the message where it was said. */
  onJump(message: MessageInChannel): void;
}

/** Of a tab about the open channel. */
export interface ChannelTabProps extends TabProps {
  readonly conversation: Conversation;
  readonly name: string;
}

/** Of a tab about all channels. */
export interface AllChannelsTabProps extends TabProps {
  readonly channelNames: ReadonlyMap<string, string>;
}
