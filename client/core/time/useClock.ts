import { useEffect, useState } from 'react';
import { whileVisible } from '../whileVisible.ts';
import { serverNow } from './serverNow.ts';

/** The server's time, read again every `intervalMs`, and at the return to the page. */
export function useClock(intervalMs = 15_000): Date {
  const [now, setNow] = useState(() => new Date(serverNow()));
  useEffect(() => whileVisible(intervalMs, () => setNow(new Date(serverNow()))), [intervalMs]);
  return now;
}

const midnight = () => new Date(serverNow()).setHours(0, 0, 0, 0);

/** When today began. Renders its view once a day, also when the device has slept over midnight. */
export function useToday(): number {
  const [today, setToday] = useState(midnight);
  useEffect(() => whileVisible(15_000, () => setToday(midnight())), []);
  return today;
}
