/*
 * Fills the shared dock for the joined voice channel. Name, camera, screen and peers come from the
 * voice store, the head count preferably from presence, and the link from the same hook module as
 * the signal icon.
 */
import { navigateTo } from '#core/navigation/goTo.ts';
import { useRoom } from '#core/navigation/room.ts';
import { useVoicePresence } from '#core/people/voicePresence.ts';
import { EnterRoomButton } from '../channel/EnterRoomButton.tsx';
import { requestLeaveVoice } from '../channel/leaveVoice.ts';
import VoiceSignal, { useVoiceSignal } from '../channel/VoiceSignal.tsx';
import { getTalkText } from '../controls/linkText.ts';
import { PipButton } from '../controls/PipButton.tsx';
import { CameraButton, ScreenButton, useButtonTip } from '../controls/TalkButtons.tsx';
import { NowPlaying } from '../music/NowPlaying.tsx';
import { SoundboardButton } from '../soundboard/SoundboardButton.tsx';
import { useVoice } from '../stores/voice.ts';
import { Dock } from './Dock.tsx';

/** Opens the joined channel's screen. In a den, closes the tablet that covers it. */
function openChannel() {
  // Read at the moment of the press, so the dock doesn't have to render when these change. Without
  // a server there is no channel screen to go to, and the tablet is closed instead.
  const { channelId, serverId } = useVoice.getState();
  if (channelId && serverId) navigateTo({ type: 'channel', channelId, serverId });
  else useRoom.getState().closeTablet();
}

export function VoiceDock({ channelId }: { channelId: string }) {
  // An empty name falls back too, not just a missing one.
  const name = useVoice(state => state.channelName) || 'Voice';
  const cameraOn = useVoice(state => state.cameraOn);
  const screenOn = useVoice(state => state.screenOn);
  // Selecting the number instead of the peers means that a peer who starts speaking doesn't render
  // the whole dock.
  const peerCount = useVoice(state => Object.keys(state.peers).length);
  // Undefined until presence has a list for this channel. Then, or if the list is empty, the dock
  // counts peers plus the user: 2 peers give 3.
  const present = useVoicePresence(state => state.users[channelId]?.length);
  const [, link] = useVoiceSignal();
  const roomTheme = useVoice(state => state.roomTheme);
  return (
    <Dock
      talkKind="voice"
      label="Voice channel"
      signal={<VoiceSignal />}
      count={present || peerCount + 1}
      link={link}
      text={getTalkText(link, { cameraOn, screenOn })}
      name={name}
      openLabel="Open voice channel"
      onOpen={openChannel}
      leaveLabel="Disconnect"
      leaveTip={useButtonTip('Disconnect', 'disconnect')}
      onLeave={requestLeaveVoice}
      above={<NowPlaying channelId={channelId} />}
    >
      <CameraButton talkKind="voice" showsShortcut />
      <ScreenButton talkKind="voice" showsShortcut />
      <SoundboardButton />
      <PipButton talkKind="voice" />
      <EnterRoomButton channelId={channelId} roomTheme={roomTheme} />
    </Dock>
  );
}
