import { type ReactNode, useEffect, useRef, useState } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import { LiveDot } from '#ui/marks/LiveSigns.tsx';
import { Card } from '#ui/rows/Card.tsx';
import styles from './hub.module.css';

type HubCardProps = {
  title: string;
  /** Undefined until it is loaded. */
  count?: number | undefined;
  /** True if the card shows what is happening right now. */
  isLive?: boolean;
  /** Number of columns in a grid of twelve. */
  width: 4 | 5 | 7;
  testId?: string;
  children: ReactNode;
};

/** Slides into place when it first becomes visible. */
export function HubCard({ title, count, isLive, width, testId, children }: HubCardProps) {
  const card = useRef<HTMLElement>(null);
  const [isSeen, setIsSeen] = useState(false);
  useEffect(() => {
    if (!card.current) return;
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (!entry?.isIntersecting) return;
        setIsSeen(true);
        observer.disconnect();
      },
      { threshold: 0.12 },
    );
    observer.observe(card.current);
    return () => observer.disconnect();
  }, []);
  return (
    <section
      ref={card}
      className={joinClasses(styles.card, isSeen && styles.seen)}
      style={{ '--width': width }}
      data-testid={testId}
      aria-label={title}
    >
      <Card>
        <h2 className="heading">
          {isLive && <LiveDot />}
          {title}
          {count !== undefined && <span className="count calm">{count}</span>}
        </h2>
        {children}
      </Card>
    </section>
  );
}
