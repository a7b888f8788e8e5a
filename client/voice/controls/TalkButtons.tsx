import { HeadphoneOff, Headphones, Mic, MicOff, MonitorUp, SwitchCamera, Video } from 'lucide-react';
import { screenShareSupport } from '#core/platform/platform.ts';
import { keybindLabelParts } from '#core/settings/keybindLabels.ts';
import type { KeybindActionId } from '#core/settings/keybinds.ts';
import { useSettings } from '#core/settings/settings.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import type { CallSession } from '../callFocus.ts';
import { talkOf, useTalk } from '../stores/talkOf.ts';
import { useBusy } from './useBusy.ts';

/** The buttons that steer a talk, for the docks and the bars of its screens. Each renders for its own state alone. */

type TalkButtonProps = {
  session: CallSession;
  /** The tip names the key that does the same anywhere. */
  namesKey?: boolean;
};

/** Such as "Disconnect (Ctrl+Shift+H)", with the user's key for that action. */
export function useTip(text: string, action: KeybindActionId | false | undefined): string {
  const combo = useSettings(state => (action ? state.keybinds[action] : ''));
  return combo ? `${text} (${keybindLabelParts(combo).join('+')})` : text;
}

type SoundButtonProps = {
  isOff: boolean;
  onClick(): void;
};

export const MuteButton = ({ isOff, onClick }: SoundButtonProps) => (
  <IconButton
    label={isOff ? 'Unmute' : 'Mute'}
    kind={isOff ? 'off' : undefined}
    data-toggle="talk"
    aria-pressed={isOff}
    onClick={onClick}
  >
    {isOff ? <MicOff /> : <Mic />}
  </IconButton>
);

export const DeafenButton = ({ isOff, onClick }: SoundButtonProps) => (
  <IconButton
    label={isOff ? 'Undeafen' : 'Deafen'}
    kind={isOff ? 'off' : undefined}
    data-toggle="talk"
    aria-pressed={isOff}
    onClick={onClick}
  >
    {isOff ? <HeadphoneOff /> : <Headphones />}
  </IconButton>
);

export function TalkMuteButton({ session }: TalkButtonProps) {
  const isMuted = useTalk(session, talk => talk.muted);
  return <MuteButton isOff={isMuted} onClick={() => talkOf(session).toggleMute()} />;
}

export function TalkDeafenButton({ session }: TalkButtonProps) {
  const isDeafened = useTalk(session, talk => talk.deafened);
  return <DeafenButton isOff={isDeafened} onClick={() => talkOf(session).toggleDeafen()} />;
}

export function CameraButton({ session, namesKey }: TalkButtonProps) {
  const isOn = useTalk(session, talk => talk.cameraOn);
  const label = isOn ? 'Stop camera' : 'Start camera';
  const tip = useTip(label, namesKey && 'toggleCamera');
  // A camera takes its time to open.
  const [isOpening, toggle] = useBusy(() => talkOf(session).toggleCamera('button'));
  return (
    <IconButton
      label={label}
      data-tip={tip}
      data-toggle="talk"
      aria-pressed={isOn}
      aria-busy={isOpening}
      onClick={toggle}
    >
      <Video />
    </IconButton>
  );
}

/** Changes to the phone's other camera, while one is on. */
export function FlipCameraButton({ session }: TalkButtonProps) {
  const isOn = useTalk(session, talk => talk.cameraOn);
  const [isFlipping, flip] = useBusy(() => talkOf(session).flipCamera());
  return (
    isOn && (
      <IconButton label="Flip camera" aria-busy={isFlipping} onClick={flip}>
        <SwitchCamera />
      </IconButton>
    )
  );
}

/** Shares the screen. Left out where that is not possible. */
export function ScreenButton({ session, namesKey }: TalkButtonProps) {
  const isOn = useTalk(session, talk => talk.screenOn);
  const label = isOn ? 'Stop sharing' : 'Share screen';
  const tip = useTip(label, namesKey && 'toggleScreen');
  const [isAsking, toggle] = useBusy(() => talkOf(session).toggleScreen());
  if (!screenShareSupport().ok) return null;
  return (
    <IconButton
      label={label}
      data-tip={tip}
      data-toggle="talk"
      aria-pressed={isOn}
      aria-busy={isAsking}
      onClick={toggle}
    >
      <MonitorUp />
    </IconButton>
  );
}

/** In its place where the screen cannot be shared: tells why. */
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
