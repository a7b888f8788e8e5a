type Notice = { readonly systemType: string | null; readonly callDurationSeconds?: number | null };

/** The notice of a call that was answered or declined: the callee knows of it, so it never counts as unread. */
export const isSettledCall = ({ systemType, callDurationSeconds }: Notice): boolean =>
  systemType === 'call-declined' || (systemType === 'call' && callDurationSeconds != null);
