import type { Channel } from '#contract/places/servers.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { useVoicePresence } from '#core/people/voicePresence.ts';
import { useEvents } from '#core/servers/events.ts';
import { EnterRoomButton } from '#voice/channel/EnterRoomButton.tsx';
import { InviteButton } from '#voice/channel/InviteButton.tsx';
import { useVoice } from '#voice/stores/voice.ts';

const VoiceSignal = lazyComponent(() => import('#voice/channel/VoiceSignal.tsx'));

/** The text beside a voice channel's name: how many people are in it, its current event and its topic. */
export function VoiceTopic({ channel: { id, topic } }: { channel: Channel }) {
  const count = useVoicePresence(state => state.users[id]?.length ?? 0);
  const event = useEvents().find(({ status, channelId }) => status === 'Active' && channelId === id);
  return [`Voice · ${count} here`, event && `event: ${event.name}`, topic].filter(Boolean).join(' · ');
}

type VoiceHeaderButtonsProps = {
  channel: Channel;
  /** True if there is no space for the text of the button. */
  isTight: boolean;
};

export function VoiceHeaderButtons({ channel, isTight }: VoiceHeaderButtonsProps) {
  const { id, roomTheme } = channel;
  const isHere = useVoice(state => state.channelId === id);
  const isPhone = useMediaQuery();
  return (
    <>
      {!isPhone && (
        <EnterRoomButton channelId={id} roomTheme={roomTheme} label={isTight ? undefined : 'Enter 3D room'} />
      )}
      <InviteButton channel={channel} label="Invite to this voice channel" />
      {isHere && <VoiceSignal />}
    </>
  );
}
