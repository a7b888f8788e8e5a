import { type ReactNode, useRef } from 'react';
import { classes } from '#ui/classes.ts';
import { useFocusHandover } from '#ui/layers/focus/focusNear.ts';
import type { CallSession } from '../callFocus.ts';
import { LeaveButton } from '../controls/LeaveButton.tsx';
import type { LinkState } from '../linkStates.ts';
import { useTalk } from '../stores/talkOf.ts';
import styles from './dock.module.css';

type DockProps = {
  session: CallSession;
  label: string;
  signal: ReactNode;
  /** The people in it. */
  count: number;
  link: LinkState;
  /** How it stands. */
  text: string;
  /** Where or with whom. */
  name: string;
  openLabel: string;
  onOpen(): void;
  leaveLabel: string;
  leaveTip?: string;
  onLeave(): Promise<void>;
  /** What comes and goes by itself. On top, so that it moves none of the buttons. */
  above?: ReactNode;
  /** The controls. */
  children: ReactNode;
};

/** What the user talks in, at the foot of the sidebar, so that they can look at other things meanwhile. */
export function Dock(props: DockProps) {
  const { session, label, signal, count, link, text, name, openLabel, onOpen } = props;
  const { leaveLabel, leaveTip, onLeave, above, children } = props;
  const dock = useRef<HTMLElement>(null);
  useFocusHandover(dock);
  return (
    <section ref={dock} className={styles.dock} aria-label={label}>
      {above}
      <div className={styles.top}>
        <Speaking session={session}>
          {signal}
          <small aria-hidden="true">{count}</small>
        </Speaking>
        <button type="button" className={styles.open} data-link={link} data-tip={openLabel} onClick={onOpen}>
          <b className="truncate">{text}</b>
          <small className="truncate">{name}</small>
        </button>
        <LeaveButton label={leaveLabel} tip={leaveTip} className={styles.leave} onLeave={onLeave} />
      </div>
      <div className={styles.controls}>{children}</div>
    </section>
  );
}

/** Lit while the user speaks. By itself, so that nothing else renders with every word. */
function Speaking({ session, children }: { session: CallSession; children: ReactNode }) {
  const isSpeaking = useTalk(session, talk => talk.speaking);
  return <span className={classes(styles.signal, isSpeaking && styles.speaking)}>{children}</span>;
}
