/** The place that a notification opens. */
export type NavTarget = {
  readonly type: 'channel' | 'voice' | 'dm' | 'call' | 'friend-request';
  /** The server that the channel belongs to. */
  readonly serverId?: string;
  readonly channelId?: string;
  /** The direct conversation, for `dm` and `call`. */
  readonly conversationId?: string;
};
