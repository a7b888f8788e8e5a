type Notice = { readonly systemType: string | null; readonly callDurationSeconds?: number | null };

/**
 * True for the notice of a call that was answered or declined. The callee already knows about it, so
 * it never counts as unread.
 */
export const isSettledCall = ({ systemType, callDurationSeconds }: Notice): boolean =>
  systemType === 'call-declined' || (systemType === 'call' && callDurationSeconds != null);
