import { useEffect, useState } from 'react';
import { repeatWhileVisible } from '../page/repeatWhileVisible.ts';
import { getServerTime } from './serverTime.ts';

/** Returns the server's time. Updated every `intervalMs`, and when the user returns to the page. */
export function useClock(intervalMs = 15_000): Date {
  const [now, setNow] = useState(() => new Date(getServerTime()));
  useEffect(() => repeatWhileVisible(intervalMs, () => setNow(new Date(getServerTime()))), [intervalMs]);
  return now;
}

const midnight = () => new Date(getServerTime()).setHours(0, 0, 0, 0);

/** Returns when today started. Renders only when a new day starts, even if the device was asleep at midnight. */
export function useToday(): number {
  const [today, setToday] = useState(midnight);
  useEffect(() => repeatWhileVisible(15_000, () => setToday(midnight())), []);
  return today;
}
