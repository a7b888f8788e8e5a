/*
 * Declares the props that the tabs share: one shape for a single channel's conversation, one for
 * lists across channels that need their names.
 */
import type { Conversation } from '#core/messages/conversation.ts';
import type { People } from '../../people.ts';
import type { MessageInChannel } from '../jumpToChannelMessage.ts';

type TabProps = {
  readonly people: People;
  onJump(message: MessageInChannel): void;
};

export type ChannelTabProps = TabProps & {
  readonly conversation: Conversation;
  readonly name: string;
};

export type AllChannelsTabProps = TabProps & {
  readonly channelNames: ReadonlyMap<string, string>;
};
