/*
 * Sums up the live snapshot in one row of counts, with a button that leads to the full view.
 */
import { ArrowRight } from 'lucide-react';
import { Button } from '#ui/controls/Button.tsx';
import { LiveDot } from '#ui/marks/LiveSigns.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import styles from './live.module.css';
import { getLiveSums, useAdminLive } from './useAdminLive.ts';

/**
 * Three times the interval of the full live view, as this is only a summary.
 */
const POLL_MS = 15_000;

type LiveStripProps = { readonly peek: AdminCall; onOpen(): void };

/** A one-line summary of the live view. */
export function LiveStrip({ peek, onOpen }: LiveStripProps) {
  const { data: live } = useAdminLive(peek, POLL_MS);
  // Nothing is shown until the first snapshot arrives. The hook has to stay above this return, so
  // that it runs on each render.
  if (!live) return null;
  const { inVoice, inRooms, messages } = getLiveSums(live);
  // The names are also the React keys, so they must differ from each other.
  const stats = [
    [live.online.count, 'online'],
    [inVoice, 'in voice'],
    [live.calls.active, live.calls.active === 1 ? 'call' : 'calls'],
    [inRooms, 'in 3D rooms'],
    [messages, 'messages this hour'],
  ] as const;
  return (
    <div className={styles.strip}>
      <b>
        <LiveDot />
        Right now
      </b>
      {stats.map(([count, name]) => (
        <span key={name}>
          <b>{count.toLocaleString()}</b> {name}
        </span>
      ))}
      <Button kind="quiet" size="small" onClick={onOpen}>
        <ArrowRight className="icon-small" />
        Open live view
      </Button>
    </div>
  );
}
