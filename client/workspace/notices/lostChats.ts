import { useMemo } from 'react';
import { type Draft, useDrafts, writtenIn } from '#chat/drafts/drafts.ts';
import { useServerLists } from '#core/servers/serverLists.ts';
import { useServers } from '#core/servers/servers.ts';

type Drafts = Readonly<Record<string, Draft>>;

/** What is half written in a conversation and in its threads. */
export const draftsFor = (drafts: Drafts, chatId: string): readonly Draft[] =>
  Object.values(drafts).filter(({ chat }) => chat?.id === chatId);

const isHolding = (draft: Draft) => draft.files.length > 0 || writtenIn(draft).trim() !== '';

/** The channels that are gone and in which something waits to be sent: nobody can open them any more to fetch it. */
export function useLostChats(): readonly string[] {
  const written = useDrafts(drafts =>
    Object.values(drafts)
      .flatMap(draft => (draft.chat?.kind === 'channel' && isHolding(draft) ? draft.chat.id : []))
      .join(' '),
  );
  const servers = useServers(({ loaded, servers }) => (loaded ? servers : null));
  const byServer = useServerLists(state => state.byServer);
  return useMemo(() => {
    const lists = servers?.map(({ id }) => byServer[id]?.channels);
    // Before all are known, it may be in the next one.
    if (!written || !lists || lists.includes(undefined)) return [];
    const there = new Set(lists.flatMap(channels => channels?.map(({ id }) => id)));
    return [...new Set(written.split(' '))].filter(id => !there.has(id));
  }, [written, servers, byServer]);
}
