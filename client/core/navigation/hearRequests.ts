import { desktopBridge } from '../desktopBridge.ts';
import { together } from '../listeners.ts';
import type { NavTarget } from '../notices/navTarget.ts';
import { followPush, navigateTo } from './goTo.ts';
import { onDetail, onOpenTarget } from './openTarget.ts';

/** Follows every way in which the rest of the app asks to go somewhere. Gives the function that ends it. */
export function hearRequests(): () => void {
  return together([
    desktopBridge().notifications?.onActivate?.(target => target && navigateTo(target)),
    onOpenTarget(navigateTo),
    onDetail<NavTarget>('quorvel:push-nav', target => {
      if (target.type) followPush(target);
    }),
    onDetail<string>('quorvel:open-dm', conversationId => navigateTo({ type: 'dm', conversationId })),
  ]);
}
