import { useEffect, useSyncExternalStore } from 'react';
import { useChat } from '../../../core/live/chat.ts';
import { useSocial } from '../../../core/live/social.ts';
import { isWindowFocused, onFocusChange, setChatVisible } from '../../../core/notices/focus.ts';
import { useNavigation } from './navigation.ts';

/**
 * Tells the stores what the user has before their eyes: it is read, and needs no notification. In a view that is drawn
 * together with the messages, since those first look at what was unread.
 */
export function useAttention(textChannelId: string | null): void {
  const isFocused = useSyncExternalStore(onFocusChange, isWindowFocused);
  const homeView = useNavigation(state => state.homeView);
  const conversationId = useSocial(state => state.activeConvoId);
  const seenChannelId = isFocused && !homeView ? textChannelId : null;
  const seenConversationId = isFocused && homeView ? conversationId : null;

  useEffect(() => useChat.getState().setActiveChannel(seenChannelId), [seenChannelId]);
  useEffect(() => setChatVisible(homeView), [homeView]);
  useEffect(() => {
    if (seenConversationId) void useSocial.getState().markConvoSeen(seenConversationId);
  }, [seenConversationId]);
}
