import { type ReactNode, useRef } from 'react';
import { joinClasses } from '#ui/joinClasses.ts';
import { useFocusHandover } from '#ui/layers/focus/focusNear.ts';
import { LeaveButton } from '../controls/LeaveButton.tsx';
import type { LinkState } from '../linkStates.ts';
import { useTalk } from '../stores/talkOf.ts';
import type { TalkKind } from '../talk/talkState.ts';
import styles from './dock.module.css';

type DockProps = {
  talkKind: TalkKind;
  label: string;
  signal: ReactNode;
  /** Number of people in the talk, including the user. */
  count: number;
  link: LinkState;
  text: string;
  /** Name of the voice channel, or of the other person. */
  name: string;
  openLabel: string;
  onOpen(): void;
  leaveLabel: string;
  leaveTip?: string;
  onLeave(): Promise<void>;
  /** Content that appears and disappears by itself. At the top, so that it doesn't move the buttons. */
  above?: ReactNode;
  children: ReactNode;
};

/** A talk at the bottom of the sidebar, so that the user can look at other things in the meantime. */
export function Dock(props: DockProps) {
  const { talkKind, label, signal, count, link, text, name, openLabel, onOpen } = props;
  const { leaveLabel, leaveTip, onLeave, above, children } = props;
  const dock = useRef<HTMLElement>(null);
  useFocusHandover(dock);
  return (
    <section ref={dock} className={styles.dock} aria-label={label}>
      {above}
      <div className={styles.top}>
        <Speaking talkKind={talkKind}>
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

/** Lights up while the user speaks. A separate component, so that nothing else renders each time. */
function Speaking({ talkKind, children }: { talkKind: TalkKind; children: ReactNode }) {
  const isSpeaking = useTalk(talkKind, talk => talk.speaking);
  return <span className={joinClasses(styles.signal, isSpeaking && styles.speaking)}>{children}</span>;
}
