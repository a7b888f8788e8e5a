import { useEffect, useSyncExternalStore } from 'react';
import { useChat } from '#core/messages/chat.ts';
import { useSocial } from '#core/messages/social.ts';
import { useIsCovered } from '#core/navigation/covered.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { useSelectedChannel } from '#core/navigation/selectedChannel.ts';
import { isUserHere, onUserHere, setForceNotify, setShownConversation } from '#core/notifications/focus.ts';
import { useIsUnderCall } from '#voice/call/useIsUnderCall.ts';
import { conversationBesideCall, useCall } from '#voice/stores/call.ts';

/**
 * Tells the stores what the user has before their eyes: that is read, and needs no notification. A view of its own,
 * drawn together with the messages, because those first look at what was unread.
 */
export function Attention() {
  const isHere = useSyncExternalStore(onUserHere, isUserHere);
  const isVisible = !useIsCovered();
  const homeView = useNavigation(state => state.homeView);
  const channel = useSelectedChannel();
  const conversationId = useSocial(state => state.activeId);
  const isUnderCall = useIsUnderCall(conversationId);
  const seenChannelId = isHere && isVisible && !homeView && channel?.type === 'Text' ? channel.id : null;
  const besideCall = useCall(conversationBesideCall);
  const shownConversationId = homeView && isVisible && !isUnderCall ? conversationId : besideCall;

  useEffect(() => useChat.getState().setActiveChannel(seenChannelId), [seenChannelId]);
  useEffect(() => setForceNotify(!isVisible), [isVisible]);
  useEffect(() => {
    setShownConversation(shownConversationId);
    if (shownConversationId && isHere) void useSocial.getState().markConvoSeen(shownConversationId);
  }, [shownConversationId, isHere]);
  return null;
}
