import { Volume2 } from 'lucide-react';
import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import type { ServerMember } from '#contract/places/servers.ts';
import { useVoicePresence } from '#core/people/voicePresence.ts';
import {
  homeChannelsCache,
  homeMembersCache,
  loadHomeChannels,
  loadHomeMembers,
} from '#core/servers/homeCaches.ts';
import { HomeFace } from '#parts/HomeFace.tsx';
import styles from './rail.module.css';

/** Passing over the rail shall not load every server. */
const DELAY_MS = 250;
/** Room that a long tip keeps below its top. */
const ROOM_BELOW = 340;

/** The members who are in one of the server's voice channels. */
async function membersInVoice(serverId: string): Promise<readonly ServerMember[]> {
  await Promise.all([loadHomeChannels([serverId]), loadHomeMembers([serverId])]);
  const { users } = useVoicePresence.getState();
  const channels = homeChannelsCache.get(serverId) ?? [];
  const present = new Set(channels.flatMap(({ id }) => users[id] ?? []));
  return (homeMembersCache.get(serverId) ?? []).filter(({ id }) => present.has(id));
}

/** Who is in voice in a server, found out while the mouse rests on it. */
export function useVoiceTip(serverId: string) {
  const [members, setMembers] = useState<readonly ServerMember[]>([]);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const visit = useRef(0);
  const hide = () => {
    clearTimeout(timer.current);
    visit.current += 1;
    setMembers([]);
  };
  useEffect(() => () => clearTimeout(timer.current), []);

  const onPointerEnter = ({ pointerType }: PointerEvent) => {
    if (pointerType !== 'mouse') return;
    const mine = visit.current;
    timer.current = setTimeout(async () => {
      const present = await membersInVoice(serverId);
      if (mine === visit.current) setMembers(present);
    }, DELAY_MS);
  };
  return { members, hide, onPointerEnter };
}

interface VoiceTipProps {
  beside: Element;
  title: string;
  members: readonly ServerMember[];
}

export function VoiceTip({ beside, title, members }: VoiceTipProps) {
  const { right, top } = beside.getBoundingClientRect();
  const y = Math.max(8, Math.min(top, window.innerHeight - ROOM_BELOW));
  return createPortal(
    <div className={`float ${styles.tip}`} style={{ left: right + 12, top: y }} aria-hidden="true">
      <b className="h cut">{title}</b>
      <small>
        <Volume2 className="xs" />
        {members.length} in voice
      </small>
      <ul>
        {members.map(member => (
          <li key={member.id}>
            <HomeFace person={member} size={24} />
            <span className="cut">{member.displayName}</span>
          </li>
        ))}
      </ul>
    </div>,
    document.body,
  );
}
