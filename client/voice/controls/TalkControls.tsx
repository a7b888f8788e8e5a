import { Ellipsis } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { GlassBar } from '#ui/glass/Glass.tsx';
import type { TalkKind } from '../talk/talkState.ts';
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
  talkKind: TalkKind;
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
  /** Called with the reason when the user presses a button for something that isn't possible here. */
  onReason(text: string): void;
};

/** The controls at the bottom of a call or voice channel. */
export function TalkControls(props: TalkControlsProps) {
  const { talkKind, label, isPhone, before, after, signal, end, leaveLabel, onLeave, onReason } = props;
  const [isMoreOpen, setIsMoreOpen] = useState(false);
  const leave = <LeaveButton label={leaveLabel} kind="end" onLeave={onLeave} />;
  const extraButtons = (
    <>
      {before}
      <QualityMenu talkKind={talkKind} />
      <PipButton talkKind={talkKind} />
      {after}
    </>
  );
  if (!isPhone) {
    return (
      <GlassBar label={label} className={styles.bar}>
        <TalkMuteButton talkKind={talkKind} />
        <TalkDeafenButton talkKind={talkKind} />
        <CameraButton talkKind={talkKind} />
        <ScreenButton talkKind={talkKind} />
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
          <TalkDeafenButton talkKind={talkKind} />
          <OutputPicker />
          {extraButtons}
          <NoScreenButton onReason={onReason} />
        </div>
      )}
      <div>
        <TalkMuteButton talkKind={talkKind} />
        <CameraButton talkKind={talkKind} />
        <FlipCameraButton talkKind={talkKind} />
        <ScreenButton talkKind={talkKind} />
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
