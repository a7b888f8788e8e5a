import { desktopBridge } from '../desktopBridge.ts';
import { together } from '../listeners.ts';
import { hear } from '../windowEvents.ts';
import { followPush, navigateTo } from './goTo.ts';

/** Follows every way in which the rest of the app asks to go somewhere. Gives the function that ends it. */
export function hearRequests(): () => void {
  return together([
    desktopBridge().notifications?.onActivate?.(target => target && navigateTo(target)),
    hear('quorvel:open-target', ({ detail }) => navigateTo(detail)),
    hear('quorvel:push-nav', ({ detail }) => followPush(detail)),
    hear('quorvel:open-dm', ({ detail }) => navigateTo({ type: 'dm', conversationId: detail })),
  ]);
}
