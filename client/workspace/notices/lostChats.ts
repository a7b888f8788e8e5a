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
import { combineStops } from '#core/listeners.ts';
import { followList, isFresh, useServerLists } from '#core/servers/serverLists.ts';
import { useServers } from '#core/servers/servers.ts';

type Servers = Pick<ReturnType<typeof useServers.getState>, 'loaded' | 'servers'>;
type Lists = Pick<ReturnType<typeof useServerLists.getState>, 'byServer'>;

/** Returns the ids of the channels that the user can open. Until all lists are loaded, there may be more. */
function getListedChannels({ loaded, servers }: Servers, { byServer }: Lists) {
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
  return useMemo(() => getListedChannels({ loaded, servers }, { byServer }), [loaded, servers, byServer]);
}

export const useIsListed = (channelId: string): boolean => useListedChannels().ids.has(channelId);

const isMissingIn = ({ areAllKnown, ids }: ReturnType<typeof getListedChannels>, channelId: string) =>
  areAllKnown && !ids.has(channelId);

/** Returns true if the channel is certainly unavailable. False while it may be in a list that is still loading. */
export const isChannelLost = (channelId: string): boolean =>
  useServers.getState().servers.every(({ id }) => isFresh(id, 'channels')) &&
  isMissingIn(getListedChannels(useServers.getState(), useServerLists.getState()), channelId);

/**
 * Keeps all channel lists up to date while a toast about an unavailable channel is shown. Otherwise only visible lists
 * reload when the user gets access again.
 */
export function useFreshChannels(isWanted: boolean): void {
  const serverIds = useServers(({ servers }) => servers.map(({ id }) => id).join(' '));
  useEffect(() => {
    const ids = isWanted && serverIds ? serverIds.split(' ') : [];
    return combineStops(ids.map(id => followList(id, 'channels')));
  }, [isWanted, serverIds]);
}

type Drafts = ReturnType<typeof useDrafts.getState>;

/** Returns all unsent texts and files of a conversation. */
export function getUnsentTexts(drafts: Drafts, chatId: string) {
  const left = getDraftsOfChat(drafts, chatId).map(([, draft]) => draft);
  return { text: left.map(getUnsentText).filter(Boolean).join('\n'), files: left.flatMap(getUnsentFiles) };
}

/** Returns all unsent texts and the ids of all unsent files of a conversation as one string, for comparison. */
function getContents(drafts: Drafts, chatId: string): string {
  const { text, files } = getUnsentTexts(drafts, chatId);
  return [text, ...files.map(({ id }) => id)].filter(Boolean).join('\n');
}

/** Texts and files that the user has already saved, by conversation. */
const useSaved = create<Readonly<Record<string, string>>>()(() => ({}));

/**
 * Call this when the user has saved everything unsent in a conversation. They only see a toast about it again if
 * something else is left there.
 */
export const dismissLostChat = (chatId: string): void =>
  useSaved.setState({ [chatId]: getContents(useDrafts.getState(), chatId) });

/** Returns the ids of channels that the user can no longer open, although they have unsent texts or files there. */
export function useLostChats(): readonly string[] {
  const listed = useListedChannels();
  const saved = useSaved();
  const written = useDrafts(drafts => {
    const chatIds = Object.entries(drafts).flatMap(([id, draft]) =>
      draft.chat?.kind !== 'direct' && hasUnsent(draft) ? (getChatId(id, draft) ?? []) : [],
    );
    return [...new Set(chatIds)].filter(id => saved[id] !== getContents(drafts, id)).join(' ');
  });
  return useMemo(() => written.split(' ').filter(id => id && isMissingIn(listed, id)), [written, listed]);
}
