export const NAV_TARGET_TYPES = ['channel', 'voice', 'dm', 'call', 'friend-request'] as const;

/** The place that a notification opens. */
export type NavTarget = {
  readonly type: (typeof NAV_TARGET_TYPES)[number];
  readonly serverId?: string;
  readonly channelId?: string;
  /** The direct conversation, for `dm` and `call`. */
  readonly conversationId?: string;
};
