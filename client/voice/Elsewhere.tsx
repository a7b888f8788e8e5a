import { Phone, Volume2 } from 'lucide-react';
import { type ReactNode, useRef } from 'react';
import { isInVoice, useVoicePresence } from '#core/people/voicePresence.ts';
import { useCurrentList } from '#core/servers/serverLists.ts';
import { useServers } from '#core/servers/servers.ts';
import { useAuth } from '#core/session/auth.ts';
import { useDelayedFlag } from '#core/time/useDelayedFlag.ts';
import { Button } from '#ui/controls/Button.tsx';
import { useFocusHandover } from '#ui/layers/focus/focusNear.ts';
import { Banner } from '#ui/notices/Banner.tsx';
import { useBusy } from './controls/useBusy.ts';
import styles from './elsewhere.module.css';
import { useCall } from './stores/call.ts';
import { useVoice } from './stores/voice.ts';
import { useVoiceInvites } from './stores/voiceInvites.ts';

type ElsewhereBannerProps = {
  label: string;
  icon: ReactNode;
  title: string;
  name: string;
  children: ReactNode;
};

function ElsewhereBanner({ label, icon, title, name, children }: ElsewhereBannerProps) {
  const banner = useRef<HTMLDivElement>(null);
  useFocusHandover(banner);
  return (
    <Banner
      ref={banner}
      role="region"
      aria-label={label}
      icon={icon}
      className={styles.banner}
      end={children}
    >
      <b>{title}</b> <small className="truncate">{name}</small>
    </Banner>
  );
}

type CallElsewhereProps = {
  /** Only shows a call in this conversation. If missing, shows any call, and `onOpen` opens its conversation. */
  conversationId?: string;
  onOpen?(conversationId: string): void;
};

/**
 * Shown while there is a call that the user can join from here: one on another of their devices, or one that they have left
 * while the other person stayed.
 */
export function CallElsewhere({ conversationId, onOpen }: CallElsewhereProps) {
  const call = useCall(state => (state.status === 'idle' ? state.elsewhere : null));
  const [isJoining, join] = useBusy(() => useCall.getState().transferHere());
  if (!call || (conversationId !== undefined && conversationId !== call.conversationId)) return null;
  const { displayName } = call.other;
  return (
    <ElsewhereBanner
      label={`Active call with ${displayName}`}
      icon={<Phone />}
      title={call.left ? 'Call still going' : 'Call on another device'}
      name={displayName}
    >
      {onOpen && (
        <Button size="small" onClick={() => onOpen(call.conversationId)}>
          Open DM
        </Button>
      )}
      <Button size="small" kind="warm" busy={isJoining && 'Joining...'} onClick={join}>
        {call.left ? 'Rejoin' : 'Join here'}
      </Button>
    </ElsewhereBanner>
  );
}

/** Shown while the user is in a voice channel of the current server on another device. */
export function VoiceElsewhere() {
  const serverId = useServers(state => state.currentId);
  const channels = useCurrentList('channels');
  const isInVoiceHere = useVoice(state => state.channelId !== null || state.connecting);
  const users = useVoicePresence(state => state.users);
  const userId = useAuth(({ user }) => user?.id ?? '');
  if (isInVoiceHere || !serverId) return null;
  const channel = channels.find(({ id }) => isInVoice({ users }, { channelId: id, userId }));
  if (!channel) return null;
  return (
    <ChannelElsewhere
      key={channel.id}
      name={channel.name}
      onJoin={() => useVoiceInvites.getState().go(serverId, channel.id)}
    />
  );
}

/** The server still lists a device for a moment after it has left. */
const SETTLED_AFTER_MS = 1_500;

function ChannelElsewhere({ name, onJoin }: { name: string; onJoin(): void }) {
  const isSettled = useDelayedFlag(true, SETTLED_AFTER_MS);
  return (
    isSettled && (
      <ElsewhereBanner
        label={`Active voice in ${name}`}
        icon={<Volume2 />}
        title="Voice on another device"
        name={name}
      >
        <Button size="small" kind="warm" onClick={onJoin}>
          Join here
        </Button>
      </ElsewhereBanner>
    )
  );
}
