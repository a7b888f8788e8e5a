import { ignoreFailure, latestOnly } from '#core/async.ts';
import { together } from '#core/listeners.ts';
import { useChat } from '#core/messages/chat.ts';
import { useSocial } from '#core/messages/social.ts';
import { unreadTotal } from '#core/messages/unread/unreadSums.ts';
import { waitingAtHome } from '#core/messages/waiting.ts';
import { onUserHere } from '#core/notifications/focus.ts';
import { friendRequests } from '#core/people/friends.ts';
import { desktopBridge } from '#core/platform/desktopBridge.ts';
import { useSettings } from '#core/settings/settings.ts';
import { badgeOverlayImage, trayBadgeImage } from './badgeImages.ts';

const beginTray = latestOnly();

async function publish(total: number): Promise<void> {
  const app = desktopBridge().app;
  app?.setBadge?.(total, badgeOverlayImage(total));
  if (app?.setTrayBadge) {
    const isLatest = beginTray();
    const image = await trayBadgeImage(total);
    if (isLatest()) app.setTrayBadge(total, image);
  }
  const shown = total > 0 ? navigator.setAppBadge?.(total) : navigator.clearAppBadge?.();
  if (shown) await ignoreFailure(shown, 'the platform may refuse badges');
}

/** Shows the number of unread messages on the app's icon. Returns a function that removes it. */
export function publishBadge(): () => void {
  let published: number | undefined;
  function update(): void {
    const { mutedChannels } = useSettings.getState();
    const total = unreadTotal(useChat.getState().unread, mutedChannels, waitingAtHome());
    if (total === published) return;
    published = total;
    void publish(total);
  }
  const stop = together([
    useChat.subscribe((now, before) => {
      if (now.unread !== before.unread) update();
    }),
    useSocial.subscribe(update),
    friendRequests.store.subscribe(update),
    useSettings.subscribe(update),
    // Push messages change the number, too, without changing anything here.
    onUserHere(() => {
      published = undefined;
      update();
    }),
    () => void publish(0),
  ]);
  update();
  return stop;
}
