import { useEffect, useState, useSyncExternalStore } from 'react';
import { useChat } from '#core/messages/chat.ts';
import { useSocial } from '#core/messages/social.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { useSelectedChannel } from '#core/navigation/selectedChannel.ts';
import { useIsCovered } from '#core/navigation/useIsCovered.ts';
import {
  isUserActive,
  MIN_VISIBLE_MS,
  setForceNotify,
  setVisibleConversation,
  subscribeUserActive,
} from '#core/notifications/focus.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { useDelayedFlag } from '#core/time/useDelayedFlag.ts';
import { useIsCoveredByCall } from '#voice/call/useIsCoveredByCall.ts';
import { getConversationBesideCall, useCall } from '#voice/stores/call.ts';

/** Returns true if the user is looking at the open conversation. */
function useIsReading(openId: string | null): boolean {
  const isHere = useSyncExternalStore(subscribeUserActive, isUserActive);
  const hasStayed = useDelayedFlag(isHere, MIN_VISIBLE_MS);
  /** The conversation that was open when the user was last away. */
  const [leftId, setLeftId] = useState<string | null>(null);
  if (!isHere && leftId !== openId) setLeftId(openId);
  return isHere && (hasStayed || openId !== leftId);
}

/**
 * Updates the stores with the conversation that the user is reading, which counts as read and needs no notifications.
 * A separate component that renders together with the message list, because the list must find the unread messages
 * before they count as read.
 */
export function VisibleContentTracker() {
  const isVisible = !useIsCovered();
  const isPhone = useMediaQuery();
  const isUnderDrawer = useNavigation(({ drawer }) => drawer !== null) && isPhone;
  const homeView = useNavigation(state => state.homeView);
  const channel = useSelectedChannel();
  const conversationId = useSocial(state => state.activeId);
  const isUnderCall = useIsCoveredByCall(conversationId);
  const besideCall = useCall(getConversationBesideCall);
  const openId = besideCall ?? (homeView ? conversationId : (channel?.id ?? null));
  const isReading = useIsReading(openId);
  const isInView = isVisible && !isUnderDrawer;
  const seenChannelId = isReading && isInView && !homeView && channel?.type === 'Text' ? channel.id : null;
  const shownConversationId = homeView && isInView && !isUnderCall ? conversationId : besideCall;
  const seenConversationId = isReading ? shownConversationId : null;

  useEffect(() => useChat.getState().setActiveChannel(seenChannelId), [seenChannelId]);
  useEffect(() => setForceNotify(!isVisible), [isVisible]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: run whenever something else is opened
  useEffect(() => useSocial.getState().releaseMarkedUnread(), [openId]);
  useEffect(() => {
    setVisibleConversation(seenConversationId);
    if (seenConversationId) void useSocial.getState().markConvoSeen(seenConversationId);
  }, [seenConversationId]);
  return null;
}
