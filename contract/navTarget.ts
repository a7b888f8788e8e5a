/** Where a notification or a push leads. */
export type NavTarget = {
  readonly type: 'channel' | 'voice' | 'dm' | 'call' | 'friend-request';
  /** The server of a channel or voice channel. */
  readonly serverId?: string;
  readonly channelId?: string;
  /** The direct conversation of `dm` and `call`. */
  readonly conversationId?: string;
};
