import type { Channel } from '#contract/places/servers.ts';
import type { ChannelMessage } from '#contract/talk/messages.ts';
import type { People } from '../../people.ts';

interface TabProps {
  readonly people: People;
  /** Shows the message where it was said. */
  onJump(message: ChannelMessage): void;
}

/** Of a tab about the open channel. */
export interface ChannelTabProps extends TabProps {
  readonly channel: Channel;
}

/** Of a tab about all channels. */
export interface AllChannelsTabProps extends TabProps {
  readonly channelNames: ReadonlyMap<string, string>;
}
