import { MonitorUp, SwitchCamera, Video } from 'lucide-react';
import type { ReactNode } from 'react';
import { screenShareSupport } from '#core/platform/platform.ts';
import { keybindLabelParts } from '#core/settings/keybindLabels.ts';
import type { KeybindActionId } from '#core/settings/keybinds.ts';
import { useSettings } from '#core/settings/settings.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { getTalk, useTalk } from '../stores/talkOf.ts';
import type { TalkKind } from '../talk/talkState.ts';
import { DeafenButton, MuteButton } from './OwnSoundButtons.tsx';
import { useBusy } from './useBusy.ts';

/** Buttons that control a talk, for the docks and the control bars. Each only renders when its own state changes. */

type TalkButtonProps = {
  talkKind: TalkKind;
  /** Shows the keyboard shortcut in the tooltip. */
  showsShortcut?: boolean;
};

/** Adds the user's shortcut for the action to the text, for example "Disconnect (Ctrl+Shift+H)". */
export function useButtonTip(text: string, action: KeybindActionId | false | undefined): string {
  const combo = useSettings(state => (action ? state.keybinds[action] : ''));
  return combo ? `${text} (${keybindLabelParts(combo).join('+')})` : text;
}

export function TalkMuteButton({ talkKind }: TalkButtonProps) {
  const isMuted = useTalk(talkKind, talk => talk.muted);
  return <MuteButton isOff={isMuted} onClick={() => getTalk(talkKind).toggleMute()} />;
}

export function TalkDeafenButton({ talkKind }: TalkButtonProps) {
  const isDeafened = useTalk(talkKind, talk => talk.deafened);
  return <DeafenButton isOff={isDeafened} onClick={() => getTalk(talkKind).toggleDeafen()} />;
}

type VideoButtonProps = {
  label: string;
  isOn: boolean;
  /** The action whose shortcut is in the tooltip. */
  action?: KeybindActionId | false;
  onToggle(): Promise<void>;
  children: ReactNode;
};

function VideoButton({ label, isOn, action, onToggle, children }: VideoButtonProps) {
  // The button is busy until the camera has opened, or until the user has chosen a screen.
  const [isBusy, toggle] = useBusy(onToggle);
  return (
    <IconButton
      label={label}
      data-tip={useButtonTip(label, action)}
      data-talk-button
      aria-pressed={isOn}
      aria-busy={isBusy}
      onClick={toggle}
    >
      {children}
    </IconButton>
  );
}

export function CameraButton({ talkKind, showsShortcut }: TalkButtonProps) {
  const isOn = useTalk(talkKind, talk => talk.cameraOn);
  return (
    <VideoButton
      label={isOn ? 'Stop camera' : 'Start camera'}
      isOn={isOn}
      action={showsShortcut && 'toggleCamera'}
      onToggle={() => getTalk(talkKind).toggleCamera('button')}
    >
      <Video />
    </VideoButton>
  );
}

/** Switches to the phone's other camera. Hidden while the camera is off. */
export function FlipCameraButton({ talkKind }: TalkButtonProps) {
  const isOn = useTalk(talkKind, talk => talk.cameraOn);
  const [isFlipping, flip] = useBusy(() => getTalk(talkKind).flipCamera());
  return (
    isOn && (
      <IconButton label="Flip camera" aria-busy={isFlipping} onClick={flip}>
        <SwitchCamera />
      </IconButton>
    )
  );
}

/** Shares the screen. Hidden if that isn't possible on this device. */
export function ScreenButton({ talkKind, showsShortcut }: TalkButtonProps) {
  const isOn = useTalk(talkKind, talk => talk.screenOn);
  if (!screenShareSupport().ok) return null;
  return (
    <VideoButton
      label={isOn ? 'Stop sharing' : 'Share screen'}
      isOn={isOn}
      action={showsShortcut && 'toggleScreen'}
      onToggle={() => getTalk(talkKind).toggleScreen()}
    >
      <MonitorUp />
    </VideoButton>
  );
}

/** Replaces `ScreenButton` if the screen can't be shared. Pressing it shows the reason. */
export function NoScreenButton({ onReason }: { onReason(text: string): void }) {
  const support = screenShareSupport();
  if (support.ok) return null;
  return (
    <IconButton
      label="Screen sharing is not available here"
      aria-disabled="true"
      onClick={() => onReason(support.reason)}
    >
      <MonitorUp />
    </IconButton>
  );
}
