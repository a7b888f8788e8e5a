import { slidingTimers } from '../slidingTimers.ts';

/** Someone counts as writing until this long after the last sign of it. */
export const typingTimers = () => slidingTimers(4_000);
