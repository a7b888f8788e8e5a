import { useEffect, useMemo } from 'react';
import { create } from 'zustand';
import {
  getChatId,
  getDraftsOfChat,
  getUnsentFiles,
  getUnsentText,
  hasUnsent,
  useDrafts,
} from '#chat/drafts/drafts.ts';
import { together } from '#core/listeners.ts';
import { followList, isFresh, useServerLists } from '#core/servers/serverLists.ts';
import { useServers } from '#core/servers/servers.ts';

type Servers = Pick<ReturnType<typeof useServers.getState>, 'loaded' | 'servers'>;
type Lists = Pick<ReturnType<typeof useServerLists.getState>, 'byServer'>;

/** The channels that the user can open, by id. Unless all lists are known, another one may be in the next. */
function listedChannels({ loaded, servers }: Servers, { byServer }: Lists) {
  const lists = servers.map(({ id }) => byServer[id]?.channels);
  return {
    areAllKnown: loaded && !lists.includes(undefined),
    ids: new Set(lists.flatMap((channels = []) => channels.map(({ id }) => id))),
  };
}

function useListedChannels() {
  const loaded = useServers(state => state.loaded);
  const servers = useServers(state => state.servers);
  const byServer = useServerLists(state => state.byServer);
  return useMemo(() => listedChannels({ loaded, servers }, { byServer }), [loaded, servers, byServer]);
}

export const useIsListed = (channelId: string): boolean => useListedChannels().ids.has(channelId);

const isLostIn = ({ areAllKnown, ids }: ReturnType<typeof listedChannels>, channelId: string) =>
  areAllKnown && !ids.has(channelId);

/** Whether the channel is certainly gone. False while it may be in a list that is being loaded. */
export const isLost = (channelId: string): boolean =>
  useServers.getState().servers.every(({ id }) => isFresh(id, 'channels')) &&
  isLostIn(listedChannels(useServers.getState(), useServerLists.getState()), channelId);

/** While a loss is told of: a right that is given back has only the lists on screen loaded again. */
export function useFreshChannels(isWanted: boolean): void {
  const serverIds = useServers(({ servers }) => servers.map(({ id }) => id).join(' '));
  useEffect(() => {
    const ids = isWanted && serverIds ? serverIds.split(' ') : [];
    return together(ids.map(id => followList(id, 'channels')));
  }, [isWanted, serverIds]);
}

type Drafts = ReturnType<typeof useDrafts.getState>;

/** All that is written for a conversation and not sent. */
export function leftIn(drafts: Drafts, chatId: string) {
  const left = getDraftsOfChat(drafts, chatId).map(([, draft]) => draft);
  return { text: left.map(getUnsentText).filter(Boolean).join('\n'), files: left.flatMap(getUnsentFiles) };
}

/** The same as one text. */
function contentsOf(drafts: Drafts, chatId: string): string {
  const { text, files } = leftIn(drafts, chatId);
  return [text, ...files.map(({ id }) => id)].filter(Boolean).join('\n');
}

/** What the user has saved already, by conversation. */
const useSaved = create<Readonly<Record<string, string>>>()(() => ({}));

/** The user has saved what is left there. They are told of it again only once something else is left. */
export const tellNoMore = (chatId: string): void =>
  useSaved.setState({ [chatId]: contentsOf(useDrafts.getState(), chatId) });

/** The channels that are gone and for which something is written: nobody can open them any more to fetch it. */
export function useLostChats(): readonly string[] {
  const listed = useListedChannels();
  const saved = useSaved();
  const written = useDrafts(drafts => {
    const chatIds = Object.entries(drafts).flatMap(([id, draft]) =>
      draft.chat?.kind !== 'direct' && hasUnsent(draft) ? (getChatId(id, draft) ?? []) : [],
    );
    return [...new Set(chatIds)].filter(id => saved[id] !== contentsOf(drafts, id)).join(' ');
  });
  return useMemo(() => written.split(' ').filter(id => id && isLostIn(listed, id)), [written, listed]);
}
