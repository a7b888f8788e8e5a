import { useEffect, useState } from 'react';
import { serverNow } from './serverNow.ts';

/** The server's time, read again every `intervalMs`. */
export function useClock(intervalMs = 15_000): Date {
  const [now, setNow] = useState(() => new Date(serverNow()));
  useEffect(() => {
    const timer = setInterval(() => setNow(new Date(serverNow())), intervalMs);
    return () => clearInterval(timer);
  }, [intervalMs]);
  return now;
}

const midnight = () => new Date(serverNow()).setHours(0, 0, 0, 0);

/** When today began. Renders its view once a day, also when the device has slept over midnight. */
export function useToday(): number {
  const [today, setToday] = useState(midnight);
  useEffect(() => {
    const timer = setInterval(() => setToday(midnight()), 15_000);
    return () => clearInterval(timer);
  }, []);
  return today;
}
