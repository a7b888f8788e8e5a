/*
 * Gathers friends, presence, chats and live rooms from the app's shared hooks into one object for
 * the den. People and rooms are emptied unless the user owns the den and is connected. The board
 * text is then built from these filtered values, so the screens and the dashboard agree. `retry`
 * hands on the loader for missing rooms.
 */
import { useMemo } from 'react';
import type { DirectConversation } from '#contract/chat/direct.ts';
import { useChat } from '#core/messages/chat.ts';
import { useConversations } from '#core/messages/conversations.ts';
import { useSocial } from '#core/messages/social.ts';
import type { UnreadByChat } from '#core/messages/unread/unreadCounts.ts';
import { useFriends } from '#core/people/friends.ts';
import { usePresence } from '#core/people/presence.ts';
import {
  type LiveRoom,
  loadMissingRooms,
  useAreRoomsMissing,
  useLiveRooms,
} from '#core/servers/liveRooms.ts';
import { getRadarBoardText, getRadarPeople, type RadarPerson } from './radar.ts';

/** The owner's friends, messages and live rooms, for the screens and the dashboard in the den. */
export type RadarData = {
  readonly connected: boolean;
  readonly people: readonly RadarPerson[];
  readonly rooms: readonly LiveRoom[];
  readonly conversations: readonly DirectConversation[];
  readonly unread: UnreadByChat;
  /** Text on the screens in the den. */
  readonly boardText: string;
  /** Why some rooms are missing. */
  readonly error: string;
  /**
   * False once loading has failed. `error` is set instead, so the two never hold together.
   */
  readonly loading: boolean;
  retry(): Promise<void>;
};

/**
 * Shared empty lists keep the same identity between renders. A new `[]` each time would make the
 * `useMemo` below run again on every render.
 */
const NO_ROOMS: readonly LiveRoom[] = [];
const NOBODY: readonly RadarPerson[] = [];

/**
 * Missing rooms outweigh known ones: the list is then empty and the error is set, even if some
 * rooms are known. Loading means that nothing is known and nothing is reported missing.
 */
function useRadarRooms() {
  const known = useLiveRooms();
  const areMissing = useAreRoomsMissing();
  return {
    rooms: areMissing || !known ? NO_ROOMS : known,
    loading: !known && !areMissing,
    error: areMissing ? 'Could not load live rooms.' : '',
  };
}

/** Combines live data that the page has already loaded. Visitors get none of it. */
export function useRadarData(isOwner: boolean): RadarData {
  const connected = useChat(state => state.connected);
  const friends = useFriends();
  const conversations = useConversations();
  const unread = useSocial(state => state.unread);
  const presence = usePresence();
  const { rooms: live, loading, error } = useRadarRooms();
  // A lost connection empties the lists even for the owner, so old presence isn't shown as
  // current.
  const isLive = isOwner && connected;
  const rooms = isLive ? live : NO_ROOMS;
  const people = useMemo(
    () => (isLive ? getRadarPeople({ ...presence, friends, rooms }) : NOBODY),
    [isLive, presence, friends, rooms],
  );
  const boardText = getRadarBoardText({
    isOwner,
    connected,
    people,
    roomCount: rooms.length,
    loading,
    error,
  });
  return {
    connected,
    people,
    rooms,
    conversations,
    unread,
    boardText,
    loading,
    error,
    retry: loadMissingRooms,
  };
}
