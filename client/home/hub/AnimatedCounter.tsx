/*
 * Counts a displayed number from what it last showed to its new value over 700 ms, one animation
 * frame at a time, or jumps there when motion is reduced.
 */
import { useEffect, useRef, useState } from 'react';
import { isReducedMotion } from '#core/settings/motion.ts';
import styles from './counters.module.css';

const COUNT_MS = 700;

/** A number that counts to its new value. */
export function AnimatedCounter({ value }: { value: number }) {
  const [shown, setShown] = useState(0);
  // Holds the number on screen outside the state, so that a change midway continues from there
  // instead of restarting at 0.
  const latest = useRef(0);
  const box = useRef<HTMLElement>(null);
  useEffect(() => {
    const from = latest.current;
    const show = (next: number) => {
      latest.current = next;
      setShown(next);
    };
    if (from === value || isReducedMotion()) return show(value);
    if (from !== 0) box.current?.animate([{ scale: 1 }, { scale: 1.25 }, { scale: 1 }], 300);
    const start = performance.now();
    let frame = requestAnimationFrame(function step(now) {
      const done = Math.min(1, Math.max(0, now - start) / COUNT_MS);
      // Slows down towards the end: from 0 to 80, half the time gives 80 * (1 - 0.125) = 70.
      show(Math.round(from + (value - from) * (1 - (1 - done) ** 3)));
      if (done < 1) frame = requestAnimationFrame(step);
    });
    return () => cancelAnimationFrame(frame);
  }, [value]);
  return (
    <b ref={box} className={styles.number}>
      {shown}
    </b>
  );
}
