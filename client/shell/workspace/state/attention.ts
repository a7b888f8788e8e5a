import { useEffect, useSyncExternalStore } from 'react';
import { useChat } from '../../../core/live/chat.ts';
import { useSocial } from '../../../core/live/social.ts';
import {
  isWindowFocused,
  onFocusChange,
  setChatVisible,
  setForceNotify,
} from '../../../core/notices/focus.ts';
import { useRoom } from '../../../core/shared/room.ts';
import { useNavigation } from './navigation.ts';

/**
 * Tells the stores what the user has before their eyes: it is read, and needs no notification. In a view that is drawn
 * together with the messages, since those first look at what was unread.
 */
export function useAttention(textChannelId: string | null): void {
  const isFocused = useSyncExternalStore(onFocusChange, isWindowFocused);
  // In a 3D room the workspace is hidden, unless it is out as a tablet.
  const isVisible = useRoom(({ room, tabletOpen }) => !room || tabletOpen);
  const homeView = useNavigation(state => state.homeView);
  const conversationId = useSocial(state => state.activeConvoId);
  const isSeen = isFocused && isVisible;
  const seenChannelId = isSeen && !homeView ? textChannelId : null;
  const seenConversationId = isSeen && homeView ? conversationId : null;

  useEffect(() => useChat.getState().setActiveChannel(seenChannelId), [seenChannelId]);
  useEffect(() => setForceNotify(!isVisible), [isVisible]);
  useEffect(() => setChatVisible(homeView && isVisible), [homeView, isVisible]);
  useEffect(() => {
    if (seenConversationId) void useSocial.getState().markConvoSeen(seenConversationId);
  }, [seenConversationId]);
}
