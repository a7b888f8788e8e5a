import { Ellipsis } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { GlassBar } from '#ui/glass/Glass.tsx';
import type { CallSession } from '../callFocus.ts';
import styles from './controls.module.css';
import { LeaveButton } from './LeaveButton.tsx';
import { OutputPicker } from './OutputPicker.tsx';
import { PipButton } from './PipButton.tsx';
import { QualityMenu } from './QualityMenu.tsx';
import {
  CameraButton,
  FlipCameraButton,
  NoScreenButton,
  ScreenButton,
  TalkDeafenButton,
  TalkMuteButton,
} from './TalkButtons.tsx';

type TalkControlsProps = {
  session: CallSession;
  label: string;
  isPhone: boolean;
  /** Buttons that only some talks have, shown before and after the ones for quality and picture-in-picture. */
  before?: ReactNode;
  after?: ReactNode;
  /** Shown at the start of the second row on phones. */
  signal?: ReactNode;
  /** Shown at the end of the bar, except on phones. */
  end?: ReactNode;
  leaveLabel: string;
  onLeave(): Promise<void>;
  /** Called with the reason why something isn't possible here. */
  onReason(text: string): void;
};

/** The controls at the bottom of a call or voice channel. */
export function TalkControls(props: TalkControlsProps) {
  const { session, label, isPhone, before, after, signal, end, leaveLabel, onLeave, onReason } = props;
  const [isMoreOpen, setIsMoreOpen] = useState(false);
  const leave = <LeaveButton label={leaveLabel} kind="end" onLeave={onLeave} />;
  const extraButtons = (
    <>
      {before}
      <QualityMenu session={session} />
      <PipButton session={session} />
      {after}
    </>
  );
  if (!isPhone) {
    return (
      <GlassBar label={label} className={styles.bar}>
        <TalkMuteButton session={session} />
        <TalkDeafenButton session={session} />
        <CameraButton session={session} />
        <ScreenButton session={session} />
        <NoScreenButton onReason={onReason} />
        <hr />
        {extraButtons}
        {leave}
        {end}
      </GlassBar>
    );
  }
  return (
    <GlassBar label={label} className={`${styles.bar} ${styles.hand}`}>
      {isMoreOpen && (
        <div>
          {signal}
          <TalkDeafenButton session={session} />
          <OutputPicker />
          {extraButtons}
          <NoScreenButton onReason={onReason} />
        </div>
      )}
      <div>
        <TalkMuteButton session={session} />
        <CameraButton session={session} />
        <FlipCameraButton session={session} />
        <ScreenButton session={session} />
        <IconButton
          label="More controls"
          data-tip="More"
          aria-expanded={isMoreOpen}
          onClick={() => setIsMoreOpen(!isMoreOpen)}
        >
          <Ellipsis />
        </IconButton>
        {leave}
      </div>
    </GlassBar>
  );
}
