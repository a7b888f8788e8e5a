/*
 * Combines a server's channels, the voice presence and the member list to find who is in voice,
 * and draws them beside the given element. The portal puts the box in document.body, so the rail
 * can't clip it.
 */
import { Volume2 } from 'lucide-react';
import { createPortal } from 'react-dom';
import type { Server, ServerMember } from '#contract/places/servers.ts';
import { useVoicePresence } from '#core/people/voicePresence.ts';
import { useServerList } from '#core/servers/serverLists.ts';
import { HomeFace } from '#parts/HomeFace.tsx';
import styles from './rail.module.css';

/** Space to leave below the tooltip's top, in pixels. Enough for a long tooltip. */
const ROOM_BELOW = 340;

function useMembersInVoice(serverId: string): readonly ServerMember[] {
  const channels = useServerList(serverId, 'channels') ?? [];
  const members = useServerList(serverId, 'members') ?? [];
  const users = useVoicePresence(state => state.users);
  // The set keeps a person listed in two channels once. A channel without an entry adds nobody.
  const present = new Set(channels.flatMap(({ id }) => users[id] ?? []));
  // Filtering keeps the order of the member list and drops ids that have no loaded member.
  return members.filter(({ id }) => present.has(id));
}

type VoiceTipProps = {
  beside: Element;
  server: Server;
};

/** A tooltip with the people in the server's voice channels. Empty if there are none. */
export function VoiceTip({ beside, server }: VoiceTipProps) {
  const members = useMembersInVoice(server.id);
  if (members.length === 0) return null;
  const { right, top } = beside.getBoundingClientRect();
  // In a window 800 pixels high, a pill at 600 gives 460, which leaves 340 below. At a height of
  // 300 the sum is -40, so the limit of 8 applies.
  const y = Math.max(8, Math.min(top, window.innerHeight - ROOM_BELOW));
  return createPortal(
    <div className={`float ${styles.tip}`} style={{ left: right + 12, top: y }} aria-hidden="true">
      <b className="heading truncate">{server.name}</b>
      <small>
        <Volume2 className="icon-tiny" />
        {members.length} in voice
      </small>
      <ul>
        {members.map(member => (
          <li key={member.id}>
            <HomeFace person={member} size={24} />
            <span className="truncate">{member.displayName}</span>
          </li>
        ))}
      </ul>
    </div>,
    document.body,
  );
}
