import { useEffect, useState } from 'react';
import { repeatWhileVisible } from '../page/repeatWhileVisible.ts';
import { getServerTime } from './serverTime.ts';

/** The server's time, read again every `intervalMs`, and at the return to the page. */
export function useClock(intervalMs = 15_000): Date {
  const [now, setNow] = useState(() => new Date(getServerTime()));
  useEffect(() => repeatWhileVisible(intervalMs, () => setNow(new Date(getServerTime()))), [intervalMs]);
  return now;
}

const midnight = () => new Date(getServerTime()).setHours(0, 0, 0, 0);

/** When today began. Renders its view once a day, also when the device has slept over midnight. */
export function useToday(): number {
  const [today, setToday] = useState(midnight);
  useEffect(() => repeatWhileVisible(15_000, () => setToday(midnight())), []);
  return today;
}
