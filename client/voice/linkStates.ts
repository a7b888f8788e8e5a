/** How well the media link to another person works. */
export type LinkState = 'connecting' | 'connected' | 'poor' | 'reconnecting' | 'failed';

export const LINK_STATE_LABELS: Readonly<Record<LinkState, string>> = {
  connecting: 'Connecting',
  connected: 'Connected',
  poor: 'Weak connection',
  reconnecting: 'Reconnecting',
  failed: 'Connection lost',
};
