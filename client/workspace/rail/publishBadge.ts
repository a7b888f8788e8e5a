/*
 * Keeps the number on the app's icon in step with the chat, social, friend request and settings
 * stores. Their changes run update, which recomputes the total and calls publish only if it
 * differs from the last one. From there it goes to the desktop bridge and the browser's badge API,
 * where these exist.
 */
import { createLatestCheck, ignoreFailure } from '#core/async.ts';
import { combineStops } from '#core/listeners.ts';
import { useChat } from '#core/messages/chat.ts';
import { useSocial } from '#core/messages/social.ts';
import { countUnreadTotal } from '#core/messages/unread/unreadSums.ts';
import { countWaitingAtHome } from '#core/messages/waitingCounts.ts';
import { subscribeUserActive } from '#core/notifications/focus.ts';
import { friendRequests } from '#core/people/friends.ts';
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { useSettings } from '#core/settings/settings.ts';
import { badgeOverlayImage, trayBadgeImage } from './badgeImages.ts';

const startTrayUpdate = createLatestCheck();

async function publish(total: number): Promise<void> {
  const app = getDesktopBridge().app;
  app?.setBadge?.(total, badgeOverlayImage(total));
  if (app?.setTrayBadge) {
    // The tray image may have to wait for the logo. If 3 and then 0 are published, the image for 3
    // could finish last, and this check drops it.
    const isLatest = startTrayUpdate();
    const image = await trayBadgeImage(total);
    if (isLatest()) app.setTrayBadge(total, image);
  }
  // Stays undefined where the browser lacks the badge methods, so there is nothing to wait for.
  const shown = total > 0 ? navigator.setAppBadge?.(total) : navigator.clearAppBadge?.();
  if (shown) await ignoreFailure(shown, 'the platform may refuse badges');
}

/** Shows the number of unread messages on the app's icon. Returns a function that removes it. */
export function publishBadge(): () => void {
  let published: number | undefined;
  function update(): void {
    const { mutedChannels } = useSettings.getState();
    const total = countUnreadTotal(useChat.getState().unread, mutedChannels, countWaitingAtHome());
    if (total === published) return;
    published = total;
    void publish(total);
  }
  // The last entry is no subscription. It runs on stop and sets the number to 0.
  const stop = combineStops([
    useChat.subscribe((now, before) => {
      if (now.unread !== before.unread) update();
    }),
    useSocial.subscribe(update),
    friendRequests.store.subscribe(update),
    useSettings.subscribe(update),
    // Publish the number again, because push messages may have changed it while the user was away.
    subscribeUserActive(() => {
      // Forgets the last number, because update would otherwise skip an unchanged total.
      published = undefined;
      update();
    }),
    () => void publish(0),
  ]);
  // The subscriptions report only later changes, so the present total is published here.
  update();
  return stop;
}
