/** Quality of the media link to another person. */
export type LinkState = 'connecting' | 'connected' | 'poor' | 'reconnecting' | 'failed';

/**
 * A poor link still counts as linked. An undefined state, for a link that isn't known, does not.
 */
export const isLinked = (state: LinkState | undefined): boolean => state === 'connected' || state === 'poor';

/**
 * The `Record` type makes a missing label a type error when a state is added.
 */
export const LINK_STATE_LABELS: Readonly<Record<LinkState, string>> = {
  connecting: 'Connecting',
  connected: 'Connected',
  poor: 'Weak connection',
  reconnecting: 'Reconnecting',
  failed: 'Connection lost',
};
